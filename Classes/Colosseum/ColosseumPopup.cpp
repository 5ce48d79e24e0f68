#include "Classes/Colosseum/ColosseumPopup.h"

#include "Classes/Colosseum/ColosseumResultLayer.h"
#include "Classes/Colosseum/ColosseumTournamentManager.h"
#include "Classes/Common/Alert.h"
#include "Classes/Common/AnimatedLabel.h"
#include "Classes/Common/Fight/CharacterProfileLayer.h"
#include "Classes/Common/Poll.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Model/Dragon/DragonSpine.h"
#include "Classes/Model/Dragon/Strength.h"
#include "Classes/Model/Player/UserStatus.h"

namespace {

struct Form {
    const char *ask, *wait, *title;
};
constexpr Form forms[] = {
    {"colosseum/quick.php", "colosseum/wait.php", "colosseum/txt_solomatch"},
    {"colosseum/tag_quick.php", "colosseum/tag_wait.php", "colosseum/txt_tagmatch"},
};

}  // namespace

bool ColosseumPopup::init(Match::Kind which, Duel::Team whose) {
    if (!setUp(PopupType::None) || whose.empty() || !whose.front()) return false;
    kind = which, team = std::move(whose);
    for (auto& dragon : team) {
        dragon->setInitialHp(dragon->getHp());
        dragon->setHp(dragon->getHp() + dragon->getBonusHp());
        dragon->setWinCnt(0);
    }
    Point top{width() / 2, height()};
    gate = add(Node::create(), {.at = {0, 0}});
    gate->add(Sprite::file("colosseum_game_bg6.jpg"), {.at = top, .anchor = {0.5f, 1}});
    gate->add(Sprite::frame("colosseum/top_deco"), {.at = top, .anchor = {0.5f, 1}});
    gate->add(Sprite::frame(forms[kind].title), {.at = top - Point{0, 5}, .anchor = {0.5f, 1}});
    addTeam();
    Size cell{width() - 30, 90};
    Node* box = gate->add(NineSlice::frame("scale9/text_cell", {8, 8, 11, 11}, cell),
                          {.at = {15, 3}, .anchor = {0, 0}});
    TextStyle style{
        .box = {cell.width - 40, cell.height}, .align = Align::Left, .vertical = VerticalAlign::Center};
    auto words = box->add(AnimatedLabel::create(text("colosseumEnter"), style, 0, 0.04),
                          {.at = {20, cell.height / 2}, .anchor = {0, 0.5f}});
    words->setCallback([this] { onRequestData(); });
    addExit("common/exit_3", {width() - 32, height() - 32});
    return true;
}

void ColosseumPopup::addTeam() {
    Dragon& first = *team.front();
    gate->add(CharacterProfileLayer::create(CharacterProfileLayer::Mine, first), {.at = {0, -25}});
    DragonSpine* figure = first.getDragonSpine();
    gate->add(figure, {.at = Point{165, height() / 2} + first.getSpritePaddingColosseum()});
    if (figure) figure->setScaleX(-figure->getScaleX());
}

void ColosseumPopup::hide() {
    if (isClosing()) return;
    Popup::hide();
    Screens::open("ColosseumScene", fade(0.3));
}

// --- the search -------------------------------------------------------------------------------------------

void ColosseumPopup::onRequestData() {
    Params params;
    for (size_t i = 0; i < team.size(); ++i)
        addStats(params, *team[i], team.size() > 1 ? StrengthForm::InTeam : StrengthForm::Alone,
                 i ? std::to_string(i + 1) : "");
    params.emplace_back("name", GameManager::getInstance()->getUserNick());
    params.emplace_back("rank", std::to_string(UserStatus::getRank()));
    params.emplace_back("point", std::to_string(UserStatus::getPoint()));
    auto answered = [this](const Reply& reply) {
        room = reply.integer("r_no");
        for (auto& dragon : team) dragon->setWinCnt(believable(reply.integer("win_cnt")));
        if (!onReceiveData(reply, 'c')) return;
        auto ask = [this] { return Params{{"r_no", std::to_string(room)}}; };
        gate->add(Poll::create(forms[kind].wait, ask, 5,
                               [this](const Reply& next) { return onReceiveData(next, 's'); }));
    };
    request(this, forms[kind].ask, std::move(params), answered,
            {.failed = [this] { notice("networkError", whileAlive(this, [this] { hide(); })); },
             .loading = false,
             .says = false});
}

bool ColosseumPopup::onReceiveData(const Reply& reply, char side) {
    std::string status = reply.text("status");
    if (status == "WAIT") return true;
    auto leave = whileAlive(this, [this] { hide(); });
    if (status == "DONE") fight(reply, side);
    else if (status == "ERROR") noticeText(text("colosseummacrofailpopup", reply.integer("delay")), leave);
    else notice(status == "NO_MATCH" ? "roomNotFound" : "networkError2", leave);
    return false;
}

// --- the fight --------------------------------------------------------------------------------------------

void ColosseumPopup::fight(const Reply& reply, char side) {
    Duel duel{.mine = team,
              .steps = readFightSteps(reply["process"], side),
              .title = forms[kind].title,
              .greeting = ColosseumTournamentManager::getInstance()->greetingNo,
              .isAgainstBot = reply.integer("npc") == 1,
              .room = room};
    std::string name = reply["enemy"].text("name");
    for (size_t i = 0; i < team.size(); ++i) {
        Ref<Dragon> rival = readFighter(reply["enemy"], i ? std::to_string(i + 1) : "");
        rival->setUserName(name);
        rival->setGreetingNo(reply.integer("cGreeting"));
        duel.theirs.push_back(std::move(rival));
    }
    MatchEnd end{.isTag = team.size() > 1,
                 .winsBefore = team.front()->getWinCnt(),
                 .mine = team.front(),
                 .theirs = duel.theirs.front()};
    removeChildren();
    setBackKeyEnabled(false);
    add(DuelLayer::create(std::move(duel), [this, end](bool won) mutable {
        end.won = won;
        add(ColosseumResultLayer::create(end, [this] { hide(); }), {.z = 1});
    }));
    // Those who fight keep what it still gave them.
    for (auto& dragon : team)
        if (Ref<Dragon> stored = Dragon::getMyDragonByTag(dragon->getTag())) stored->updateMyEyePieceUsage(1);
}
