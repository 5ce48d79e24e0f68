#include "Classes/Common/Hub/UserProfile.h"

#include "Classes/Common/Follow.h"
#include "Classes/Common/Items/CommonItemUsePopup.h"
#include "Classes/Common/Pictures/DragonPictures.h"
#include "Classes/Common/Pictures/RankPictures.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/Market.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Dragon/DragonBook.h"
#include "Classes/Model/Player/GiftPoint.h"
#include "Classes/Model/Player/ScenarioManager.h"
#include "Classes/Model/Player/Title.h"
#include "Classes/Model/Player/TutorialManager.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Model/World/WarManager.h"
#include "engine/base/events.h"
#include "engine/base/text.h"

#include <algorithm>

static constexpr Color ink{43, 42, 76};
static constexpr float plateAt = 195, pills = 12;  // the plate's middle, and the height of gold and energy

// --- how much the player has collected: a finer plate for more ----------------------------------------

static std::string plateFor(ProfileType type) {
    if (type == ProfileType::War) return "war/war_profile";
    int score = 0;
    for (auto& page : getDragonsForBook())
        for (const Dragon* dragon : page) score += getBookStage(*dragon);
    constexpr std::pair<int, int> plates[] = {{1000, 6}, {900, 5}, {800, 4}, {700, 3}, {500, 2}};
    for (auto [from, number] : plates)
        if (score >= from) return format("worldmap/profile%d", number);
    return "worldmap/profile";
}

bool UserProfile::init(ProfileType kind, PlaceAtSeeStatus from) {
    if (!Layer::init()) return false;
    type = kind, place = from;
    if (UserStatus::isStunChange()) {
        Dragon::updateStunAllOff();
        Dragon::updateStunDate();
    }
    menu = add(Menu::of(), {.at = {0, 0}});
    addPlayer();
    addDragon();
    addButtons();
    follow(this, [this] { func_refreshProfile(); });
    every(1, [this] { showEnergy(); });
    every(5, Dragon::updateCured, 0);
    return true;
}

void UserProfile::func_refreshProfile() {
    showPlayer();
    showDragon();
    showEnergy();
}

void UserProfile::openWindow(ScreenName name) {
    Screens::openWindow(name);
    if (delegate) delegate->updateLabelVisible();
}

// --- the player ---------------------------------------------------------------------------------------

void UserProfile::addPlayer() {
    const char* window = type == ProfileType::War ? "WarDragonPopup" : "SelectTitlePopup";
    MenuItem* plate = menu->add(MenuItemCustom::create(plateFor(type), [=, this] { openWindow(window); }),
                                {.at = {plateAt, 0}, .anchor = {0.5f, 0}});
    player = plate->add(Node::create(), {.at = {0, 0}});
    energy = add(Label::create("", {.size = 14, .bold = true}), {.at = {268, pills}, .z = 1});
    clock =
        add(Sprite::frame("worldmap/time"), {.at = {type == ProfileType::War ? 317.0f : 292, 30}, .z = 1});
    countdown =
        clock->add(Label::create("", {.size = 13, .bold = true, .color = {200, 196, 240}}), {.at = {21, 16}});
}

void UserProfile::showEnergy() {
    UserStatus::Energy now = UserStatus::getInstance()->healthTimer();
    energy->setText(format("%s/%d", now.points.c_str(), UserStatus::fullHealth));
    countdown->setText(now.left);
}

static std::string wornTitle() {
    auto worn = Title::getMyEqTitle();
    return worn.empty() ? "" : Title::getMyEqTitleName(worn.front()->honor, worn.front()->honorLevel);
}

// The plate has the pictures of the first two.
static void addWarFigures(Node* plate) {
    constexpr float y = 38;
    const WarManager* war = WarManager::getInstance();
    auto addValue = [plate](int value, float x) {
        plate->add(fitted(Util::withCommas(value), {.size = 17, .color = black}, 36), {.at = {x, y}});
    };
    addValue(war->ranking + 1, 55);
    addValue(war->kills, 120);
    plate->add(Sprite::frame(war->warSide == 1 ? "war/icon_bot_light" : "war/icon_bot_dark"),
               {.at = {155, y}});
    addValue(war->source, 190);
}

void UserProfile::showPlayer() {
    constexpr Point left{0, 0.5f}, right{1, 0.5f};
    player->removeChildren();
    bool isWar = type == ProfileType::War;
    float end = player->getParent()->width() - 10;
    if (isWar) addWarFigures(player);
    player->add(
        fitted(isWar ? "" : wornTitle(), {.size = 15, .bold = true, .color = {176, 98, 20}}, end - 20),
        {.at = {20, 61}, .anchor = left});

    Point name{13, isWar ? 65.0f : 35};
    name.x += setRankIcon(player, name, left, false, 0, 0).width + 5;
    if (!isWar) end = clock->getBoundingBox().x - 4 - plateAt + player->getParent()->width() / 2;
    TextStyle style{.size = isWar ? 15.0f : 20.0f, .bold = true, .color = ink};
    player->add(fitted(GameManager::getInstance()->getUserNick(), style, end - name.x),
                {.at = name, .anchor = left});

    int money = isWar ? WarManager::getWarMoney() : UserStatus::getMoney();
    player->add(fitted(Util::withCommas(money), {.size = 14, .bold = true}, 80),
                {.at = {127, pills}, .anchor = right});
}

// --- the main dragon ----------------------------------------------------------------------------------

void UserProfile::addDragon() {
    auto openStats = [this] {
        if (type == ProfileType::War) openWindow("WarDragonPopup");
        else if (dragon) openWindow({"StatPopup", place == PlaceAtSeeStatus::SkyCastle});
    };
    portrait = menu->add(MenuItemCustom::of(nullptr, openStats), {.at = {0, 0}, .anchor = {0, 0}});

    auto addWarning = [this](Tag tag, const std::string& frame, Point at) {
        Sprite* picture = Sprite::frame(frame);
        picture->run(forever(animate({frame, frame + "_2"}, 0.4)));
        MenuItem* warning = MenuItem::of(picture, [=, this] { onWarning(tag); });
        warning->setEnabled(type == ProfileType::Hub);
        menu->add(warning, {.at = at, .tag = tag});
    };
    addWarning(HungerTag, "worldmap/dragon_s1", {62, 109});
    addWarning(StunTag, "worldmap/dragon_s2", {102, 90});
}

void UserProfile::showDragon() {
    Ref<Dragon> before = dragon;
    dragon = Dragon::getVisibleDragon();
    if (level) level->remove();
    level = dragon ? add(levelBadge(dragon->getLevel()), {.at = {18, 18}, .z = 1}) : nullptr;
    menu->child(StunTag)->setVisible(dragon && dragon->getStun() == 1);
    menu->child(HungerTag)->setVisible(dragon && dragon->getFood() < 1);
    portrait->setPicture(dragon ? getThumbnailSprite(*dragon) : Sprite::frame("common/dragonthumb_9"));
    bool isSame = dragon && before && dragon->getTag() == before->getTag() &&
                  dragon->getLevel() == before->getLevel() &&
                  dragon->getBossCleared() == before->getBossCleared();
    if (delegate && !isSame) delegate->updateAdventureState();
}

void UserProfile::onWarning(Tag tag) {
    auto care = CommonItemUsePopup::create(dragon);
    if (tag == HungerTag) care->offerFood(place, "프로필에서 음식먹기");
    else care->offerCure(place, "프로필에서 치유하기");
    care->show(windowHost());
    if (delegate) delegate->updateLabelVisible();
}

// Where the dragon may go as it is: the stories and the tutorial need a hurt one, and the war takes
// everybody.
static bool isExempt(const Dragon& dragon) {
    constexpr int lostFight = 9, firstChapter = -1;
    return (TutorialManager::getBasicTutorialNum() == lostFight &&
            TutorialManager::getBasicTutorialBegin()) ||
           (ScenarioManager::getMyScenarioStatus() == firstChapter && dragon.getStun() == 1) ||
           (WarManager::getInstance()->warStarted && WarManager::getMyWarStatus2() &&
            UserStatus::getHealth() > 0);
}

bool UserProfile::checkDragonStatus(PlaceAtSeeStatus from) {
    Dragon* now = Dragon::getVisibleDragon();
    if (!now || isExempt(*now)) return false;
    auto care = CommonItemUsePopup::create(now);
    if (!care->checkDragonStatus(false, from, 0)) return false;
    care->show(windowHost());
    return true;
}

// --- what can be had on every hub ---------------------------------------------------------------------

// Games that give diamonds to who installs them: those not yet received come first.
static bool hasOffers() {
    GameManager* game = GameManager::getInstance();
    auto isReceived = [](auto& offer) { return offer.at("rec") == "1"; };
    for (auto& offer : game->otherGames)
        offer["rec"] = std::to_string(UserStatus::receivedFreeDiaInfo(std::atoi(offer["no"].c_str())));
    std::stable_sort(game->otherGames.begin(), game->otherGames.end(),
                     [=](auto& one, auto& other) { return isReceived(one) < isReceived(other); });
    return Market::current().name != "POLAND" && game->showDiamonds &&
           !std::ranges::all_of(game->otherGames, isReceived);
}

// Two columns at the right edge, from below; only one in the sky, where the mine lies behind them, and a low
// third one where the second would hide a dungeon's name.
void UserProfile::addButtons() {
    GameManager* game = GameManager::getInstance();
    constexpr float floor = 3;
    Point at{width() - 3, floor};
    auto addButton = [&](const char* frame, ScreenName window, bool isNew = false) {
        constexpr int newTag = 1;
        auto open = [=, this](MenuItem* item) {
            if (Node* badge = item->child(newTag)) badge->remove();
            openWindow(window);
        };
        MenuItem* button = menu->add(MenuItemCustom::create(frame, open), {.at = at, .anchor = {1, 0}});
        Point corner{-1, button->height()};
        if (isNew) button->add(Sprite::frame("cave/new"), {.at = corner, .anchor = {0, 1}, .tag = newTag});
        at.y += button->height() + 2;
        return button;
    };
    addButton("worldmap/bt_option", {"SettingPopup", place});
    MenuItem* social = addButton("worldmap/bt_social", "SocialPopup");
    if (game->newYearEvent) addButton("present/bt_blue", {"TCGEventPopup", 100});

    if (place != PlaceAtSeeStatus::SkyCastle) at = {width() - social->width() - 5, floor};
    if (place == PlaceAtSeeStatus::Worldmap && hasOffers()) {
        bool isNew = std::ranges::any_of(game->otherGames, [](auto& offer) { return offer["new"] == "1"; });
        addButton("free/bt_freecash", "FreeEventPopup", isNew);
    }
    if (!Market::current().isSmall && Market::current().name != "POLAND")
        addButton("present/world_egg_icon", "PresentEventPopup",
                  GiftPoint::getGiftPoint() == GiftPoint::full);
    bool hidesName = place == PlaceAtSeeStatus::Dungeonmap && at.y > floor;
    if (hidesName) at = {at.x - social->width() - 2, floor};
    if (game->event && !GiftPoint::isAllClear()) addButton("present/world_danpung_icon", "MapleEventPopup");
    if (place == PlaceAtSeeStatus::SkyCastle) {
        tickets = addButton("worldmap/world_skyicon", "GiveTicketPopup");
        tickets->setVisible(false);
        events::listen(tickets, "sky_tickets_given", [this] { tickets->setVisible(false); });
    }
}

void UserProfile::offerTickets() {
    if (tickets) tickets->setVisible(true);
}
