#include "Classes/Cave/CaveScene.h"

#include "Classes/Cave/BagPopup.h"
#include "Classes/Cave/BookPopup.h"
#include "Classes/Cave/CardPopup.h"
#include "Classes/Cave/HonorPopup.h"
#include "Classes/Cave/MissionPopup.h"
#include "Classes/Cave/TransDragonPopup.h"
#include "Classes/Common/Alert.h"
#include "Classes/Common/Follow.h"
#include "Classes/Common/Hub/DragonSelectScroll.h"
#include "Classes/Common/Hub/VisitCave.h"
#include "Classes/Common/Items/PrizePopup.h"
#include "Classes/Common/NewMark.h"
#include "Classes/Common/Pay.h"
#include "Classes/Common/Pictures/DragonPictures.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/ScreenHooks.h"
#include "Classes/Manager/SoundManager.h"
#include "Classes/Model/Dragon/DragonBook.h"
#include "Classes/Model/Dragon/DragonRun.h"
#include "Classes/Model/Item/Deals.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/TutorialManager.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Model/World/Hub.h"
#include "engine/files/settings.h"

static const Screen screen{"CaveScene", [] { return CaveScene::createScene(); }};

void visitCave(const Reply& detail) { Director::get().push(CaveScene::createScene(detail), fade(0.3)); }

static constexpr Point middle{400, 240};
static constexpr float slotsX = 125;

Scene* CaveScene::createScene(const Reply& detail) { return Scene::of(create(detail)); }

bool CaveScene::init(const Reply& detail) {
    if (!Layer::init()) return false;
    setTag(Hub::Cave);
    setBackKeyEnabled(true);
    if (detail.isReadable()) {
        host.emplace(detail);
        countVisit(detail);
    }
    bool isChristmas = settings::get("xmasEvent", 0);
    SoundManager::getInstance()->preloadEffect("addGem.mp3");
    SoundManager::getInstance()->playBackgroundMusic(isChristmas ? "carol.mp3" : "cave.mp3", true);
    add(Sprite::file(isChristmas ? "xmas_cave_bg.jpg" : "cave_bg.jpg"), {.at = middle});

    constexpr Size list{86, 440};
    constexpr float row = 75;
    auto look = [this](Dragon* at) { dragon = at, reloadDragonInfo(); };
    add(listColumn(isOwn() ? DragonSelectScroll::create(list, row)
                           : DragonSelectScroll::create(list, row, host->dragons, look)),
        {.at = {50, middle.y}});
    addSlots();
    addWays();

    info = add(Node::create());
    if (isOwn()) {
        recordMyDragons();
        follow(this, [this] { dragon = Dragon::getVisibleDragon(), reloadDragonInfo(); });
        every(5, Dragon::updateCured, 0);
        run(call([this] {  // once it can show windows
            exchangePortalItems();
            askAboutJourney(this, [](const Exchange::End& end) {
                if (end.answer != Exchange::Off) notice(wordsFor(end));
            });
            TutorialManager::checkTutorial(this);
        }));
    } else {
        if (!host->dragons.empty()) dragon = host->dragons.front();
        reloadDragonInfo();
    }
    return true;
}

// Visits to friends' caves earn an honor: one a day.
void CaveScene::countVisit(const Reply& detail) {
    constexpr int visits = 13;
    int day = detail.integer("servTime");
    if (!detail.has("servTime") || day == Honor::loadHonorCaveData() || detail.integer("friend") != 1) return;
    if (Honor::updateMyHonor(visits)) run(call([] { screenHooks.honorReached(visits); }));
    Honor::updateHonorCaveDate(day);
}

void CaveScene::exchangePortalItems() {
    if (auto done = deals::exchangePortalPieces())
        showPrizes({{Reward::Item, done->to->getNo(), done->worth}},
                   text("potalChange", done->from->getName(), done->count, done->to->getName(), done->worth));
}

// --- where it leads to ------------------------------------------------------------------------------------

struct CaveScene::Way {
    float y;
    const char *picture, *newKey;
    Popup* (*open)(const FriendCave* host);
};

void CaveScene::addWays() {
    static constexpr Way ways[] = {
        {375, "cave/bt_honor", "", [](const FriendCave* host) -> Popup* { return HonorPopup::create(host); }},
        {290, "cave/bt_card", "showNewCard",
         [](auto host) -> Popup* { return CardPopup::create(host ? &host->cards : nullptr); }},
        {215, "language/bt_mission", "showNewMission",
         [](auto host) -> Popup* { return MissionPopup::create(host ? &host->quests : nullptr); }},
        {135, "cave/bt_book", "showNewBook",
         [](auto host) -> Popup* { return BookPopup::create(host ? &host->book : nullptr); }},
        {45, "cave/bt_inven", "showNewBag", [](auto) -> Popup* { return BagPopup::create(); }},
    };
    Menu* menu = add(Menu::of(), {.at = {0, 0}});
    menu->add(MenuItemCustom::create("common/exit_3", [this] { onClickCloseBtn(); }),
              {.at = {width() - 5, height() - 5}, .anchor = {1, 1}});
    for (const Way& way : ways) {
        bool isBag = &way == std::end(ways) - 1;
        if (isBag && !isOwn()) break;
        auto open = [this, &way](MenuItem* button) {
            if (isOwn()) clearNewMark(button, way.newKey);
            way.open(host ? &*host : nullptr)->show(this);
        };
        MenuItem* button =
            menu->add(MenuItemCustom::create(way.picture, open), {.at = {width() - 50, way.y}});
        if (isOwn()) addNewMark(button, way.newKey, button->getContentSize().middle() + Point{-30, 15});
    }
}

void CaveScene::onClickCloseBtn() {
    if (std::exchange(leaving, true)) return;
    if (isOwn()) Screens::open("Worldmap", fade(0.3));
    else Director::get().pop();
}

// --- what depends on the dragon ---------------------------------------------------------------------------

void CaveScene::reloadDragonInfo() {
    info->removeChildren();
    if (!dragon) {
        info->add(Label::create(text("noDragon"), {.size = 22, .bold = true, .outline = 2}),
                  {.at = middle - Point{0, 90}});
        return;
    }
    info->add(getDragonSpine(*dragon), {.at = middle + Point{20, 10} + getSpritePadding(*dragon)});
    addName(*dragon);
    addValues();
    addEquipment(*dragon);
}

void CaveScene::addName(const Dragon& dragon) {
    Node* plate =
        info->add(Sprite::frame("cave/dragon_name_bg"), {.at = {middle.x, height()}, .anchor = {0.5f, 1}});
    Point inside = plate->getContentSize().middle();
    plate->add(levelBadge(dragon.getLevel(), "cave/lv"), {.at = {27, inside.y}});
    plate->add(
        fitted(dragon.getName(), {.size = 16, .bold = true, .color = TextColor::brown}, plate->width() - 100),
        {.at = inside});
    if (isOwn()) info->add(ExpBar::create(), {.at = {middle.x, 430}})->setExp(dragon);
    if (isOwn() && dragon.getLevel() == ExpBar::fullGrown)
        info->add(Label::create(text("nothingToLearn"), {.size = 14, .outline = 1}), {.at = {middle.x, 408}});
    info->add(getClassBadge(dragon, true), {.at = {581, 387}});
    info->add(getMybufDrinkSpr(dragon), {.at = {229, 23}});
}

void CaveScene::addValues() {
    struct Value {
        int own, bonus;
        Color color;
    };
    const Value values[] = {{dragon->getHp(), dragon->getBonusHp(), {220, 30, 30}},
                            {dragon->getAtt(), dragon->getBonusAtt(), {0, 120, 0}},
                            {dragon->getDef(), dragon->getBonusDef(), {0, 89, 220}}};
    Node* strip = info->add(Sprite::frame("cave/status_bg"), {.at = {middle.x, 0}, .anchor = {0.5f, 0}});
    constexpr float apart = 95;
    Point at{strip->width() / 2 - apart, 24};
    for (const Value& value : values) {
        strip->add(
            fitted(withBonus(value.own, value.bonus), {.size = 16, .bold = true, .color = value.color}, 68),
            {.at = at});
        at.x += apart;
    }
    if (isOwn() && dragon->getStun() == 1) info->add(Sprite::frame("cave/icon_injury"), {.at = {620, 20}});
    if (isOwn() && dragon->getFood() < 1) info->add(Sprite::frame("cave/icon_hungry"), {.at = {650, 20}});
}

// --- what it wears ----------------------------------------------------------------------------------------

void CaveScene::addSlots() {
    add(Sprite::frame("cave/txt_item"), {.at = {slotsX, 335}});
    add(Sprite::frame("cave/item_bg"), {.at = {slotsX, 304}});
    add(Sprite::frame("cave/txt_gem"), {.at = {slotsX, 265}});
    Menu* menu = add(Menu::of(), {.at = {0, 0}});
    for (int slot = 0; slot < std::ssize(gemSlots); ++slot) {
        gemSlots[slot] = menu->add(MenuItemCustom::create("cave/gem_bg", [this, slot] { removeGem(slot); }),
                                   {.at = {slotsX, 230 - 50 * static_cast<float>(slot)}});
        gemSlots[slot]->setEnabled(isOwn());
    }
}

void CaveScene::addEquipment(const Dragon& dragon) {
    auto addPicture = [this](Item* item, Point at) {
        if (item) info->add(Sprite::frame("equip/" + item->getPhotoUrl()), {.at = at});
    };
    if (isOwn() && dragon.getAcc(0)) addPicture(Item::getMyAccItem(dragon.getAcc(0)), {slotsX, 304});
    for (int slot = 0; slot < std::ssize(gemSlots); ++slot)
        if (int gem = dragon.getGem(slot)) addPicture(Item::getItemByNo(gem), gemSlots[slot]->getPosition());
}

void CaveScene::removeGem(int slot) {
    Ref<Item> gem = dragon && dragon->getGem(slot) > 0 ? Item::getItemByNo(dragon->getGem(slot)) : nullptr;
    if (!gem || !checkDungeonDragon(dragon->getTag())) return;
    if (UserStatus::getCash() < deals::gemRemovalPrice) return offerDiamonds({.fade = 1});
    ask(text("gemResetMsg", gem->getName()), [tag = dragon->getTag(), slot] {
        if (!deals::removeGem(tag, slot)) notice("systemError");
    });
}
