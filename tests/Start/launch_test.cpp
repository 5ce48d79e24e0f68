#include "Classes/Common/AppDelegate.h"
#include "Classes/Manager/SystemApp.h"
#include "desktop/phone.h"
#include "engine/base/events.h"
#include "engine/files/files.h"
#include "engine/files/settings.h"
#include "engine/java/java.h"
#include "engine/scene/scene.h"
#include "tests/support/folder.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <thread>

namespace {

using std::filesystem::exists;

class LaunchTest : public testing::Test {
protected:
    bool start(Device device) {
        device.folder = folder.path;
        device.drawing = false;
        return phone::start(device);
    }
    // Launches again as another edition on another device.
    void launchAs(const char* market, const char* language, bool hasStorage) {
        java::call(java::activity, "setDevice", folder.path, market, 1, "1", language, "", "", hasStorage);
        AppDelegate().launch();
    }

    TestFolder folder;
};

TEST_F(LaunchTest, SearchesDownloadsAndLanguageFirst) {
    ASSERT_TRUE(start({}));
    const struct {
        const char *market, *language, *folder;
    } cases[] = {
        {"TSTORE", "en", "ko"},         {"INDONESIA", "en", "ind"}, {"POLAND", "en", "pol"},
        {"TAIWAN", "en", "cn"},         {"HONGKONG", "en", "cn"},   {"TAIWAN_GOOGLE", "ko", "cn"},
        {"MARKET", "en-GB", "en"},      {"MARKET", "ko-KR", "ko"},  {"AMAZON", "ja", "jp"},
        {"MARKET", "zh-Hant-TW", "tw"}, {"", "zh-CN", "cn"},        {"", "pl", "pol"},
        {"MARKET", "sv", "en"},         {"MARKET", "", "en"},
    };
    std::string root = folder.path + "sdcard/";
    for (auto& [market, language, code] : cases) {
        launchAs(market, language, true);
        std::string own = std::string("Images/language/") + code;
        EXPECT_EQ(files::searchPaths(),
                  (std::vector<std::string>{root + own, root + "Images", own, "Images"}))
            << market << " " << language;
    }
}

TEST_F(LaunchTest, KeepsDownloadsOnTheStorageWhileThereIsOne) {
    ASSERT_TRUE(start({.hasStorage = false}));
    EXPECT_EQ(dataRoot(), folder.path);
    EXPECT_TRUE(exists(folder.path + ".nomedia"));
    EXPECT_FALSE(exists(folder.path + "sdcard"));
    EXPECT_FALSE(exists(folder.path + "Images")) << "made by the first resource pack only";

    launchAs("MARKET", "en", true);
    std::string root = folder.path + "sdcard/";
    EXPECT_EQ(dataRoot(), root);
    EXPECT_TRUE(exists(root + ".nomedia"));
    std::filesystem::create_directory(root + "Images");
    launchAs("MARKET", "en", true);
    EXPECT_TRUE(exists(root + "Images/.nomedia"));
}

TEST_F(LaunchTest, FillsTheScreenUnlessTheSettingsSayOtherwise) {
    ASSERT_TRUE(start({.width = 1000, .height = 480}));
    EXPECT_EQ(Director::get().viewport(), (Rect{0, 0, 1000, 480}));
    settings::set("fullScreen", false);
    AppDelegate().launch();
    EXPECT_EQ(Director::get().viewport(), (Rect{100, 0, 800, 480}));
}

}  // namespace
