#include "Classes/Common/AppDelegate.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Items/PrizePopup.h"
#include "Classes/Common/LoadingLayer.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/Market.h"
#include "Classes/Manager/ScreenHooks.h"
#include "Classes/Manager/SystemApp.h"
#include "Classes/Session/Exchange.h"
#include "Classes/Session/GameStart.h"
#include "engine/base/text.h"
#include "engine/draw/packed.h"
#include "engine/draw/texture.h"
#include "engine/files/files.h"
#include "engine/files/settings.h"
#include "engine/java/device.h"
#include "engine/scene/scene.h"
#include "engine/sound/sound.h"

#include <fstream>
#include <sys/stat.h>

// Tells the device's media scanner to keep out. Where there is no folder yet, there is nothing to hide.
static void hideFromGallery(const std::string& folder) { std::ofstream(folder + ".nomedia"); }

static void setTextureKey() {
    auto [a, b, c, d] = packed::keyFromText(TEXTURE_KEY);
    Texture::setKey(a, b, c, d);
}

// What the services ask of the screens.
static void connectScreens() {
    screenHooks.showLoading = LoadingLayer::show;
    screenHooks.open = [](std::string_view name, Transition transition) { Screens::open(name, transition); };
    screenHooks.notice = [](const char* key) { notice(key); };
    screenHooks.filesChanged = sheets::forgetFiles;
    screenHooks.honorReached = [](int honor) { Screens::openWindow({"AchievementCompletePopup", honor}); };
    screenHooks.tell = [](const ScreenHooks::Message& message) {
        noticeText(message.text, message.then,
                   {.button = message.button, .title = message.title, .follows = bool(message.then)});
    };
    Exchange::onLate = [](auto& words, auto& gain) { showPrizes(gain, words); };
}

bool AppDelegate::launch() {
    connectScreens();
    GameManager::onInit = startGame;
    Director::get().setStretched(settings::get("fullScreen", true));

    std::string root = dataRoot();
    ::mkdir(root.c_str(), 0777);
    hideFromGallery(root);
    hideFromGallery(root + "Images/");

    Market::set(SystemApp::getMarketName());
    // What was downloaded wins over what came with the app, and a language's own pictures over the common
    // ones. Who speaks a language that has none sees those of another.
    const std::string& edition = Market::current().folder;
    std::string own = "Images/language/" + (edition.empty() ? device::languageCode() : edition);
    std::vector<std::string> folders{root + own, root + "Images", own, "Images"};
    for (const std::string other : {"Images/language/en", "Images/language/pol"})
        folders.insert(folders.end(), {root + other, other});
    files::setSearchPaths(std::move(folders));

    setTextureKey();
    Screens::open("Intro", {});
    return true;
}

void AppDelegate::enterBackground() {
    logLine("onBackground!!!!!!!!!!!!!!!!!");
    Director::get().pause();
    Texture::keepTargets();  // the surface may not last
    settings::flush();
    sound::pause();
}

void AppDelegate::enterForeground() {
    logLine("onResumeBackground!!!!!!!!!!!!!!!!!");
    Director::get().resume();
    sound::resume();
}
