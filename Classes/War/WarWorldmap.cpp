#include "Classes/War/WarWorldmap.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Countdown.h"
#include "Classes/Common/Hub/Scenery.h"
#include "Classes/Common/WarRequest.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/EventManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Item/ItemNo.h"
#include "Classes/Session/InAppPurchase.h"
#include "Classes/War/ResultWarPopup.h"
#include "Classes/War/WarAdventurePopup.h"
#include "Classes/War/WarBagPopup.h"
#include "Classes/War/WarItems.h"
#include "Classes/War/WarMissionPopup.h"
#include "Classes/War/WarNews.h"
#include "Classes/War/WarPlacing.h"
#include "Classes/War/WarSideSwitchPopup.h"
#include "engine/base/events.h"
#include "engine/base/text.h"

static const Screen screen{"WarWorldmap", WarWorldmap::createScene};

static constexpr int groundZ = -3;

// Where the name of each field stands, and what guards it or attacks it.
static constexpr struct {
    Point sign, mark;
} places[WarManager::fields]{{{648, 146}, {648, 100}}, {{340, 132}, {340, 92}},  {{692, 291}, {687, 249}},
                             {{149, 228}, {148, 187}}, {{518, 379}, {519, 330}}, {{281, 409}, {281, 362}}};
static Point signOf(int field) { return places[field - 1].sign; }
static Point markOf(int field) { return places[field - 1].mark; }

bool WarWorldmap::init(int openOnEnemy) {
    if (!setUp(Hub::War, "worldmap.mp3")) return false;
    war = WarManager::getInstance();
    isAtHome = !openOnEnemy;
    Dragon::updateVisible();
    addFieldScenery(map, 0);
    realm = map->add(Node::create(), {.z = groundZ});
    marks = map->add(Node::create(), {.z = 2});
    bars = add(Node::create(), {.z = 2});
    static constexpr const char* signs[]{"language/name_adventure1", "language/name_adventure2",
                                         "language/name_adventure3", "language/name_adventure4",
                                         "language/name_adventure5", "language/name_adventure6"};
    for (int field = 1; field <= WarManager::fields; ++field) {
        Point sign = signOf(field);
        addSpot({field, sign - Point{0, 20}, {100, 100}, signs[field - 1], sign},
                [=, this] { onClickFieldBtn(field); });
    }
    spots->setVisible(false);
    showSide();
    events::listen(this, "war_map", [this] {
        showSide();
        once(0, Exchange::settle);  // what is set up is confirmed
    });
    run(call([this] {
        showNotice();
        showPromo();
        getWarData();
    }));
    return true;
}

// --- what the server tells --------------------------------------------------------------------------------

void WarWorldmap::getWarData() {
    askWar(this, "war/send_war_data.php",
           {{"side", std::to_string(war->warSide)},
            {"warNo", std::to_string(war->warNo)},
            {"warPoint", std::to_string(WarManager::getWarPoint())},
            {"lightUsers", std::to_string(war->light.users)},
            {"darkUsers", std::to_string(war->dark.users)}},
           [this](const Reply& reply) {
               war->readFigures(reply);
               onWarData();
           },
           {.loading = false});
}

void WarWorldmap::onWarData() {
    // The answer to joining never came: it is paid for now.
    if (war->warStatus && !WarManager::getMyWarStatus(war->warNo)) (void)war->join(war->warSide);
    if (!status) addBars(PlaceAtSeeStatus::Warmap, ProfileType::War);
    if (war->isOver()) return warEnd();
    spots->setVisible(true);
    showSide();
    addPostButton();
    addBottomRow();
    addPanel(WarManager::Light);
    addPanel(WarManager::Dark);
    showTimeBar();
    WarManager::healDragons();
    every(5, WarManager::healDragons);
    if (war->light.users > 0 && war->dark.users > 0) updateUserWarData(this);
    InAppPurchase::settle();
    Exchange::settle();
    if (!war->killedUsers.empty()) WarKilledUsersPopup::create()->show(this);
}

void WarWorldmap::showTimeBar() {
    if (!war->hasEndTime()) return;
    Label* clock =
        addClock("language/time_war_start", {.at = {width() - 64, height() - 3}, .anchor = {1, 1}, .z = 2});
    countDown(
        clock, [this] { return war->secondsToEnd(); }, Util::clockLeft,
        [this] {
            war->warEnded = true;
            getWarData();
        });
}

// Nothing else is left to do here.
void WarWorldmap::warEnd() {
    war->warEnded = true;
    stopChoosing();
    spots->setVisible(false);
    bars->removeChildren();
    ResultWarPopup::create()->show(this);
}

// --- the realm --------------------------------------------------------------------------------------------

void WarWorldmap::showSide() {
    constexpr Point topLeft{0, 1};
    bool isLight = (war->warSide != WarManager::Dark) == isAtHome;
    Point corner{0, height()};
    realm->removeChildren();
    realm->add(Sprite::file(isLight ? "worldmap_war_light_sky.png" : "worldmap_war_dark_sky.jpg"),
               {.at = corner, .anchor = topLeft});
    if (isLight) realm->add(Sprite::frame("worldmap/w_wh1_ad_sunshine"), {.at = corner, .anchor = topLeft});
    marks->removeChildren();
    marks->add(Sprite::frame(isLight ? "war/worldmap_war_light" : "war/worldmap_war_dark"),
               {.at = {width() / 2, height() / 2}});
    showMarks();
}

void WarWorldmap::toggleSide() {
    bool isLight = war->warSide != WarManager::Dark;
    isAtHome = !isAtHome;
    const char* way = isAtHome ? (isLight ? "text_move_light1" : "text_move_dark1")
                               : (isLight ? "text_move_dark2" : "text_move_light2");
    WarSideSwitchPopup::create(way, [this] { showSide(); })->show(this);
}

// What guards the own fields, and where to attack the enemy's.
void WarWorldmap::showMarks() {
    for (int field = 1; field <= WarManager::fields; ++field) {
        auto place = static_cast<size_t>(field - 1);
        int item = war->bombs[place] ? war->bombs[place] : war->traps[place];
        Point at = markOf(field);
        if (!isAtHome)
            marks->add(Sprite::frame("worldmap/knife1"), {.at = at})
                ->run(forever(animate({"worldmap/knife1", "worldmap/knife2"}, 0.2)));
        else if (item) marks->add(Sprite::frame(format("item/medium/%d", item)), {.at = at, .scale = 0.8f});
        else
            marks->add(Sprite::frame("war/shield1"), {.at = at})
                ->run(forever(animate({"war/shield1", "war/shield2"}, 0.2)));
    }
    // A blessing counts where the player explores, on whichever map it was set up.
    const WarManager::Realm& own = war->realm(war->warSide);
    bool isSetAtHome = own.bufFlag > WarManager::fields;
    if ((own.flag > WarManager::fields) == isAtHome) addFlag(own.flag, ItemNo::warFlag, -50);
    if (!isAtHome || isSetAtHome)
        addFlag(own.bufFlag, isSetAtHome ? ItemNo::flagOfHope : ItemNo::flagOfCourage, 50);
}

void WarWorldmap::addFlag(int place, int item, float shift) {
    if (place < 1 || place > 2 * WarManager::fields) return;
    constexpr int fireMountain = 3;
    int field = (place - 1) % WarManager::fields + 1;
    float up = field == fireMountain ? -38 : 30;  // above its sign lie dark's figures
    marks->add(Sprite::frame(format("war/%d", item)),
               {.at = signOf(field) + Point{shift, up}, .scale = 0.8f});
}

// --- what lies around the map -----------------------------------------------------------------------------

static Sprite* figuresOf(WarManager::Side side) {
    const WarManager::Realm& its = WarManager::getInstance()->realm(side);
    bool isLight = side == WarManager::Light;
    Sprite* panel = Sprite::frame(isLight ? "war/pop_info_light" : "war/pop_info_dark");
    panel->setAnchor({0, 0});
    TextStyle style{.size = 13};
    constexpr float border = 14;
    Point at{border, panel->height() - 19};
    struct Line {
        const char* key;
        int value;
    };
    for (auto [key, value] : {Line{"sourceAmount", its.source}, Line{"trapAmount", its.traps},
                              Line{"killAmount", its.kills}, Line{"memberAmount", its.users}}) {
        panel->add(fitted(text(key), style, panel->width() - 80), {.at = at, .anchor = {0, 0.5f}});
        panel->add(Label::create(Util::withCommas(value), style),
                   {.at = {panel->width() - border, at.y}, .anchor = {1, 0.5f}});
        at.y -= 16;
    }
    return panel;
}

// A side's figures slide out of the screen and back; the arrow at their edge stays.
void WarWorldmap::addPanel(WarManager::Side side) {
    constexpr float below = 66;  // the clock and the chat
    bool isLeft = side == WarManager::Light;
    Sprite* panel = bars->add(figuresOf(side));
    float wide = panel->width(), top = height() - below - panel->height();
    Point inside{isLeft ? 0 : width() - wide, top}, outside{isLeft ? -wide : width(), top};
    auto openRanking = [side] { Screens::openWindow({"WarRankingPopup", side}); };
    MenuItem* ranking =
        MenuItemCustom::create(isLeft ? "war/bt_light_ranking" : "war/bt_dark_ranking", openRanking);
    MenuItem* arrow = MenuItemCustom::create("war/bt_info_in");
    Menu* menu = panel->add(Menu::of(), {.at = {0, 0}});
    menu->add(ranking, {.at = {wide / 2, 16}, .scale = 0.8f});
    menu->add(arrow, {.at = {isLeft ? wide + 18 : -18, panel->height() - 22}});

    bool& isHidden = war->isPanelHidden[isLeft ? 0 : 1];
    auto turn = [=, &isHidden] {
        arrow->setPicture(Sprite::frame(isHidden ? "war/bt_info_out" : "war/bt_info_in"));
        arrow->setRotation(isHidden ? (isLeft ? -90.0f : 90.0f) : 0);
    };
    arrow->setOnTap([=, &isHidden] {
        isHidden = !isHidden;
        turn();
        panel->run(moveTo(0.2, isHidden ? outside : inside));
    });
    turn();
    panel->setPosition(isHidden ? outside : inside);
}

void WarWorldmap::addPostButton() {
    const std::string& page = GameManager::getInstance()->noticeUrl;
    if (page.empty()) return;
    auto read = [this, page] {
        EventManager::showFullscreenWebviewNotic(page, false);
        updateLabelVisible();
    };
    MenuItem* post = MenuItemCustom::create("war/bt_post", read);
    bars->add(Menu::of(post), {.at = {width() - post->width() / 2 - 3, 160}});
}

void WarWorldmap::addBottomRow() {
    constexpr float gap = 2;
    auto item = [this](const char* frame, void (WarWorldmap::*open)()) {
        return MenuItemCustom::create(frame, [this, open] {
            updateLabelVisible();
            (this->*open)();
        });
    };
    auto openMissions = [this] {
        updateLabelVisible();
        WarMissionPopup::create()->show(this);
    };
    Menu* row =
        bars->add(Menu::of(MenuItemCustom::create("war/bt_war_mission", openMissions),
                           item("war/bt_war_bag", &WarWorldmap::openBag),
                           MenuItemCustom::create("war/bt_war_shop",
                                                  [this] {
                                                      Screens::open({"WarShop", isAtHome ? 0 : 1}, fade(1));
                                                  }),
                           item("war/bt_war_change", &WarWorldmap::toggleSide)),
                  {.at = {505, 35}});
    row->alignRow(gap);
}

// --- fields -----------------------------------------------------------------------------------------------

void WarWorldmap::onClickFieldBtn(int field) {
    constexpr int strongEnough = 20;
    updateLabelVisible();
    if (status->checkDragonStatus(PlaceAtSeeStatus::Warmap)) return;
    Dragon* dragon = Dragon::getVisibleDragon();
    if (!dragon) return notice("warning_nochar_comment");
    if (dragon->getLevel() < strongEnough) return noticeText(text("dragonLevelTooLow", dragon->getName()));
    if (dragon->getStun() == 1)
        return ask(text("dragonIsInjuredWar", dragon->getName()),
                   [] { Screens::openWindow("WarDragonPopup"); });
    WarAdventurePopup::create(field, isAtHome)->show(this);
}

void WarWorldmap::onBackKey() {
    if (targets) stopChoosing();
    else HubMap::onBackKey();
}

// --- an item for a field ----------------------------------------------------------------------------------

void WarWorldmap::openBag() {
    WarBagPopup::create(isAtHome, whileAlive(this, [this](const Ref<Item>& item) { chooseField(item); }))
        ->show(this);
}

void WarWorldmap::chooseField(Item* item) {
    stopChoosing();
    WarItems::Kind kind = WarItems::kindOf(*item);
    bool isWeapon = kind == WarItems::Kind::Bomb || kind == WarItems::Kind::Trap;
    spots->setVisible(false);
    bars->setVisible(false);
    targets = add(Node::create(), {.z = 3});
    Menu* menu = targets->add(Menu::of(), {.at = {0, 0}});
    for (int field = 1; field <= WarManager::fields; ++field) {
        if (isWeapon && !WarItems::isFree(field)) continue;
        Sprite* ring = Sprite::frame("war/target_1");
        ring->run(forever(animate("war/target_%d", 1, 4, 0.2)));
        menu->add(MenuItemCustom::of(ring, [=, this, item = Ref(item)] { confirm(item, field); }),
                  {.at = markOf(field), .tag = field});
    }
    auto stop = button(
        "cancel", [this] { stopChoosing(); }, ButtonColor::Cancel);
    targets->add(Menu::of(stop), {.at = {505, 35}});
}

void WarWorldmap::stopChoosing() {
    if (!targets) return;
    std::exchange(targets, nullptr)->remove();
    spots->setVisible(true);
    bars->setVisible(true);
}

void WarWorldmap::confirm(Ref<Item> item, int field) {
    Alert* question =
        Alert::create("", text("setupItemMsg", text(WarManager::nameOf(field)), item->getName()));
    auto setUp = [=, this] {
        question->hide();
        stopChoosing();
        placeWarItem(this, *item, field, isAtHome);
        showSide();
    };
    auto cancel = [=, this] {
        question->hide();
        stopChoosing();
    };
    question->setMenuItems(button("setup", setUp), button("cancel", cancel, ButtonColor::Cancel));
    question->show(this);
}
