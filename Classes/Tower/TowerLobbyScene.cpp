#include "Classes/Tower/TowerLobbyScene.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Countdown.h"
#include "Classes/Common/Follow.h"
#include "Classes/Common/Hub/HubMap.h"
#include "Classes/Common/Hub/Travel.h"
#include "Classes/Common/Items/CommonItemUsePopup.h"
#include "Classes/Common/Pay.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Manager/SoundManager.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Item/ItemNo.h"
#include "Classes/Model/Player/SkyStory.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Session/Exchange.h"
#include "Classes/Session/LoginManager.h"
#include "Classes/Session/Request.h"
#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "engine/draw/skeleton.h"
#include "engine/files/settings.h"

#include <array>

static const Screen screen{"TowerLobbyScene", TowerLobbyScene::createScene};

static constexpr Color brown{112, 46, 12};
static constexpr std::array<Point, TowerManager::floors> windows{
    {{278, 175}, {278, 324}, {278, 450}, {278, 564}, {275, 678}}};
static constexpr std::array<Point, TowerManager::floors> lights{
    {{288, 175}, {264, 324}, {257, 450}, {278, 564}, {275, 678}}};

static const Exchange newBeginning{"tower reset",
                                   {.path = "tower/resetTower.php",
                                    .judge = [](const Reply&) { return Exchange::Done; },
                                    .receive = [](Exchange::End&) { return skyStory::clearTower(), true; },
                                    .waiting = ""}};

bool TowerLobbyScene::init() {
    if (!Layer::init()) return false;
    setBackKeyEnabled(true);
    SoundManager::getInstance()->playBackgroundMusic("BGM/Sky_Ancient_Tower.mp3", true);
    unlocks = tower().hasFoundKey;
    TowerManager::removeTowerManager();

    Sprite* outside = Sprite::file("w_wh1_sky_topr_a.jpg");
    view = add(ScrollView::create(getContentSize(), outside));
    view->toEnd();  // the ground
    Sprite* title = add(Sprite::frame("tower/sky_top_nameback"),
                        {.at = {width() / 2, height()}, .anchor = {0.5f, 1}, .z = 1});
    title->add(Sprite::frame("language/sky_top_name"), {.at = title->getContentSize().middle()});
    add(Menu::of(MenuItemCustom::create("common/exit_3", [this] { goBack(); })),
        {.at = {width() - 35, height() - 35}, .z = 1});
    auto begun = [this](const Exchange::End& end) {
        end.answer == Exchange::Waits ? awaitReset() : askState();
    };
    if (!newBeginning.resume(this, begun)) askState();
    return true;
}

void TowerLobbyScene::goBack() { Screens::open("SkyCastleScene", fade(0.3)); }

// --- what the server tells --------------------------------------------------------------------------------

void TowerLobbyScene::askState() {
    auto gone = [this] { notice("networkError", whileAlive(this, [this] { goBack(); })); };
    auto onState = [this](const Reply& state) {
        if (state.integer("flag") == 1) {
            skyStory::clearTower();
            checkSlayerSealState();
        }
        begin(state);
        addWater();
    };
    request(this, "tower/checkMonsterStat.php", {}, onState, {.failed = gone, .says = false});
}

// Also the sleeping beast's server learns of it. Nothing here waits for that.
void TowerLobbyScene::checkSlayerSealState() {
    request(this, "slayer/slayer_check_seal.php", {{"is_seal", "0"}}, [](const Reply&) {},
            {.loading = false, .says = false});
}

void TowerLobbyScene::begin(const Reply& state) {
    tower().hear(state);
    resetAt = Clock::seconds() + tower().resetTime - tower().now;
    setBtnWidget();
    resetTimer();
}

// --- the floors -------------------------------------------------------------------------------------------

void TowerLobbyScene::setBtnWidget() {
    if (picture) picture->remove();
    picture = view->content()->add(Node::create());
    light = nullptr;
    if (Skeleton* sparks = picture->add(Skeleton::create("tower/towerBg.json", "tower/towerBg.atlas"),
                                        {.at = {width() / 2, view->content()->height() - 400}}))
        sparks->play(0, "animation", true);
    for (int floor = 1; floor <= TowerManager::floors; ++floor) addFloor(floor);

    int cleared = tower().clearedLevel, last = settings::get("towerLevel", 0);
    if (last > cleared + 1) last = cleared;
    if (banner) std::exchange(banner, nullptr)->remove();
    if (tower().isOpen(1)) chooseFloor(last > 0 && !unlocks ? last : cleared + 1);
    else tellNextOpening();
}

// Who has beaten all sees nothing but locks.
void TowerLobbyScene::tellNextOpening() {
    addBanner();
    float middle = banner->width() / 2, room = banner->width() - 50;
    banner->add(
        Label::create(text("towerOpensIn"), {.size = 20, .bold = true, .color = brown, .box = {room, 0}}),
        {.at = {middle, banner->height() - 50}, .anchor = {0.5f, 1}});
    Label* clock = banner->add(Label::create("", {.size = 34, .bold = true, .color = brown}),
                               {.at = {middle, banner->height() / 2 + 30}});
    countDown(
        clock, [this] { return resetAt - Clock::seconds(); }, Util::clockLeft);
    banner->add(Sprite::frame("added/paper_mark"), {.at = {middle, 95}, .scale = 0.6f});
}

void TowerLobbyScene::addFloor(int floor) {
    Point window = windows[static_cast<size_t>(floor - 1)];
    bool isOpen = tower().isOpen(floor), opensNow = unlocks && floor == tower().clearedLevel + 1;
    if (isOpen)
        picture->add(Menu::of(MenuItem::area({300, 112}, [this, floor] { chooseFloor(floor); })),
                     {.at = {270, window.y}});
    if (isOpen && !opensNow) return;
    Sprite* lock = picture->add(Sprite::frame("tower/sky_lock"), {.at = window, .z = 2});
    if (isOpen) lock->run(sequence(wait(1), fadeOut(2), removeSelf()));
}

void TowerLobbyScene::chooseFloor(int floor) {
    Point window = windows[static_cast<size_t>(floor - 1)];
    if (light) light->remove();
    light = picture->add(Sprite::frame(format("tower/w_wh1_sky_topr_light%02d", floor)),
                         {.at = lights[static_cast<size_t>(floor - 1)], .z = 1});
    view->reveal({window.x - 100, window.y - 120, 200, 240}, 0.3);
    updateFloorBanner(floor);
}

void TowerLobbyScene::addBanner() {
    if (banner) banner->remove();
    banner = add(Sprite::frame("tower/sky_rightback"), {.at = {width() - 150, 400}, .anchor = {0.5f, 1}});
}

void TowerLobbyScene::updateFloorBanner(int floor) {
    addBanner();
    float middle = banner->width() / 2, room = banner->width() - 50;
    banner->add(fitted(text(format("floor%d", floor)), {.size = 30, .bold = true, .color = brown}, room),
                {.at = {middle, banner->height() - 60}});
    std::string stage = format("towerStage%d", floor);
    std::string words = floor == 3 ? text(stage, tower().thirdDefeats)
                      : floor == 4 ? text(stage, tower().fourthDefeats)
                                   : text(stage);
    banner->add(Label::create(words, {.size = 16, .bold = true, .color = brown, .box = {room, 0}}),
                {.at = {middle, banner->height() - 90}, .anchor = {0.5f, 1}});
    if (floor < TowerManager::floors) {
        Label* question = fitted(text("requirement"), {.size = 20, .bold = true, .color = brown}, room - 40);
        float half = (question->width() * question->getScale() + 40) / 2;
        banner->add(Sprite::frame("tower/sky_right_key"), {.at = {middle - half, 180}, .anchor = {0, 0.5f}});
        banner->add(question, {.at = {middle + half, 180}, .anchor = {1, 0.5f}});
        Sprite* box = banner->add(Sprite::frame("tower/sky_right_box1"), {.at = {middle, 130}});
        box->add(fitted(text(format("keyfloor%d", floor)), {.size = 17, .bold = true, .color = yellow},
                        box->width() - 16),
                 {.at = box->getContentSize().middle()});
    }
    banner->add(Menu::of(button("enter", [this, floor] { enterFloor(floor); })), {.at = {middle, 70}});
}

void TowerLobbyScene::enterFloor(int floor) {
    constexpr int strongEnough = 30;
    Dragon* dragon = Dragon::getVisibleDragon();
    if (!dragon) return notice("noDragon");
    CommonItemUsePopup* care = CommonItemUsePopup::create(dragon);
    if (care->checkDragonStatus(false, PlaceAtSeeStatus::Tower, 0)) return care->show(this);
    std::string name = text("bg_sky_tower");
    if (!HubMap::isStrongEnough(dragon, strongEnough, name)) return;

    offerToExplore(name, [=, this] {
        settings::set("towerLevel", floor);
        settings::flush();
        UserStatus::getInstance()->setHealth(-1);
        tower().setFloorDict(floor);
        Screens::open("TowerFloorScene", {});
    });
}

// --- ghost water ------------------------------------------------------------------------------------------

void TowerLobbyScene::addWater() {
    auto buy = [] {
        if (UserStatus::getCash() < TowerManager::waterPrice) askForGemShop(text("noDiaForWater"));
        else if (!TowerManager::buyGhostWater()) notice("systemError");
    };
    MenuItem* bar =
        MenuItemCustom::create("tower/sky_right_waterback", [buy] { ask(text("buyGhostWater"), buy); });
    add(Menu::of(bar), {.at = {width() - 150, 430}, .z = 1});
    bar->add(Sprite::frame("tower/sky_right_water"), {.at = {25, bar->height() / 2}});
    Label* count = bar->add(Label::create("", {.size = 25, .bold = true, .color = yellow}),
                            {.at = bar->getContentSize().middle() + Point{15, 0}});
    follow(bar, [count] {
        Item* water = Item::getMyTowerItem(ItemNo::ghostWater);
        count->setText(std::to_string(water ? water->getCount() : 0));
    });
}

// --- a new beginning --------------------------------------------------------------------------------------

void TowerLobbyScene::resetTimer() {
    if (clock) clock->remove();
    clock = add(NineSlice::frame("tower/sky_retime", {10, 10, 16, 16}, {160, 50}),
                {.at = {22, height() - 10}, .anchor = {0, 1}, .z = 1});
    clock->add(Sprite::frame("tower/sky_retime_1"), {.at = {24, 25}});
    Label* left =
        clock->add(Label::create("", {.size = 20, .bold = true, .color = {0, 255, 255}}), {.at = {96, 25}});
    clock->add(Menu::of(MenuItemCustom::create("tower/sky_reset_bt", [this] { payReset(); })),
               {.at = {195, 25}});
    countDown(
        left, [this] { return resetAt - Clock::seconds(); }, Util::clockLeft,
        [this] {
            if (!hasAskedReset) askReset();
        });
}

// Once a visit, whatever time the server names then.
void TowerLobbyScene::askReset() {
    hasAskedReset = true;
    auto gone = [this] { notice("networkError", whileAlive(this, [this] { goBack(); })); };
    auto onState = [this](const Reply& state) {
        skyStory::clearTower();
        begin(state);
    };
    request(this, "tower/resetTower.php", {}, onState, {.failed = gone, .says = false});
}

// Nobody climbs meanwhile: it would be for nothing.
void TowerLobbyScene::awaitReset() {
    notice("paidLater", whileAlive(this, [this] { goBack(); }));
}

void TowerLobbyScene::payReset() {
    auto begun = [this](const Exchange::End& end) {
        if (end.answer == Exchange::Waits) return awaitReset();
        if (end.answer != Exchange::Done) return;
        end.reply.has("resetTime") ? begin(end.reply) : askState();
        checkSlayerSealState();
    };
    auto reset = [=, this] {
        Reason reason("하늘 탑 타이머 리셋");
        newBeginning.begin(
            this, {.price = {{Reward::Diamonds, 0, TowerManager::resetPrice}}, .form = {{"is_seal", "0"}}},
            begun);
    };
    if (UserStatus::getCash() < TowerManager::resetPrice) return askForGemShop(text("notEnoughDiamonds"));
    ask(text("towerTimerReset"), whileAlive(this, reset));
}
