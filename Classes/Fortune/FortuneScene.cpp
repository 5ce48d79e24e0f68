#include "Classes/Fortune/FortuneScene.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Buttons.h"
#include "Classes/Common/Screens.h"
#include "Classes/Fortune/Prophecy.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/Market.h"
#include "Classes/Manager/SoundManager.h"
#include "Classes/Manager/SystemApp.h"
#include "Classes/Model/Player/ScenarioManager.h"
#include "Classes/Model/Player/TutorialManager.h"
#include "Classes/Model/World/Hub.h"

#include <string_view>
#include <utility>

static const Screen screen{"FortuneScene", FortuneScene::createScene};

bool FortuneScene::init() {
    if (!Layer::init()) return false;
    setTag(Hub::Fortune);
    setBackKeyEnabled(true);
    SoundManager::getInstance()->playBackgroundMusic("BGM/fortune.mp3", true);
    addHouse();
    addServices();
    run(call([this] {
        if (!TutorialManager::checkTutorial(this)) ScenarioManager::checkScenario(this);
    }));
    return true;
}

// It looks as the first story has left it.
void FortuneScene::addHouse() {
    int told = ScenarioManager::getMyScenarioStatus();
    if (!SystemApp::hasSkyUpdate()) {
        add(Sprite::file(told > 19 ? "fortune2_bg.jpg" : "fortune1_bg.jpg"),
            {.at = getContentSize().middle()});
        return;
    }
    bool isHaunted = told > 19, isOver = told > 21;
    Sprite* house = add(Sprite::file(isOver      ? "fortune3_bg.jpg"
                                     : isHaunted ? "fortune2_bg.jpg"
                                                 : "fortune1_bg.jpg"),
                        {.at = getContentSize().middle()});
    house->add(isHaunted ? Sprite::frame("adventure_Scenario/fortune_scenario3_bg")
                         : Sprite::file("fortune_scenario1_bg.png"),
               {.at = getContentSize().middle()});
    house->add(Sprite::file(isHaunted && !isOver ? "fortune2_1.png" : "fortune1_1.png"),
               {.at = getContentSize().middle()});
}

// --- what she offers --------------------------------------------------------------------------------------

static constexpr const char* crystalBall = "";  // is no window
static constexpr const char* cards = "CardCombFtPopup";

void FortuneScene::addServices() {
    struct Service {
        const char *picture, *name, *window;
        Point at;             // a height of 0: on the screen's lower edge
        float middle = 0.5f;  // of its name, as part of the width
    };
    static constexpr Service services[] = {
        {"fortune/bt_egg_combine", "fortune_name1", "EggCombFtPopup", {400, 0}},
        {"fortune/bt_roulette", "fortune_name2", "RouletteScene", {200, 0}, 71 / 120.0f},
        {"fortune/bt_heal", "fortune_name3", "HealFtPopup", {90, 103}, 71 / 125.0f},
        {"fortune/bt_prophecy", "fortune_name4", crystalBall, {250, 150}},
        {"fortune/bt_card_combine", "fortune_name6", cards, {722, 103}, 57 / 125.0f},
        {"fortune/bt_enchant", "fortune_name7", "EnchantFtPopup", {610, 0}},
        {"fortune/bt_code", "fortune_name5", "CodeFtPopup", {572, 150}},  // its name lies over the one before
    };
    Menu* menu = add(Menu::of(), {.at = {0, 0}});
    for (const Service& service : services) {
        bool isGame = service.window == std::string_view("RouletteScene");
        if (isGame && !GameManager::getInstance()->showOtherGames) continue;
        auto open = [this, window = service.window] { onClickBallBtn(window); };
        MenuItem* button = menu->add(MenuItemCustom::create(service.picture, open), {.at = service.at});
        if (service.at.y == 0) button->setY(button->height() / 2);
        if (Market::current().isSmall) continue;  // there the pictures say it
        button->add(Label::create(text(service.name), {.size = 15, .bold = true, .outline = 2}),
                    {.at = {button->width() * service.middle, 0}, .anchor = {0.5f, 0}});
    }
    exit = menu->add(MenuItemCustom::create("common/exit_6"),
                     {.at = {width() - 10, height() - 10}, .anchor = {1, 1}});
    exit->setOnTap([this] {
        exit->setEnabled(false);
        Screens::open("Worldmap", fade(0.3));
    });
}

void FortuneScene::onClickBallBtn(const char* window) {
    if (tip) std::exchange(tip, nullptr)->remove();
    if (window == crystalBall) showTipMsg();
    else if (window == cards && ScenarioManager::getMyScenarioStatus() <= 19) notice("scenarioComplete");
    else Screens::openWindow(window);
}

void FortuneScene::showTipMsg() {
    tip = add(Sprite::frame("fortune/prophecy_txt_bg"), {.anchor = {0.5f, 0}, .scale = 0.5f});
    tip->setPosition({width() / 2, height() - tip->height() - 5});
    tip->add(Label::create(prophecy(), {.size = 18, .bold = true}),
             {.at = tip->getContentSize().middle() + Point{0, 10}});
    tip->run(sequence(scaleTo(0.1, 1.1f), scaleTo(0.07, 0.95f), scaleTo(0.05, 1)));
}
