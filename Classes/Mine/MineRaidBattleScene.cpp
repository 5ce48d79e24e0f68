#include "Classes/Mine/MineRaidBattleScene.h"

#include "Classes/Common/Fight/GiantFigure.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Mine/MineEffects.h"

static const Screen screen{"MineRaidBattleScene", [] {
                               return MineRaidBattleScene::scene(1, {122, 900, 1500, 200, 90});
                           }};

bool MineRaidBattleScene::init(int on, const mine::Boss& against) {
    floor = on, boss = against;
    return setUp(FieldType::SkyMine);
}

bool MineRaidBattleScene::setUp(FieldType type) {
    constexpr int strongest = 124;
    PartyRules its = PartyRules::inTheSky("mine/join_mine_raid.php", "MineScene");
    its.friends = its.bots = nullptr;
    its.team.tabs = TeamOptions::NoTabs;
    its.team.reroll = nullptr;
    its.team.care = PlaceAtSeeStatus::Mine;
    its.reason = "광산 레이드";
    if (!PartyFight::setUp(type, its)) return false;
    isBoss = boss.no == strongest;
    // Between the ground and the giant.
    stage->add(Node::create())->add(StoneEffect::create());
    return true;
}

Monster* MineRaidBattleScene::meet() {
    Monster* giant = Monster::createWithMonsterNo(boss.no);
    giant->setLevel(dragon->getLevel());
    giant->setHp(boss.hp);
    giant->setAtt(boss.att);
    giant->setDef(boss.def);
    return giant;
}

void MineRaidBattleScene::setMonsterInfo() {
    monster->setInitialHp(boss.full);
    PartyFight::setMonsterInfo();
}

void MineRaidBattleScene::addParams(Params& params) {
    addSpells(params);
    params.emplace_back("user_no", std::to_string(GameManager::getInstance()->getUserNo()));
    params.emplace_back("f_no", std::to_string(floor));
}

void MineRaidBattleScene::showFightWin() {
    stunFallen(false);
    PartyFight::showFightWin();
    thenHome();
}

void MineRaidBattleScene::onLost() { stunFallen(true); }
