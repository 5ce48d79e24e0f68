#include "Classes/Shop/Shop.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Follow.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/TabGroup.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/Market.h"
#include "Classes/Manager/SoundManager.h"
#include "Classes/Model/Item/ItemNo.h"
#include "Classes/Model/Player/Quest.h"
#include "Classes/Model/Player/TutorialManager.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Model/World/Hub.h"
#include "engine/files/settings.h"
#include "engine/java/device.h"

#include <algorithm>
#include <tuple>
#include <utility>

static const Screen screen{"Shop", [](int place, int needs) {
                               return Shop::createScene(static_cast<PlaceAtSeeStatus>(place ? place : 1),
                                                        static_cast<UserNeeds>(needs ? needs : 1));
                           }};

Scene* Shop::createScene(PlaceAtSeeStatus from, UserNeeds needs) { return Scene::of(create(from, needs)); }

// What is open at first, and the good that the player came for.
static std::pair<int, int> placeFor(UserNeeds needs) {
    switch (needs) {
    case UserNeeds::Energy: return {Department::Diamonds, ItemNo::energyDrink};
    case UserNeeds::Cure: return {Department::Diamonds, ItemNo::cure};
    case UserNeeds::Eggs: return {Department::Eggs, 0};
    default: return {Department::Food, 0};
    }
}

bool Shop::init(PlaceAtSeeStatus from, UserNeeds needs) {
    if (!Layer::init()) return false;
    place = from;
    setTag(Hub::Shop);
    setBackKeyEnabled(true);
    SoundManager::getInstance()->playBackgroundMusic("BGM/shop.mp3", true);
    sale = goods::foodOfTheDay();

    Sprite* panel = add(Sprite::frame("shop/main_bg"), {.at = {width() - 8, 14}, .anchor = {1, 0}, .z = 1});
    addBoxes();
    addButtons(panel->getBoundingBox());
    addKeeper();
    addGrid();
    follow(this, [this] { showBalances(); });
    int department = 0;
    std::tie(department, needed) = placeFor(needs);
    tabs->choose(department);
    if (needed) scrollTo(needed);
    run(call([this] { TutorialManager::checkTutorial(this); }));
    return true;
}

// --- the player's balances ----------------------------------------------------------------------------

void Shop::addBoxes() {
    goldBox = add(Sprite::frame("common/gold_box"), {.at = {6, height() - 27}, .anchor = {0, 0.5f}, .z = 1});
    gold = addBalance(goldBox, {goldBox->width() - 15, goldBox->height() / 2});
    diamondBox = add(Sprite::frame("shop/dia_box"), {.at = {0, height()}, .anchor = {0, 1}, .z = 1});
    diamonds = addBalance(diamondBox, {diamondBox->width() - 15, 20});
    if (GameManager::getInstance()->event == 1) {
        ballBox = add(Sprite::frame("shop/shop_ball_bg"),
                      {.at = {diamondBox->width(), height() - 5}, .anchor = {0, 1}, .z = 1});
        balls = addBalance(ballBox, {ballBox->width() - 15, 20});
    }
    stoneBox = add(Sprite::frame("shop/elemental_box"),
                   {.at = {6, goldBox->getBoundingBox().top()}, .anchor = {0, 1}, .z = 1});
    for (float y : {95, 58, 21})
        for (float x : {79, 177}) stones.push_back(addBalance(stoneBox, {x, y}));
}

void Shop::showBalances() {
    showBalance(gold, UserStatus::getMoney());
    showBalance(diamonds, UserStatus::getCash());
    if (balls) showBalance(balls, Item::getItemInfo(ItemNo::eventBall));
    std::vector<int> held = UserStatus::getElements();
    for (size_t i = 0; i < stones.size() && i < held.size(); ++i) stones[i]->setText(std::to_string(held[i]));
}

// --- tabs and buttons ---------------------------------------------------------------------------------

void Shop::addButtons(Rect panel) {
    std::vector<Tab> pictures;
    for (const Department& department : departments)
        pictures.push_back(Tab::framed("common/top", department.icon));
    float step = pictures[0].usual->width() + 5;
    tabs = add(TabGroup::create(std::move(pictures), step, [this](int tab) { showShop(departments[tab]); }),
               {.at = {panel.x + 53 + 2 * step, panel.top() + 20}, .z = 1});

    Menu* menu = add(Menu::of(), {.at = {0, 0}, .z = 1});
    exit = MenuItemCustom::create("common/exit_2", [this] { onClickExitBtn(); });
    menu->add(exit.get(), {.at = {width() - 5, height() - 5}, .anchor = {1, 1}});

    tradeButton = MenuToggle::of(Sprite::frame("language/bt_itemsell"), Sprite::frame("language/bt_itembuy"),
                                 [this] { onClickTradeBtn(); });
    Point below = goldBox->getPosition() + Point{tradeButton->width() / 2, -53};
    menu->add(tradeButton, {.at = below});
    cashButton = menu->add(MenuItemCustom::create("language/bt_cashcharge", [this] { onClickCashBtn(); }),
                           {.at = below});
}

void Shop::showShop(const Department& department) {
    current = &department;
    reason.emplace(department.reason);

    if (mallPicture) mallPicture->run(sequence(fadeOut(0.2), removeSelf()));
    mallPicture = add(Sprite::file(department.picture), {.at = getContentSize().middle(), .opacity = 0});
    mallPicture->run(fadeIn(0.2));

    isSelling = false;
    tradeButton->setOn(false);
    tradeButton->setVisible(department.takes.has_value());
    goldBox->setVisible(department.takes.has_value());
    stoneBox->setVisible(department.kind == Department::Eggs);
    bool isForDiamonds = department.kind == Department::Diamonds;
    cashButton->setVisible(isForDiamonds);
    diamondBox->setVisible(isForDiamonds);
    if (ballBox) ballBox->setVisible(isForDiamonds);

    std::string greeting = department.greeting;
    if (department.kind == Department::Food)
        greeting +=
            std::to_string(std::ranges::find(goods::saleFoods, sale.no) - goods::saleFoods.begin() + 1);
    say(text(greeting));
    showItems(false);
}

void Shop::onClickTradeBtn() {
    isSelling = !isSelling;
    say(text(isSelling ? "shopNpcMsg2" : "shopNpcMsg1"));
    showItems(false);
}

// Diamonds are sold in some countries only.
void Shop::onClickCashBtn() {
    std::string language = device::languageCode();
    if (language != "ko" && language != "tw" && !Market::current().isSmall) {
        notice("purchaseBlockMsg");
        return;
    }
    isGemShopOpen = true;
    Screens::push(Market::current().name == "TAIWAN" ? "CashTaiwan" : "Cash", fade(0.3));
}

// --- leaving ------------------------------------------------------------------------------------------

void Shop::onClickExitBtn() {
    static constexpr const char* ways[] = {
        "Worldmap",       "Worldmap",  "Dungeonmap",      "Dungeonmap", "UnderDungeonmapScene",
        "SkyCastleScene", "CaveScene", "TowerLobbyScene", "MineScene",  "WarWorldmap"};
    Screens::open(ways[static_cast<size_t>(place)], fade(0.3));
}

// Who only looks around, ten times in a row, is a window shopper.
void Shop::onLeave() {
    if (isGemShopOpen) return;
    constexpr auto key = "EYESHOPPING";
    int visits = hasBought ? 0 : settings::get(key, 0) + 1;
    if (visits == 10) {
        Quest::updateQuestStatus("ES");
        visits = 0;
    }
    settings::set(key, visits);
    settings::flush();
}
