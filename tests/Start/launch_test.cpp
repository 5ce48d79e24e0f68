#include "Classes/Common/AppDelegate.h"
#include "Classes/Manager/Market.h"
#include "Classes/Manager/SystemApp.h"
#include "desktop/phone.h"
#include "engine/base/clock.h"
#include "engine/base/events.h"
#include "engine/draw/sprite.h"
#include "engine/files/files.h"
#include "engine/files/settings.h"
#include "engine/java/java.h"
#include "engine/scene/scene.h"
#include "engine/ui/keyboard.h"
#include "tests/support/folder.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <set>
#include <thread>

namespace {

using std::filesystem::exists;

class LaunchTest : public testing::Test {
protected:
    bool start(Device device) {
        device.folder = folder.path;
        return phone::start(device);
    }
    // Launches again as another edition on another device.
    void launchAs(const char* market, const char* language, bool hasStorage) {
        java::call(java::activity, "setDevice", folder.path, market, 1, "1", language, "", "", hasStorage);
        Market::set(market);  // an app has one for good
        AppDelegate().launch();
    }

    // In place of the title, which goes its own way.
    template<class T> static T* show(T* layer) {
        Director::get().replace(Scene::of(layer));
        phone::frame();
        return layer;
    }

    TestFolder folder;
};

TEST_F(LaunchTest, SearchesDownloadsAndLanguageFirst) {
    ASSERT_TRUE(start({.drawing = false}));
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
        std::vector<std::string> paths = files::searchPaths();
        paths.resize(4);  // those of other languages follow
        EXPECT_EQ(paths, (std::vector<std::string>{root + own, root + "Images", own, "Images"}))
            << market << " " << language;
    }
}

TEST_F(LaunchTest, KeepsDownloadsOnTheStorageWhileThereIsOne) {
    ASSERT_TRUE(start({.hasStorage = false, .drawing = false}));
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
    ASSERT_TRUE(start({.width = 1000, .height = 480, .drawing = false}));
    EXPECT_EQ(Director::get().viewport(), (Rect{0, 0, 1000, 480}));
    settings::set("fullScreen", false);
    AppDelegate().launch();
    EXPECT_EQ(Director::get().viewport(), (Rect{100, 0, 800, 480}));
}

// Writes down where it is touched.
class TouchLayer : public Layer {
public:
    static TouchLayer* create() { return make<TouchLayer>(); }
    bool init() {
        setTouchEnabled(true);
        setBackKeyEnabled(true);
        return Layer::init();
    }
    bool onTouchBegan(const Touch& touch) override { return touches.push_back(touch.at), true; }
    void onTouchEnded(const Touch& touch) override { touches.push_back(touch.at); }
    void onBackKey() override { ++backKeys; }

    std::vector<Point> touches;
    int backKeys = 0;
};

// The activity's own thread may be another than the one that draws.
TEST_F(LaunchTest, TouchesAndKeysOfAnyThreadCountAtTheNextFrame) {
    ASSERT_TRUE(start({.width = 1600, .height = 480, .drawing = false}));
    auto layer = show(TouchLayer::create());
    std::thread([] {
        phone::down(800, 0);
        phone::up(1600, 480);
        phone::back();
    }).join();
    EXPECT_TRUE(layer->touches.empty());
    phone::frame();
    EXPECT_EQ(layer->touches, (std::vector<Point>{{400, 480}, {800, 0}}));
    EXPECT_EQ(layer->backKeys, 1);
}

class Field : public TextTarget {
public:
    void onTyped(std::string_view typed) override { text += typed; }
    void onErased() override { text += "<"; }
    void onReturn() override { text += "!"; }
    void onKeyboardLost() override { text += "."; }

    std::string text;
};

TEST_F(LaunchTest, TheBackKeyFirstPutsTheKeyboardAway) {
    ASSERT_TRUE(start({.drawing = false}));
    auto layer = show(TouchLayer::create());
    Field field;
    keyboard::open(&field, KeyboardType::Any);
    phone::type("용 🐉\b\nend");
    phone::back();
    phone::frame();
    EXPECT_EQ(field.text, "용 🐉<!end.");
    EXPECT_EQ(layer->backKeys, 0);
    phone::back();
    phone::frame();
    EXPECT_EQ(layer->backKeys, 1);
}

TEST_F(LaunchTest, ComesBackWithTheSamePictureOnANewSurface) {
    ASSERT_TRUE(start({}));
    Clock::set(1);
    show(Sprite::file("main.jpg"));
    Ref<Object> listener = Node::create();
    int told = 0;
    events::listen(listener, "event_come_to_foreground", [&] { ++told; });
    phone::frames(1);
    int width = 0, height = 0;
    auto before = phone::picture(width, height);
    Scene* scene = Director::get().running();

    phone::leave();
    phone::frames(1);  // nothing moves meanwhile
    phone::comeBack();
    EXPECT_EQ(told, 1);
    EXPECT_EQ(Director::get().running(), scene);
    settings::set("fullScreen", false);  // read at the launch only
    EXPECT_TRUE(Director::get().isStretched());

    Director::get().pause();
    phone::frame();
    EXPECT_TRUE(phone::picture(width, height) == before);
    EXPECT_GT(std::set<uint8_t>(before.begin(), before.end()).size(), 100u) << "there is a picture";

    phone::leave();
    phone::comeBack(false);
    EXPECT_EQ(told, 1) << "the surface was still there";
}

}  // namespace
