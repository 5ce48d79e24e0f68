#include "Classes/Setting/SettingPopup.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/Market.h"
#include "Classes/Manager/NetworkManager.h"
#include "Classes/Manager/SoundManager.h"
#include "Classes/Session/LoginManager.h"
#include "engine/base/text.h"
#include "engine/files/settings.h"
#include "engine/scene/scene.h"

static const Window window{
    "SettingPopup", [](int place) { return SettingPopup::create(static_cast<PlaceAtSeeStatus>(place)); }};

static constexpr auto fullScreen = "fullScreen";

static Sprite* switchPicture(const char* name, bool on) {
    return Sprite::frame(format("language/bt_%s_%s", name, on ? "on" : "off"));
}

bool SettingPopup::init(PlaceAtSeeStatus from) {
    if (!setUp(PopupType::ThickTitle, {460, 270}, {12, 189, 166})) return false;
    place = from;
    setTitleNode(Sprite::frame("language/txt_option"));

    Menu* menu = add(Menu::of(), {.at = {0, 0}});
    Point at = getContentSize().middle() + Point{-156, 10};
    auto addSwitch = [&](const char* name, bool on, void (SettingPopup::*onClick)(MenuItem*)) {
        auto flip = [this, onClick](MenuItem* button) { (this->*onClick)(button); };
        menu->add(MenuItemCustom::of(switchPicture(name, on), flip), {.at = at});
        at.x += 104;
    };
    const SoundManager* sound = SoundManager::getInstance();
    addSwitch("sound", sound->getIsSoundOn(), &SettingPopup::onClickSoundBtn);
    addSwitch("vibration", sound->getIsVibrationOn(), &SettingPopup::onClickVibrateBtn);
    addSwitch("push", GameManager::getInstance()->pushOn, &SettingPopup::onClickPushBtn);
    addSwitch("screen", settings::get(fullScreen, true), &SettingPopup::onClickScreenBtn);

    constexpr Point saveAt{230, 45};
    auto logOut = [this] { onClickLogoutBtn(); };
    MenuItem* save = menu->add(button(
                                   "saveLabel", [this] { onClickSaveBtn(); }, ButtonColor::Style4),
                               {.at = saveAt});
    MenuItem* logout = Market::current().name == "INDONESIA"
                         ? MenuItemCustom::of(Sprite::file("btn_gem.png"), logOut)
                         : button("logoutLabel", logOut, ButtonColor::Style5);
    menu->add(logout, {.at = saveAt + Point{save->width() + 15, 0}});
    addExit("common/exit_5", {450, 258});
    return true;
}

// --- switches: each takes effect at once --------------------------------------------------------------

static const char* musicOf(PlaceAtSeeStatus place) {
    switch (place) {
    case PlaceAtSeeStatus::SkyCastle: return "Sky_World_map.mp3";
    case PlaceAtSeeStatus::Dungeonmap: return "Crystal.mp3";
    case PlaceAtSeeStatus::Sea: return "the_deep_ending.mp3";
    default: return "worldmap.mp3";
    }
}

void SettingPopup::onClickSoundBtn(MenuItem* button) {
    SoundManager* sound = SoundManager::getInstance();
    bool on = !sound->getIsSoundOn();
    sound->setIsSoundOn(on);
    if (on) sound->playBackgroundMusic(musicOf(place), true);
    else sound->stopBackgroundMusic();
    button->setPicture(switchPicture("sound", on));
}

void SettingPopup::onClickVibrateBtn(MenuItem* button) {
    SoundManager* sound = SoundManager::getInstance();
    bool on = !sound->getIsVibrationOn();
    sound->setIsVibrationOn(on);
    if (on) sound->playVibrate(500);
    button->setPicture(switchPicture("vibration", on));
}

// The server sends the notices: what it hasn't heard isn't so, whether or not this window still shows it.
void SettingPopup::onClickPushBtn(MenuItem* button) {
    std::function<void()> show = whileAlive(
        button, [button] { button->setPicture(switchPicture("push", GameManager::getInstance()->pushOn)); });
    auto turn = [show](bool on) {
        GameManager::getInstance()->pushOn = on;
        show();
    };
    bool on = !GameManager::getInstance()->pushOn;
    turn(on);
    Params params{{"turnOn", on ? "1" : "0"}};
    if (on) params.emplace_back("pushKey", settings::get("PUSH", ""));
    NetworkManager::getInstance()->loadJson("pushSetting.php", std::move(params), [](const Reply&) {},
                                            {.failed = [=] { turn(!on); }});
}

void SettingPopup::onClickScreenBtn(MenuItem* button) {
    bool on = !settings::get(fullScreen, true);
    settings::set(fullScreen, on);
    settings::flush();
    Director::get().setStretched(on);
    button->setPicture(switchPicture("screen", on));
}

// --- buttons ------------------------------------------------------------------------------------------

void SettingPopup::onClickSaveBtn() {
    afterSave(this, [] { notice("dataSaved"); });
}

void SettingPopup::onClickLogoutBtn() {
    ask(text("logoutData"), [] {
        Director::get().running()->stopActions();
        LoginManager::logout(true);
    });
}
