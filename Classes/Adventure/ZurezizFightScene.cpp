#include "Classes/Adventure/ZurezizFightScene.h"

#include "Classes/Common/Fight/GiantFigure.h"
#include "Classes/Common/Items/FoundEggPiece.h"
#include "Classes/Common/Screens.h"
#include "Classes/Model/Player/Honor.h"
#include "Classes/Model/Player/UserStatus.h"

static const Screen screen{"ZurezizFightScene", ZurezizFightScene::createScene};

bool ZurezizFightScene::setUp(FieldType type) {
    static constexpr auto bots = "zureziz/friend_list_party_random.php";
    return PartyFight::setUp(type, {.friends = "zureziz/friend_list_party.php",
                                    .bots = bots,
                                    .join = "zureziz/join_zureziz.php",
                                    .team = {.tabs = TeamOptions::Lenders, .reroll = bots, .keepsBots = true},
                                    .pause = PartyRules::BelowThirty,
                                    .reason = "다크닉스 전투",
                                    .map = "Dungeonmap"});
}

Monster* ZurezizFightScene::meet() { return Monster::createWithMonsterNo(67); }

MonsterFigure* ZurezizFightScene::makeFigure() {
    return GiantFigure::create(*monster, fieldType, {.shield = "zureziz_shield"});
}

void ZurezizFightScene::onGiant(const Reply& reply) { hasHell = reply.integer("showMode") != 0; }

void ZurezizFightScene::showFightRunBtn() {
    constexpr Mode normal{"language/dark_nomal", 1}, hard{"language/dark_hard", 0},
        hell{"language/dark_hell", 2};
    if (hasHell) offerModes(495, {normal, hard, hell});
    else offerModes(495, {normal, hard});
}

void ZurezizFightScene::addParams(Params& params) { addMode(params); }

bool ZurezizFightScene::accept(const Reply& reply) {
    hasSucceeded = acceptHalf(reply);
    UserStatus::updatePortalOpen(0);
    return true;
}

void ZurezizFightScene::showFightWin() {
    constexpr int victories = 19, piece = 2;
    PartyFight::showFightWin();
    if (!hasSucceeded) Honor::earn(victories);
    findEggPiece(piece, 10, 30);
}

// Whoever loses gets something, too.
void ZurezizFightScene::showFightLose() {
    PartyFight::showFightLose();
    if (reward) then([this] { showItem(); });
}

// It teaches no more than a walk.
FieldRewards::Gain ZurezizFightScene::gain() const { return FieldRewards::getDragonExp(way(), false); }

void ZurezizFightScene::onLost() { riskStun(false); }
