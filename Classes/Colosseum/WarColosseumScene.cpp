#include "Classes/Colosseum/WarColosseumScene.h"

#include "Classes/Colosseum/ColosseumResultLayer.h"
#include "Classes/Common/Alert.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/SmallActions.h"
#include "Classes/Common/WarRequest.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/SoundManager.h"
#include "Classes/Model/World/WarManager.h"
#include "Classes/Model/World/WarMissionManager.h"

#include <algorithm>

static const Screen screen{"WarColosseumScene", [](const ScreenName& name) {
                               return WarColosseumScene::createScene(name.get<WarDuel>());
                           }};

static void toMap(const WarDuel& duel) { Screens::open({"WarWorldmap", duel.isAtHome ? 0 : 1}, fade(0.3)); }

bool WarColosseumScene::init(const WarDuel& duel) {
    if (!Layer::init()) return false;
    SoundManager::getInstance()->playBackgroundMusic("col.mp3", true);
    add(Sprite::file("colosseum_bg.jpg"), {.at = getContentSize().middle()});
    once(0, [this, duel] {
        Dragon* dragon = Dragon::getVisibleDragon();
        if (dragon) return WarColosseumSoloFightLayer::create(duel, dragon)->show(this, false);
        notice("warning_nochar_comment", [duel] { toMap(duel); });
    });
    return true;
}

// --- the match --------------------------------------------------------------------------------------------

bool WarColosseumSoloFightLayer::init(const WarDuel& duel, Dragon* dragon) {
    war = duel;
    return ColosseumPopup::init({Match::Solo}, {dragon});
}

ColosseumPopup::Look WarColosseumSoloFightLayer::getLook() const {
    static constexpr struct {
        const char *ground, *title;
    } looks[WarManager::fields] = {{"war_game_bg4.jpg", "language/map_title_forest"},
                                   {"war_game_bg2.jpg", "language/map_title_ship"},
                                   {"war_game_bg3.jpg", "language/map_title_fire"},
                                   {"war_game_bg1.jpg", "language/map_title_wind"},
                                   {"war_game_bg6.jpg", "language/map_title_sky"},
                                   {"war_game_bg5.jpg", "language/map_title_rainbow"}};
    auto [ground, title] = looks[war.field - 1];
    return {ground, title, text("warColosseumEnter", text(WarManager::nameOf(war.field)))};
}

void WarColosseumSoloFightLayer::addParams(Params& params) const {
    for (auto [name, value] : {std::pair{"fieldType", war.field},
                               {"warSide", WarManager::getInstance()->warSide},
                               {"r_no", war.room},
                               {"bombDamage", war.bombDamage}})
        params.emplace_back(name, std::to_string(value));
}

// A bomb has hurt the dragon before the fight.
void WarColosseumSoloFightLayer::onMatch(const Reply& reply, Duel& duel, char side) {
    constexpr int best = 100;
    bool hasCome = side == 'c';
    WarMissionManager::updateMissionCountAtIdx(
        hasCome ? WarMissionManager::QuickMatches : WarMissionManager::Ambushes, 1);
    war.gold = believable(reply.integer("goldAmount"));
    war.source = believable(reply.integer("sourceAmount"));
    war.hunter = believable(reply.integer("sourceAmount2"));
    Dragon& own = *duel.mine.front();
    own.setHp(std::max(1, own.getHp() - war.bombDamage));
    own.setInitialHp(std::max(1, own.getInitialHp() - war.bombDamage));
    duel.ground = getLook().ground;
    duel.words = hasCome ? text("warChallenged", duel.theirs.front()->getUserName())
                         : text("warChallengerEnter", text(WarManager::nameOf(war.field)));
    duel.room = 0;
    int place = reply["enemy"].integer("war_rank");
    if (place >= 1 && place <= best)
        duel.fame = {place, WarManager::getInstance()->warSide == WarManager::Dark ? "war/icon_light_s"
                                                                                   : "war/icon_dark_s"};
}

void WarColosseumSoloFightLayer::showResult(bool won, Dragon* rival) {
    add(WarColosseumResultLayer::create(WarDuelEnd(war, won, team.front(), rival), [this] { hide(); }),
        {.z = 1});
}

void WarColosseumSoloFightLayer::goBack() { toMap(war); }

// The war's map knows no way without the server either.
void WarColosseumSoloFightLayer::onLost() {
    notice("networkError", [] { Screens::open("Intro", fade(1)); });
}

// --- the result -------------------------------------------------------------------------------------------

static const Exchange crystalsWon{"war duel", warReport("war/update_user_war_progress.php")};

bool WarColosseumResultLayer::init(const WarDuelEnd& end, std::function<void()> leave) {
    if (!Layer::init()) return false;
    settle(end, std::move(leave));
    SoundManager::getInstance()->playBackgroundMusic(end.won ? "win.mp3" : "lose.mp3", true);
    add(ColorLayer::create({0, 0, 0, 140}), {.at = {0, 95}});
    ColosseumResultLayer::addTitle(this, end.won);
    addCounters(end);
    addWords(end);
    return true;
}

void WarColosseumResultLayer::settle(const WarDuelEnd& end, std::function<void()> leave) {
    const WarManager* war = WarManager::getInstance();
    Params form{{"warPoint", ""},
                {"side", std::to_string(war->warSide)},
                {"warNo", std::to_string(war->warNo)},
                {"amount", std::to_string(end.totalSource())},
                {"user_data", ""}};
    std::vector<int> honors;
    auto book = [&] { return honors = end.settle(), true; };
    tellWar(crystalsWon, nullptr, {.form = std::move(form), .also = book});
    run(call([honors] {
        for (int honor : honors) Screens::openWindow({"AchievementCompletePopup", honor});
    }));
    constexpr double counted = 1;
    once(counted, [this, leave = std::move(leave)] {
        auto go = [leave](MenuItem* item) {
            item->setEnabled(false);
            leave();
        };
        add(Menu::of(MenuItem::area(getContentSize(), go)), {.at = getContentSize().middle(), .z = 6});
    });
}

void WarColosseumResultLayer::addCounters(const WarDuelEnd& end) {
    bool isDark = WarManager::getInstance()->warSide == WarManager::Dark;
    Sprite* panel =
        add(Sprite::frame("colosseum/ranking_point_bg"), {.at = {width() / 2, height() / 2 - 30}});
    Point at = panel->getContentSize().middle() + Point{-110, 45};
    Sprite* picture = panel->add(Sprite::frame(!end.won ? "war/img_money_result"
                                               : isDark ? "war/img_dark_result"
                                                        : "war/img_light_result"),
                                 {.at = at, .anchor = {0.5f, 1}});
    auto count = [panel](int amount, const char* font, const Place& where, double delay, double seconds) {
        std::string end = "+" + std::to_string(amount);
        auto label = panel->add(PictureLabel::create("0", font), where);
        label->run(sequence(wait(delay), numberFromTo(seconds, 0, static_cast<float>(amount)),
                            call([=] { label->setText(end); }), blink(0.5, 2)));
        return PictureLabel::create(end, font)->width();
    };
    constexpr Point upperLeft{0, 1};
    constexpr float gap = 14;
    Point number = at + Point{picture->width() / 2 + 10, -5};
    number.x +=
        count(end.shown(), "fonts/ranking_number.fnt", {.at = number, .anchor = upperLeft}, 0, 0.2) + gap;
    if (!end.won || end.hunter < 1) return;
    panel->add(Label::create("BONUS", {.size = 22, .bold = true}), {.at = number, .anchor = upperLeft});
    count(end.hunter, "fonts/win_number.fnt", {.at = number - Point{0, 24}, .anchor = upperLeft}, 0.2, 0.1);
}

void WarColosseumResultLayer::addWords(const WarDuelEnd& end) {
    std::string words =
        end.moreGold ? text("getWarGold2", end.gold, end.moreGold) : text("getWarGold", end.gold);
    if (end.won) {
        std::string source = end.moreSource ? text("somethingWarGet2", end.source, end.moreSource)
                                            : text("somethingWarGet", end.source);
        std::string hunter = end.hunter >= 1 ? "\n" + text("getWarHunter", end.hunter) : "";
        words = source + hunter + "\n" + words;
    }
    DuelLayer::addWords(this, words, 5)->showAllText();
}
