#include "Classes/Colosseum/ColosseumPopup.h"

#include "Classes/Colosseum/ColosseumResultLayer.h"
#include "Classes/Colosseum/ColosseumTournamentManager.h"
#include "Classes/Common/Alert.h"
#include "Classes/Common/LoadingLayer.h"
#include "Classes/Common/Pictures/DragonPictures.h"
#include "Classes/Common/Pictures/RankPictures.h"
#include "Classes/Common/Poll.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/SoundManager.h"
#include "Classes/Model/Dragon/Strength.h"
#include "Classes/Model/Player/UserStatus.h"
#include "engine/files/settings.h"

static const Window window{"ColosseumPopup", [](int kind) {
                               return ColosseumPopup::create({static_cast<Match::Kind>(kind)},
                                                             {Dragon::getDragon(1)});
                           }};

ColosseumPopup::Look ColosseumPopup::getLook() const {
    return {"colosseum_game_bg6.jpg", match.isTag() ? "colosseum/txt_tagmatch" : "colosseum/txt_solomatch",
            text("colosseumEnter")};
}

ColosseumPopup::Paths ColosseumPopup::getPaths() const {
    static constexpr Paths paths[] = {{"colosseum/quick.php", "colosseum/wait.php"},
                                      {"colosseum/tag_quick.php", "colosseum/tag_wait.php"},
                                      {"colosseum/create.php", "colosseum/wait.php"},
                                      {"colosseum/tag_create.php", "colosseum/tag_wait.php"},
                                      {"colosseum/join.php", "colosseum/wait.php"},
                                      {"colosseum/tag_join.php", "colosseum/tag_wait.php"}};
    return paths[match.kind];
}

bool ColosseumPopup::init(Match which, Duel::Team whose) {
    if (!setUp(PopupType::None) || whose.empty() || !whose.front()) return false;
    match = std::move(which), team = std::move(whose);
    for (auto& dragon : team) {
        dragon->setInitialHp(dragon->getHp());
        dragon->setHp(dragon->getHp() + dragon->getBonusHp());
        dragon->setWinCnt(0);
    }
    Point top{width() / 2, height()};
    gate = add(Node::create(), {.at = {0, 0}});
    Look look = getLook();
    gate->add(Sprite::file(look.ground), {.at = top, .anchor = {0.5f, 1}});
    gate->add(Sprite::frame("colosseum/top_deco"), {.at = top, .anchor = {0.5f, 1}});
    gate->add(Sprite::frame(look.title), {.at = top - Point{0, 5}, .anchor = {0.5f, 1}});
    addTeam();
    AnimatedLabel* words = DuelLayer::addWords(gate, look.words);
    addExit("common/exit_3", {width() - 32, height() - 32});
    if (match.isFriendly()) once(0, [this] { onRequestData(); });
    else words->setCallback([this] { onRequestData(); });
    return true;
}

void ColosseumPopup::addTeam() {
    Dragon& first = *team.front();
    gate->add(DuelLayer::nameBox(GameManager::getInstance()->getUserNick(),
                                 getRankImg(UserStatus::getPoint(), UserStatus::getRank())),
              {.at = {5, height() - 3}, .anchor = {0, 1}});
    gate->add(CharacterProfileLayer::create(CharacterProfileLayer::Mine, first), {.at = {0, -25}, .z = 1});
    DragonSpine* figure = getDragonSpine(first);
    gate->add(figure, {.at = Point{165, height() / 2} + getSpritePaddingColosseum(first)});
    if (figure) figure->setScaleX(-figure->getScaleX());
    DuelLayer::addReserve(gate, team, 0, true);
}

void ColosseumPopup::hide() {
    if (isClosing()) return;
    // The friend needn't wait any longer; whether that is heard keeps nobody here.
    if (isOver && match.isFriendly())
        request(getParent(), "colosseum/joinAgainCancel.php", roomParams(), [](const Reply&) {},
                {.loading = false, .says = false});
    if (waiting) waiting->hide();
    Popup::hide();
    goBack();
}

void ColosseumPopup::goBack() { Screens::open("ColosseumScene", fade(0.3)); }

void ColosseumPopup::onLost() {
    notice("networkError", whileAlive(this, [this] { hide(); }));
}

// --- the search -------------------------------------------------------------------------------------------

void ColosseumPopup::onRequestData() {
    Params params;
    if (!match.code.empty()) params.emplace_back("code", match.code);
    for (size_t i = 0; i < team.size(); ++i)
        addStats(params, *team[i], match.isTag() ? StrengthForm::InTeam : StrengthForm::Alone,
                 i ? std::to_string(i + 1) : "");
    params.emplace_back("name", GameManager::getInstance()->getUserNick());
    params.emplace_back("rank", std::to_string(UserStatus::getRank()));
    params.emplace_back("point", std::to_string(UserStatus::getPoint()));
    addParams(params);
    auto answered = [this](const Reply& reply) {
        room = reply.integer("r_no");
        if (match.isFriendly()) keepRoom(reply.text("code", match.code));
        if (!onReceiveData(reply, 'c')) return;
        if (match.isFriendly()) showCode();
        gate->add(loadingIcon(),
                  {.at = {width() - 165, height() / 2 - 85}});  // where the opponent will stand
        poll(getPaths().wait);
    };
    request(this, getPaths().ask, std::move(params), answered,
            {.failed = [this] { onLost(); }, .loading = false, .says = false});
}

void ColosseumPopup::poll(const char* path) {
    add(Poll::create(
        path, [this] { return roomParams(); }, 5,
        [this](const Reply& reply) { return onReceiveData(reply, 's'); }));
}

Params ColosseumPopup::roomParams() const {
    Params params{{"r_no", std::to_string(room)}};
    if (isOver) params.emplace_back("code", match.code);
    return params;
}

// The app knows the last one.
void ColosseumPopup::keepRoom(const std::string& code) {
    match.code = code;
    if (room <= 0) return;  // there is none
    settings::set("code", code);
    settings::set("rNo", room);
    settings::flush();
}

// For the friend to type.
void ColosseumPopup::showCode() {
    Sprite* box = gate->add(Sprite::frame("colosseum/room_number_bg"),
                            {.at = getContentSize().middle() + Point{0, 10}, .z = 1});
    Point middle = box->getContentSize().middle();
    box->add(fitted(text("roomCode"), {.size = 18, .outline = 2}, 400),
             {.at = {middle.x, box->height() + 14}});
    box->add(Label::create(match.code, {.size = 30, .bold = true}), {.at = middle - Point{0, 5}});
}

bool ColosseumPopup::onReceiveData(const Reply& reply, char side) {
    for (auto& dragon : team) dragon->setWinCnt(believable(reply.integer("win_cnt", dragon->getWinCnt())));
    std::string status = reply.text("status");
    if (status == "WAIT" || status == "HOLD") return true;
    auto leave = whileAlive(this, [this] { hide(); });
    if (status == "DONE") fight(reply, side);
    else if (isOver) notice("colosseum_again_text4", leave);
    else if (status == "ERROR" && reply.has("delay"))
        noticeText(text("colosseummacrofailpopup", reply.integer("delay")), leave);
    else if (status == "ERROR") hide();
    else if (status == "NO_MATCH" || status == "NOT_FOUND")
        notice(match.isFriendly() ? "roomNotFound" : "noOpponentCame", leave);
    else notice("networkError2", leave);
    return false;
}

// --- the fight --------------------------------------------------------------------------------------------

void ColosseumPopup::fight(const Reply& reply, char side) {
    bool isRematch = isOver;
    Duel duel{.mine = team,
              .steps = readFightSteps(reply["process"], side),
              .title = getLook().title,
              .greeting = isRematch ? 0 : ColosseumTournamentManager::getInstance()->greetingNo,
              .isAgainstBot = !match.isFriendly() && reply.integer("npc") == 1,
              .room = isRematch ? 0 : room};
    Reply enemy = reply["enemy"];
    for (size_t i = 0; i < team.size(); ++i) {
        Ref<Dragon> other = readFighter(enemy, i);
        other->setGreetingNo(reply.integer("cGreeting", enemy.integer("cGreeting")));
        duel.theirs.push_back(std::move(other));
    }
    onMatch(reply, duel, side);
    Ref<Dragon> rival = duel.theirs.front();
    if (waiting) std::exchange(waiting, nullptr)->hide();
    removeChildren();
    setCloser(nullptr);
    setBackKeyEnabled(false);
    SoundManager::getInstance()->playBackgroundMusic("col.mp3", true);  // not the last match's end
    add(DuelLayer::create(std::move(duel), [this, rival](bool won) { showResult(won, rival); }));
    if (match.isFriendly()) return;
    // Those who fight keep what it still gave them.
    for (auto& dragon : team)
        if (Ref<Dragon> stored = Dragon::getMyDragonByTag(dragon->getTag())) stored->updateMyEyePieceUsage(1);
}

void ColosseumPopup::showResult(bool won, Dragon* rival) {
    MatchEnd end{.isTag = match.isTag(),
                 .isFriendly = match.isFriendly(),
                 .winsBefore = team.front()->getWinCnt(),
                 .mine = team.front(),
                 .theirs = rival,
                 .won = won};
    isOver = true;
    add(ColosseumResultLayer::create(end, [this] { hide(); }), {.z = 1});
    if (!match.isFriendly()) return;
    team.front()->setWinCnt(won ? end.winsBefore + 1 : 0);
    offerRematch();
}

// --- friends fight again: one against one -----------------------------------------------------------------

// Once the player has read how it ended, and closed what it brought.
void ColosseumPopup::offerRematch() {
    constexpr double secondsToRead = 3;
    once(secondsToRead, [this] {
        if (getParent()->children().back() != this) return offerRematch();
        ask(text("colosseum_again_text1"), whileAlive(this, [this] { askForRematch(); }),
            whileAlive(this, [this] { hide(); }));
    });
}

void ColosseumPopup::askForRematch() {
    team.resize(1);
    match.kind = Match::NewRoom;
    auto answered = [this](const Reply& reply) {
        room = reply.integer("r_no", room);
        if (!onReceiveData(reply, 'c')) return;
        Alert* alert = Alert::create("", text("colosseum_again_text3"));
        alert->setMenuItems(button(
            "cancel", [this] { hide(); }, ButtonColor::Cancel));
        alert->add(loadingIcon(), {.at = {alert->width() / 2, alert->height() - 32}, .scale = 0.6f});
        alert->show(this);
        waiting = alert;
        poll("colosseum/joinAgainWait.php");
    };
    request(this, "colosseum/joinAgain.php", roomParams(), answered,
            {.failed = [this] { onLost(); }, .says = false});
}
