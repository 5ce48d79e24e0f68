#include "Classes/Adventure/RUzeviFightScene.h"

#include "Classes/Common/Fight/GiantFigure.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Model/Player/ScenarioManager.h"
#include "Classes/Model/Player/UserStatus.h"
#include "engine/draw/sprite.h"

static const Screen screen{"RUzeviFightScene", [](int type) {
                               return RUzeviFightScene::createScene(type ? RUzeviFightScene::ForDiamond
                                                                         : RUzeviFightScene::OfStory);
                           }};

static constexpr int queenTag = 1011;

bool RUzeviFightScene::init(FightType type) {
    kind = type;
    return setUp(FieldType::SeaTemple);
}

bool RUzeviFightScene::setUp(FieldType type) {
    // The queen's own list of bots isn't drawn anew.
    static constexpr auto others = "darov/friend_list_darov_party_random.php";
    if (!PartyFight::setUp(type, {.friends = "darov/friend_list_ruzevi2_party.php",
                                  .bots = "darov/friend_list_ruzevi2_party_random.php",
                                  .join = "darov/join_ruzevi2.php",
                                  .team = {.tabs = TeamOptions::Lenders, .reroll = others, .keepsBots = true},
                                  .firstLender = -100000,
                                  .pause = PartyRules::AtThirty,
                                  .pauseWords = "canHealDragon3",
                                  .heals = 6,
                                  .noMoreHeals = "RuzeviElementFailMsg1",
                                  .reason = "G스컬 전투",
                                  .place = "zezadTemple",
                                  .cardsTeach = false,
                                  .map = "UnderDungeonmapScene"}))
        return false;
    say(text("undercastleIntro"));
    if (kind == OfStory) add(Sprite::frame("scenario/zezad_ruzevi"), {.at = middle, .tag = queenTag});
    return true;
}

Monster* RUzeviFightScene::meet() {
    if (Node* queen = child(queenTag)) queen->remove();
    return Monster::createWithMonsterNo(98);
}

MonsterFigure* RUzeviFightScene::makeFigure() {
    return GiantFigure::create(
        *monster, fieldType,
        {.shield = "ruzevi_shield", .poses = "main", .effects = "effect", .ground = "bg"});
}

void RUzeviFightScene::showFightRunBtn() {
    if (kind == OfStory) requestFight();
    else offerModes(600, {{"adventure/g_nomal", 1}, {"adventure/g_hard", 0}});
}

void RUzeviFightScene::addParams(Params& params) { addMode(params); }

bool RUzeviFightScene::accept(const Reply& reply) {
    bool isDue = kind == ForDiamond && !hasPaused;
    if (isDue && (UserStatus::getCash() < 1 || !UserStatus::updateCash(-1, "RUzevi 전투"))) return false;
    acceptHalf(reply);
    return true;
}

void RUzeviFightScene::onLost() {
    if (kind == ForDiamond) riskStun(false);
}

void RUzeviFightScene::showFightWin() {
    constexpr int queenFight = 10;
    if (ScenarioManager::getZezadScenarioStatus() == queenFight) {
        ScenarioManager::setZezad_isWin(true);
        return goHome();
    }
    PartyFight::showFightWin();
    if (kind == OfStory) thenHome();
}
