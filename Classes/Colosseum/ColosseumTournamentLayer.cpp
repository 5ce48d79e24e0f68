#include "Classes/Colosseum/ColosseumTournamentLayer.h"

#include "Classes/Colosseum/ColosseumTournamentManager.h"
#include "Classes/Colosseum/StartMessage.h"
#include "Classes/Colosseum/Tournament.h"
#include "Classes/Common/Alert.h"
#include "Classes/Common/Items/FoundEggPiece.h"
#include "Classes/Common/Items/TreasureBoxPopup.h"
#include "Classes/Common/Pictures/DragonPictures.h"
#include "Classes/Common/Pictures/RankPictures.h"
#include "Classes/Common/Poll.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/SoundManager.h"
#include "Classes/Model/Dragon/Strength.h"
#include "Classes/Model/Player/ScenarioManager.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Session/Exchange.h"
#include "Classes/Session/LoginManager.h"
#include "engine/draw/particles.h"

static const Window window{"ColosseumTournamentLayer",
                           [](int room) { return ColosseumTournamentLayer::create(room, false); }};

static constexpr int full = 8, rounds = 3;

namespace {

class DefeatPopup : public Popup {
public:
    bool init() {
        if (!setUp(PopupType::Plain, {400, 180})) return false;
        add(Sprite::frame("war/txt_defeat"), {.at = {width() / 2, height()}, .z = 3});
        add(fitted(text("colo_defeat"), {.color = black}, width() - 40),
            {.at = getContentSize().middle() + Point{0, 15}});
        addButtons(button("ok", [this] { hide(); }));
        return true;
    }
};

}  // namespace

bool ColosseumTournamentLayer::init(int where, bool mustPay) {
    if (!setUp(PopupType::None)) return false;
    room = where, pays = mustPay;
    position = ColosseumTournamentManager::getInstance()->position;
    Point top{width() / 2, height()};
    add(Sprite::file("colosseum_bg.jpg"), {.at = getContentSize().middle()});
    add(Sprite::frame("colosseum/top_deco"), {.at = top, .anchor = {0.5f, 1}});
    add(Sprite::frame("colosseum/txt_tournament"), {.at = top - Point{0, 5}, .anchor = {0.5f, 1}});
    exit = addExit("common/exit_3", {width() - 125, height() - 32});  // beside the names on the chart
    once(0, [this] { room > 0 ? wait() : join(); });
    return true;
}

void ColosseumTournamentLayer::hide() {
    if (isClosing()) return;
    Popup::hide();
    Screens::open("ColosseumScene", fade(0.3));
}

void ColosseumTournamentLayer::leaveWith(const std::string& words) {
    noticeText(words, whileAlive(this, [this] { hide(); }));
}

// --- the room fills ---------------------------------------------------------------------------------------

void ColosseumTournamentLayer::join() {
    Ref<Dragon> dragon = Dragon::getVisibleDragon();
    if (!dragon) return hide();
    Params params;
    addStats(params, *dragon, StrengthForm::Alone);
    params.emplace_back("name", GameManager::getInstance()->getUserNick());
    params.emplace_back("point", std::to_string(UserStatus::getPoint()));
    params.emplace_back("rank", std::to_string(UserStatus::getRank()));
    params.emplace_back("tag", std::to_string(dragon->getTag()));
    params.emplace_back("tNo", std::to_string(UserStatus::getMyTournamentInfo()));
    auto answered = [this](const Reply& reply) {
        std::string status = reply.text("status");
        if (status == "ERROR") return leaveWith(reply.text("msg", "ERROR"));
        if (status != "WAIT" || reply.integer("r_no", -1) <= 0) return leaveWith(text("colo_roundNoMinus"));
        position = reply.integer("joined");
        onReceiveData(reply);
    };
    request(this, "colosseum/tournament.php", std::move(params), answered,
            {.failed = [this] { leaveWith(text("networkError")); }, .says = false});
}

// The server has the player in its room.
void ColosseumTournamentLayer::onReceiveData(const Reply& reply) {
    room = reply.integer("r_no", room);
    if (std::exchange(pays, false) &&
        !tournament::enter(room, ColosseumTournamentManager::getInstance()->hasOldData))
        return leaveWith(text("systemError"));
    if (onReceiveWaitData(reply)) afterSave(this, [this] { wait(); }, {.failed = [this] { wait(); }});
}

void ColosseumTournamentLayer::wait() {
    constexpr double pause = 5;
    add(Poll::create(
        "colosseum/tournament_wait.php",
        [this] {
            return Params{{"r_no", std::to_string(room)}};
        },
        pause,
        [this](const Reply& reply) {
            if (pays && reply.text("status") != "ERROR") {
                onReceiveData(reply);
                return false;
            }
            return onReceiveWaitData(reply);
        }));
}

bool ColosseumTournamentLayer::onReceiveWaitData(const Reply& reply) {
    if (reply.text("status") == "ERROR") {
        leaveWith(reply.text("msg", "ERROR"));
        return false;
    }
    joined = std::max(joined, reply.integer("joined"));
    onWriteTournamentChart(reply["user_data"]);
    if (joined < full) return true;
    auto failed = [this] { leaveWith(text("networkError")); };
    afterSave(this, [this] { onRequestResultData(); }, {.failed = failed, .says = false});
    return false;
}

// --- the chart --------------------------------------------------------------------------------------------

enum Mark { Badge = 1, OutMark, WinMark, Name };

void ColosseumTournamentLayer::onWriteTournamentChart(const Reply& all) {
    if (chart) chart->remove();
    chart = add(Sprite::frame("colosseum/tournament_list"), {.at = {width() / 2, height() / 2 - 30}});
    players.clear();
    for (Reply one : all) {
        if (players.size() == full) break;
        Player player{Dragon::getDragon(one.integer("d_no")), one.text("name")};
        if (Dragon* dragon = player.dragon) {
            dragon->setLevel(believable(one.integer("level")));
            dragon->setCapsule(std::clamp(one.integer("capsule"), 0, 2));
            dragon->setRank(one.integer("rank"));
            dragon->setPoint(one.integer("point"));
        } else {
            player = {Dragon::getDragon(1), "Dummy"};
            if (!player.dragon) continue;
            player.dragon->setLevel(20);
        }
        players.push_back(std::move(player));
        portraitOf(static_cast<int>(players.size()));
    }
}

// Four on each side, in two pairs.
static Point placeOf(int slot, Size chart, Size picture) {
    int row = (slot - 1) % 4;
    float y = chart.height - 37 - (picture.height + 20) * static_cast<float>(row) - (row >= 2 ? 8 : 0);
    float x = picture.width / 2 - 8;
    return {slot <= 4 ? x : chart.width - x, y};
}

Sprite* ColosseumTournamentLayer::portraitOf(int slot) {
    Player& player = players[static_cast<size_t>(slot - 1)];
    Sprite* picture = getThumbnailSprite(*player.dragon);
    if (!picture) return nullptr;
    Size size = picture->getContentSize();
    chart->add(picture, {.at = player.portrait ? player.portrait->getPosition()
                                               : placeOf(slot, chart->getContentSize(), size),
                         .scale = 0.8f});
    auto mark = [&](const char* frame, int tag) {
        Sprite* sign = picture->add(Sprite::frame(frame), {.at = size.middle(), .tag = tag, .scale = 1.5f});
        sign->setVisible(false);
        return sign;
    };
    if (slot == position) mark("colosseum/box_mine", 0)->setVisible(true);
    mark("colosseum/out", OutMark);
    mark("colosseum/box_win", WinMark);
    picture->add(getRankImg(player.dragon->getPoint(), player.dragon->getRank()),
                 {.at = {size.width / 2, size.height + 40}, .anchor = {0.5f, 1}, .tag = Badge});
    picture->add(fitted(player.name, {.size = 20, .bold = true, .outline = 2}, 130),
                 {.at = {size.width / 2, size.height + 20}, .anchor = {0.5f, 1}, .tag = Name});
    player.portrait = picture;
    return picture;
}

// --- the fights -------------------------------------------------------------------------------------------

void ColosseumTournamentLayer::onRequestResultData() {
    request(this, "colosseum/tournament_result.php",
            {{"r_no", std::to_string(room)}, {"myPos", std::to_string(position)}},
            [this](const Reply& reply) { onReceiveStartData(reply); },
            {.failed = [this] { leaveWith(text("networkError")); }, .says = false});
}

// Each knock-out ends a fight.
static std::vector<std::deque<FightStep>> readFights(const Reply& reply) {
    std::deque<FightStep> waiting = readFightSteps(reply["process"], 's'),
                          coming = readFightSteps(reply["process"], 'c');
    std::vector<std::deque<FightStep>> fights;
    bool isOver = true;
    for (size_t i = 0; i < waiting.size(); ++i) {
        if (isOver) fights.emplace_back();
        bool hasCome = reply["myPosition"][fights.size() - 1].asText().starts_with('c');
        fights.back().push_back(hasCome ? coming[i] : waiting[i]);
        isOver = waiting[i].hp[0] <= 0;
    }
    return fights;
}

void ColosseumTournamentLayer::onReceiveStartData(const Reply& reply) {
    for (Reply one : reply["enemies"]) {
        Ref<Dragon> rival = readFighter(one);
        if (rival->getLevel() == 0) {  // nobody: fights as a beginner would
            rival->setLevel(20);
            rival->setInitialHp(294);
            rival->setHp(294);
            rival->setAddHp(0);
            rival->setAtt(73);
            rival->setDef(52);
        }
        rival->setWinCnt(0);
        rival->setGreetingNo(one.integer("cGreeting"));
        rivals.push_back(std::move(rival));
    }
    mine = readFighter(reply["myData"]);
    mine->setWinCnt(0);
    fights = readFights(reply);
    for (auto [name, slots] : {std::pair{"winners", &winners}, {"losers", &losers}})
        for (Reply slot : reply[name]) slots->push_back(slot.asInteger());
    prizes = tournament::prizesIn(reply);
    onWriteTournamentChart(reply["user_data"]);
    if (fights.empty() || rivals.empty()) return leaveWith(text("networkError2"));

    showStartMsg(this, "tournamentStarted");
    once(2, [this] { fight(); });
}

void ColosseumTournamentLayer::fight() {
    auto index = static_cast<size_t>(round);
    if (index >= fights.size() || index >= rivals.size()) return onShowNextRound(false);
    chart->setVisible(false);
    exit->setVisible(false);
    fightLayer =
        add(DuelLayer::create({.mine = {mine},
                               .theirs = {rivals[index]},
                               .steps = fights[index],
                               .title = "colosseum/txt_tournament",
                               .greeting = ColosseumTournamentManager::getInstance()->greetingNo,
                               .canSkip = true},
                              [this](bool won) { once(0.2, [this, won] { onShowNextRound(won); }); }));
}

// --- how the others do ------------------------------------------------------------------------------------

void ColosseumTournamentLayer::onShowNextRound(bool won) {
    if (fightLayer) std::exchange(fightLayer, nullptr)->remove();
    chart->setVisible(true);
    exit->setVisible(true);
    isWinning = won;
    showMatches();
}

// Those of a round. Then the player's next fight follows, or, once they are out, the next round.
void ColosseumTournamentLayer::showMatches() {
    static constexpr struct {
        int first, last;
        double untilFight, untilNext;
    } matches[rounds] = {{0, 3, 3, 2.1}, {4, 5, 2.5, 1.6}, {6, 6, 1.5, 2}};
    auto [first, last, untilFight, untilNext] = matches[round++];
    for (int match = first; match <= last; ++match) showMatch(match);
    once(isWinning ? untilFight : untilNext, [this] {
        if (round == rounds) onShowReward();
        else if (isWinning) fight();
        else showMatches();
    });
}

// The winner moves on along the lines, and leaves a picture behind.
void ColosseumTournamentLayer::showMatch(int match) {
    auto slotOf = [&](const std::vector<int>& slots) {
        int slot = match < std::ssize(slots) ? slots[static_cast<size_t>(match)] : 0;
        return slot >= 1 && slot <= std::ssize(players) ? slot : 0;
    };
    int winner = slotOf(winners), loser = slotOf(losers);
    auto portrait = [this](int slot) -> Node* {
        return slot ? players[static_cast<size_t>(slot - 1)].portrait.get() : nullptr;
    };
    if (Node* out = portrait(loser)) out->child(OutMark)->setVisible(true);
    Node* stays = portrait(winner);
    if (!stays) return;
    auto crown = [this](Node* portrait) {
        bool isLater = round > 1 && !isWinning;  // who only watches sees them fight first
        portrait->child(WinMark)->run(sequence(::wait(isLater ? 0.5 : 0), ::show()));
    };
    crown(stays);
    Sprite* goes = portraitOf(winner);
    if (!goes) return;
    int row = (winner - 1) % 4;
    bool isLeft = winner <= 4;
    Point inwards{isLeft ? 60.0f : -60, 0};
    static constexpr float firstTurns[] = {-65, 45, -45, 65};
    if (round == 1)
        goes->run(sequence(::wait(0.5), moveBy(0.5, inwards), moveBy(0.5, {0, firstTurns[row]}),
                           moveBy(0.5, {isLeft ? 88.0f : -90, 0})));
    else if (round == 2)
        goes->run(sequence(::wait(0.5), moveBy(0.5, {0, row < 2 ? -102.0f : 105}), moveBy(0.5, inwards)));
    else goes->run(sequence(::wait(0.5), moveBy(0.5, inwards)));
    if (round < rounds) return;
    crown(goes);
    goes->child(Badge)->setY(0);  // beside the cup there is room below
    goes->child(Name)->setY(-20);
}

// --- the end ----------------------------------------------------------------------------------------------

void ColosseumTournamentLayer::showFireworks() {
    for (bool isFirst : {true, false}) {  // by turns
        Sprite* rays = add(Sprite::file(isFirst ? "effect1.png" : "effect2.png"),
                           {.at = {0, 0}, .anchor = {0, 0}, .z = 1});
        rays->setVisible(isFirst);
        rays->run(forever(::wait(0.2), callWith([](Node* its) { its->setVisible(!its->isVisible()); })));
    }
    struct Burst {
        double delay;
        Point at;  // from the middle
    };
    static constexpr Burst bursts[] = {
        {0.7, {0, 0}}, {0.92, {-102, 48}}, {1.2, {-122, -82}}, {1.44, {94, 26}}, {1.78, {102, -32}}};
    for (const Burst& burst : bursts)
        once(burst.delay, [this, at = getContentSize().middle() + burst.at] {
            add(Particles::create("Particle/ExplodingRing.plist"), {.at = at, .z = Popup::z + 1});
        });
}

static const Exchange ending{
    "tournament's end",
    {.path = "colosseum/tournament_result_checked.php",
     .receive = [](Exchange::End& end) { return tournament::forget(end.asked.integer("r_no")); }}};

// The prizes are stored, then uploaded, and only then the server forgets the tournament.
void ColosseumTournamentLayer::onShowReward() {
    constexpr int storyOver = 21, seldom = 6, moreOften = 34;
    tournament::End end = tournament::settle(room, isWinning, prizes);
    if (!end.isStored) return leaveWith(text("systemError"));
    if (ending.promise({{"r_no", std::to_string(room)}})) Exchange::settle();
    auto state = ColosseumTournamentManager::getInstance();
    state->status = state->roomNo = state->position = 0;
    state->hasOldData = false;
    auto leave = whileAlive(this, [this] { hide(); });
    if (!isWinning) {
        auto defeat = make<DefeatPopup>();
        defeat->setOnClosed(leave);
        return defeat->show(this);
    }
    SoundManager::getInstance()->playEffect("win.mp3");
    showFireworks();
    Popup* box = TreasureBoxPopup::create(TreasureBox::Tournament, end.box);
    if (!box) return hide();
    box->setOnClosed(leave);
    box->show(this);
    if (end.raisedHonor) Screens::openWindow({"AchievementCompletePopup", 3});
    if (end.isNew && ScenarioManager::getMyScenarioStatus() > storyOver) findEggPiece(3, seldom, moreOften);
}
