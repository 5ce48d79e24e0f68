#include "Classes/Adventure/ZurezizFightScene.h"

#include "Classes/Adventure/GiantFigure.h"
#include "Classes/Common/Alert.h"
#include "Classes/Common/Items/FoundEggPiece.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/ScreenHooks.h"
#include "Classes/Model/Player/Honor.h"
#include "Classes/Model/Player/UserStatus.h"

static const Screen screen{"ZurezizFightScene", ZurezizFightScene::createScene};

Scene* ZurezizFightScene::createScene() {
    ZurezizFightScene* fight = make<ZurezizFightScene>();
    return fight ? Scene::of(fight) : nullptr;
}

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
    fightStep = Busy;
    say(text("chooseDifficulty"));
    static constexpr struct {
        const char* picture;
        int mode;
    } choices[] = {{"language/dark_nomal", 1}, {"language/dark_hard", 0}, {"language/dark_hell", 2}};
    Menu* choice = add(Menu::of(), {.z = buttonZ, .tag = choiceTag});
    float x = 495;
    for (auto& [picture, level] : choices) {
        if (level == 2 && !hasHell) continue;
        auto choose = [this, level = level] {
            child(choiceTag)->remove();
            mode = level;
            requestFight();
        };
        x += choice->add(MenuItemCustom::create(picture, choose), {.at = {x, choiceY}})->width() + 7;
    }
}

void ZurezizFightScene::addParams(Params& params) {
    params.emplace_back("fight_mode", std::to_string(mode));
    params.emplace_back("fight_state", hasPaused ? "1" : "0");
    addGiant(params);
}

// What the elements lend is added once, as the fight begins.
bool ZurezizFightScene::accept(const Reply& reply) {
    for (size_t i = 0; i < party.size() && !hasPaused; ++i) {
        Dragon& one = *party[i].dragon;
        auto lent = [&](const char* value) { return reply.integer((value + std::to_string(i + 1)).c_str()); };
        party[i].full = one.getHp() + one.getBonusHp();
        party[i].extra = lent("dragonHp");
        one.setHp(party[i].best());
        party[i].showHp(0);
        party[i].card->showStrength(one.getAtt() + one.getBonusAtt(), lent("dragonAtt"),
                                    one.getDef() + one.getBonusDef(), lent("dragonDef"));
    }
    hasSucceeded = reply.integer("bufSuccess") != 0;
    if (hasSucceeded) say(text("bufSucceeded"));
    readReward(reply);
    UserStatus::updatePortalOpen(0);
    return true;
}

void ZurezizFightScene::showFightWin() {
    constexpr int victories = 19, piece = 2;
    PartyFight::showFightWin();
    if (!hasSucceeded && Honor::updateMyHonor(victories)) screenHooks.honorReached(victories);
    findEggPiece(piece, 10, 30);
}

// It teaches no more than a walk.
FieldRewards::Gain ZurezizFightScene::gain() const { return FieldRewards::getDragonExp(way(), false); }

void ZurezizFightScene::onLost() {
    if (escapesStun(*dragon, false)) notice("adventureCommentMsg");
    else dragon->updateDStun(1);
}
