#include "Classes/Manager/UnzipManager.h"

#include "Classes/Manager/ScreenHooks.h"
#include "engine/base/post.h"
#include "engine/files/files.h"
#include "engine/files/zip.h"

#include <algorithm>
#include <thread>
#include <utility>

UnzipManager* UnzipManager::getInstance() {
    static auto instance = new UnzipManager;
    return instance;
}

void UnzipManager::unzip(const std::string& zipPath, std::function<void(bool)> finish,
                         std::function<void(float)> progress) {
    onFinish = std::move(finish);
    onProgress = std::move(progress);
    percent = 0;
    finished = false;
    std::thread([this, zipPath, errand = Errand()] { extract(zipPath); }).detach();
    post([this] { dispatchResponseCallbacks(); });
}

void UnzipManager::extract(const std::string& zipPath) {
    constexpr size_t longestName = 259;
    auto isTooLong = [](const std::string& name) { return name.size() > longestName; };

    auto zip = Zip::open(zipPath);
    std::string folder = zipPath.substr(0, zipPath.find_last_of("/\\") + 1) + "Images";
    succeeded = zip && !zip->names().empty() &&
                std::none_of(zip->names().begin(), zip->names().end(), isTooLong) &&
                zip->unpack(folder, [this](float done) {
                    percent = done;
                    return true;
                });
    zip.reset();
    files::remove(zipPath);
    finished = true;
}

void UnzipManager::dispatchResponseCallbacks() {
    bool isLast = finished;
    if (onProgress) onProgress(percent);
    if (!isLast) return post([this] { dispatchResponseCallbacks(); });
    onProgress = nullptr;
    screenHooks.filesChanged();
    if (auto tell = std::exchange(onFinish, nullptr)) tell(succeeded);  // which may start the next pack
}
