#pragma once

#include <atomic>
#include <functional>
#include <string>

// Unpacks a downloaded pack of pictures into the folder "Images/" beside it, on a thread of its own, and
// deletes it. The pictures are then found before those that came with the app. One pack at a time.
class UnzipManager {
public:
    static UnzipManager* getInstance();

    // `onFinish` is told whether all of it was unpacked, `onProgress` the percent in each frame until then.
    void unzip(const std::string& zipPath, std::function<void(bool)> onFinish,
               std::function<void(float)> onProgress = nullptr);

private:
    void extract(const std::string& zipPath);
    void dispatchResponseCallbacks();

    std::function<void(bool)> onFinish;
    std::function<void(float)> onProgress;
    std::atomic<float> percent = 0;  // these are written by the extraction's thread, `finished` last
    std::atomic<bool> succeeded = false, finished = false;
};
