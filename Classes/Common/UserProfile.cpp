#include "Classes/Common/UserProfile.h"

#include "Classes/Common/CommonItemUsePopup.h"
#include "Classes/Manager/Database.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/ScenarioManager.h"
#include "Classes/Model/Title.h"
#include "Classes/Model/TutorialManager.h"
#include "Classes/Model/UserStatus.h"
#include "Classes/Model/WarManager.h"
#include "engine/base/events.h"
#include "engine/base/text.h"

#include <algorithm>

// --- how much the player has collected: a finer plate for more ----------------------------------------

static int scoreOf(const Dragon& page) {
    if (int capsule = page.getCapsule()) return 4 + capsule;
    int level = page.getLevel();
    return level < 0 ? 0 : level == 0 ? 1 : level < 10 ? 2 : level < 20 ? 3 : 4;
}

static std::string plateFor(ProfileType type) {
    if (type == ProfileType::War) return "war/war_profile";
    int score = 0;
    for (auto& page : Dragon::getDragonsForBook())
        for (const Dragon* dragon : page) score += scoreOf(*dragon);
    constexpr std::pair<int, int> plates[] = {{1000, 6}, {900, 5}, {800, 4}, {700, 3}, {500, 2}};
    for (auto [from, number] : plates)
        if (score >= from) return format("worldmap/profile%d", number);
    return "worldmap/profile";
}

bool UserProfile::init(ProfileType kind, PlaceAtSeeStatus from, bool ticketsGiven) {
    if (!Layer::init()) return false;
    type = kind, place = from;
    if (UserStatus::isStunChange()) {
        Dragon::updateStunAllOff();
        Dragon::updateStunDate();
    }
    menu = add(Menu::of(), {.at = {0, 0}});
    addPlayer();
    addEnergy();
    addDragon();
    addButtons(ticketsGiven);
    func_refreshProfile();
    eachFrame([this](double) {
        if (shown != db::state()) func_refreshProfile();
    });
    every(1, [this] { showEnergy(); });
    every(5, Dragon::updateCured);
    return true;
}

void UserProfile::func_refreshProfile() {
    showPlayer();
    showDragon();
    showEnergy();
    shown = db::state();
}

void UserProfile::openWindow(ScreenName name) {
    Screens::openWindow(name);
    if (delegate) delegate->updateLabelVisible();
}

// --- the player ---------------------------------------------------------------------------------------

void UserProfile::addPlayer() {
    const char* window = type == ProfileType::War ? "WarDragonPopup" : "SelectTitlePopup";
    MenuItem* plate = menu->add(MenuItemCustom::create(plateFor(type), [=, this] { openWindow(window); }),
                                {.at = {195, 0}, .anchor = {0.5f, 0}});
    player = plate->add(Node::create(), {.at = {0, 0}});
}

static std::string wornTitle() {
    auto worn = Title::getMyEqTitle();
    return worn.empty() ? "" : Title::getMyEqTitleName(worn.front()->honor, worn.front()->honorLevel);
}

static void addWarFigures(Node* plate) {
    const WarManager* war = WarManager::getInstance();
    for (auto [value, x] : {std::pair{war->ranking + 1, 55.0f}, {war->kills, 120.0f}, {war->source, 195.0f}})
        plate->add(Label::create(std::to_string(value), {.size = 17, .color = black}), {.at = {x, 38}});
    plate->add(Sprite::frame(war->warSide == 1 ? "war/icon_bot_light" : "war/icon_bot_dark"),
               {.at = {155, 38}});
}

void UserProfile::showPlayer() {
    player->removeChildren();
    bool isWar = type == ProfileType::War;
    if (isWar) addWarFigures(player);
    else
        player->add(Label::create(wornTitle(), {.size = 15, .bold = true, .color = black}),
                    {.at = {20, 70}, .anchor = {0, 1}});
    Point name{13, isWar ? 65.0f : 35.0f};
    name.x += UserStatus::setRankIcon(player, name, {0, 0.5f}, false, 0, 0).width + 5;
    player->add(
        Label::create(GameManager::getInstance()->getUserNick(), {.size = 20, .bold = true, .color = black}),
        {.at = name, .anchor = {0, 0.5f}});
    int money = isWar ? WarManager::getWarMoney() : UserStatus::getMoney();
    player->add(Label::create(Util::withCommas(money), {.size = 14, .bold = true}),
                {.at = {127, 12}, .anchor = {1, 0.5f}});
}

void UserProfile::addEnergy() {
    constexpr Point at{263, 11};
    TextStyle style{.size = 14, .bold = true};
    energy = add(Label::create("", style), {.at = at, .anchor = {1, 0.5f}, .z = 1});
    add(Label::create(format(" /%d", UserStatus::fullHealth), style),
        {.at = at, .anchor = {0, 0.5f}, .z = 1});
    Sprite* clock =
        add(Sprite::frame("worldmap/time"), {.at = {type == ProfileType::War ? 317.0f : 292.0f, 30}, .z = 1});
    countdown = clock->add(Label::create("", {.size = 13, .bold = true}), {.at = {21, 16}});
}

void UserProfile::showEnergy() {
    UserStatus::Energy now = UserStatus::getInstance()->healthTimer();
    energy->setText(now.points);
    countdown->setText(now.left);
}

// --- the main dragon ----------------------------------------------------------------------------------

void UserProfile::addDragon() {
    portrait =
        menu->add(MenuItemCustom::of(Sprite::frame("common/dragonthumb_9"),
                                     [this] {
                                         if (!dragon) return;
                                         if (type == ProfileType::War) openWindow("WarDragonPopup");
                                         else openWindow({"StatPopup", place == PlaceAtSeeStatus::SkyCastle});
                                     }),
                  {.at = {0, -4}, .anchor = {0, 0}});
    level = add(Sprite::frame("worldmap/lv"), {.at = {17, 17}, .z = 1});

    struct Warning {
        Tag tag;
        const char* frames;
        Point at;
    };
    for (auto [tag, frames, at] :
         {Warning{StunTag, "worldmap/dragon_s2", {102, 90}}, {HungerTag, "worldmap/dragon_s1", {62, 109}}}) {
        Sprite* picture = Sprite::frame(frames);
        picture->run(forever(animate({frames, std::string(frames) + "_2"}, 0.4)));
        menu->add(MenuItem::of(picture, [this](MenuItem* item) { onWarning(item->getTag()); }),
                  {.at = at, .tag = tag})
            ->setEnabled(type == ProfileType::Hub);
    }
}

void UserProfile::showDragon() {
    Ref<Dragon> before = dragon;
    dragon = Dragon::getVisibleDragon();
    level->setVisible(dragon);
    menu->child(StunTag)->setVisible(dragon && dragon->getStun() == 1);
    menu->child(HungerTag)->setVisible(dragon && dragon->getFood() < 1);
    if (dragon) {
        portrait->setPicture(dragon->getThumbnailSprite());
        level->removeChildren();
        level->add(PictureLabel::create(std::to_string(dragon->getLevel()), "fonts/level.fnt"),
                   {.at = level->getContentSize().middle() + Point{0, 1}});
    }
    bool isSame = dragon && before && dragon->getTag() == before->getTag() &&
                  dragon->getLevel() == before->getLevel() &&
                  dragon->getBossCleared() == before->getBossCleared();
    if (delegate && !isSame) delegate->updateAdventureState();
}

void UserProfile::onWarning(int tag) {
    auto care = CommonItemUsePopup::create(dragon);
    if (tag == HungerTag) care->offerFood(place, "프로필에서 음식먹기");
    else care->offerCure(place, "프로필에서 치유하기");
    care->show(this);
    if (delegate) delegate->updateLabelVisible();
}

bool UserProfile::checkDragonStatus(PlaceAtSeeStatus from) {
    constexpr int firstDefeat = 9;  // what the tutorial tells of then is the hurt dragon
    if (!dragon ||
        (TutorialManager::getBasicTutorialNum() == firstDefeat && TutorialManager::getBasicTutorialBegin()))
        return false;
    if (ScenarioManager::getMyScenarioStatus() == -1 && dragon->getStun() == 1) return false;
    if (WarManager::getInstance()->warStarted && WarManager::getMyWarStatus2() && UserStatus::getHealth() > 0)
        return false;
    auto care = CommonItemUsePopup::create(dragon);
    if (!care->checkDragonStatus(false, from, 0)) return false;
    care->show(this);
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
    return game->market != "POLAND" && game->showDiamonds &&
           !std::ranges::all_of(game->otherGames, isReceived);
}

static bool isGiftReady() {
    return db::value("GiftPoint::getGiftPoint", "SELECT POINT FROM TB_GIFT_POINT", 0) == 100;
}

// Two columns at the right edge, from below.
void UserProfile::addButtons(bool ticketsGiven) {
    GameManager* game = GameManager::getInstance();
    Point at{width(), 3};
    auto addButton = [&](const char* frame, ScreenName window, bool isNew = false) {
        constexpr int newTag = 1;
        MenuItem* button = menu->add(MenuItemCustom::create(frame,
                                                            [=, this](MenuItem* item) {
                                                                if (Node* badge = item->child(newTag))
                                                                    badge->remove();
                                                                openWindow(window);
                                                            }),
                                     {.at = at, .anchor = {1, 0}});
        if (isNew)
            button->add(Sprite::frame("cave/new"),
                        {.at = {-1, button->height()}, .anchor = {0, 1}, .tag = newTag});
        at.y += button->height();
        return button;
    };
    addButton("worldmap/bt_option", {"SettingPopup", place});
    float column = addButton("worldmap/bt_social", "SocialPopup")->width();
    if (game->newYearEvent) addButton("present/bt_blue", {"TCGEventPopup", 100});

    at = {width() - column, 1};
    if (place == PlaceAtSeeStatus::Worldmap && hasOffers()) {
        bool isNew = std::ranges::any_of(game->otherGames, [](auto& offer) { return offer["new"] == "1"; });
        addButton("free/bt_freecash", "FreeEventPopup", isNew);
    }
    if (place == PlaceAtSeeStatus::SkyCastle && !ticketsGiven) {
        MenuItem* tickets = addButton("worldmap/world_skyicon", "GiveTicketPopup");
        events::listen(tickets, "sky_tickets_given", [tickets] { tickets->setVisible(false); });
    }
    if (!game->isSmallEdition() && game->market != "POLAND")
        addButton("present/world_egg_icon", "PresentEventPopup", isGiftReady());
}
