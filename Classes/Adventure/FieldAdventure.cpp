#include "Classes/Adventure/FieldAdventure.h"

#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/Market.h"
#include "Classes/Manager/Random.h"
#include "Classes/Model/Dragon/DragonBook.h"
#include "Classes/Model/Player/Quest.h"
#include "Classes/Model/Player/ScenarioManager.h"
#include "Classes/Model/Player/TutorialManager.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Model/World/Raid.h"

#include <algorithm>

using enum FieldType;
using namespace FieldRewards;

static const Screen screen{
    "FieldAdventure",
    [](int field) { return FieldAdventure::createScene(field ? static_cast<FieldType>(field) : Forest); }};

bool FieldAdventure::setUp(FieldType type) {
    if (!Adventure::setUp(type)) return false;
    ScenarioManager::checkScenario(this, type);
    return true;
}

void FieldAdventure::openMap() {
    constexpr int sideOfFields = 1;
    if (isMapField(fieldType)) Screens::open({"Worldmap", sideOfFields, news}, fade(1));
    else Screens::open({"Dungeonmap", 0, news}, fade(1));
}

// --- what the dragon comes across -------------------------------------------------------------------------

// The lunar new year is celebrated in these editions only.
static bool isNewYear() { return GameManager::getInstance()->newYearEvent && Market::current().isKorean; }

// The last chapter of Zureziz needs this egg.
static bool isEggDue(FieldType type) {
    constexpr int firstDragon = 1, lastTask = 20;
    return type == CloudCastle && ScenarioManager::getMyScenarioStatus() == lastTask && !haveEgg(firstDragon);
}

void FieldAdventure::setEvent() {
    enum { Nothing = 1, SomeItem = 3, SomeEgg, SomeCard };  // as the random table has them; others: a monster
    int event = Random::getInstance()->getRandomNumber("ADV");
    if (event == SomeEgg && !hasEggs(fieldType)) event = Nothing;
    if (isEggDue(fieldType)) event = SomeEgg;
    switch (event) {
    case Nothing:
        isNewYearsGift = fieldType == FireMountain && isNewYear();
        return isNewYearsGift ? Adventure::showItem() : showNothing();
    case SomeItem: return showItem();
    case SomeEgg: return showEgg();
    case SomeCard: return showCard();
    default:
        if (!meetsRaid()) showMonster();
    }
}

// A giant that many players fight.
bool FieldAdventure::meetsRaid() {
    if (!isMapField(fieldType) || !Raid::getRaidStart(roll(100))) return false;
    Scene* raid = Screens::create({"AdventureRaidScene", fieldType});
    if (raid) Director::get().replace(raid, fade(1));
    return raid;
}

void FieldAdventure::showCard() {
    if (!TutorialManager::getCardClear()) TutorialManager::updateCardGet(true);
    Adventure::showCard();
}

std::optional<Found> FieldAdventure::take(Thing kind) {
    return isNewYearsGift ? findNewYearItem() : Adventure::take(kind);
}

void FieldAdventure::showItem() {
    if (!meetsSeaStory(way())) return Adventure::showItem();
    say(text("somethingFound"));
    then([this] {
        add(ColorLayer::create(black), {.z = 10});
        tell("ZezadScenarioLayer");
    });
}

// --- the fight --------------------------------------------------------------------------------------------

// The tutorial has one fight that can't be won.
bool FieldAdventure::isTutorsBoss() const {
    return fieldType == Beach && isBoss && TutorialManager::getBasicTutorialNum() == 9;
}

void FieldAdventure::setMonsterStat() {
    Adventure::setMonsterStat();
    if (!isTutorsBoss()) return;
    monster->setHp(800);
    monster->setInitialHp(800);
    monster->setAtt(400);
}

void FieldAdventure::onMet() {
    if (!isBoss) fightMission = dragonProfile->add(FightMissionPanel::create(), {.at = {10, 350}});
    Adventure::onMet();
}

void FieldAdventure::judge(const Blow& last) {
    if (fightMission) fightMission->count(last);
    Adventure::judge(last);
}

Gain FieldAdventure::winnings() const {
    if (!fightMission) return Adventure::winnings();
    const FightMission& mission = fightMission->getMission();
    return updateDragonExp(way(), mission.getBonusExp(), mission.getBonusGold());
}

void FieldAdventure::countBoss() {
    Adventure::countBoss();
    if (!isMapField(fieldType)) return;
    int no = static_cast<int>(fieldType) - static_cast<int>(Forest) + 1;
    if (dragon->getBossCleared() == no - 1) dragon->updateBossCleared();
    if (Quest::determineBossMission(no) && Quest::updateBossMission()) news |= BossBeaten;
    UserStatus* player = UserStatus::getInstance();
    if (fieldType != Rainbow || player->getOpenDungeon() != 0) return;
    player->updateOpenDungeon();
    news |= DungeonsOpened;
}

// --- where a story or the tutorial goes on ----------------------------------------------------------------

bool FieldAdventure::checkEvent(Moment moment) {
    Adventure::checkEvent(moment);
    if (moment == AtStart) return false;
    isStoryFight = chapter.isAwaited;
    if (moment == AtVictory && !isStoryFight) return winForTutorial();
    chapter.isAwaited = false;
    if (moment == AtVictory) {
        chapter.isWon = true;
        tell("ZurezizScenarioLayer");
        return true;
    }
    if (isTutorsBoss()) TutorialManager::updateBasicTutorialBegin(true);
    return false;
}

// The tutorial waits for two victories. What is found then belongs to it.
bool FieldAdventure::winForTutorial() {
    int step = TutorialManager::getBasicTutorialNum();
    bool isDue = isBoss ? fieldType == Forest && step == 5 : fieldType == Beach && step == 7;
    if (!isDue || TutorialManager::getBasicTutorialBegin()) return false;
    TutorialManager::updateBasicTutorialBegin(true);
    if (isBoss) countBoss();
    then([this] { showItem(); });
    return true;
}

void FieldAdventure::stun() {
    if (!isStoryFight) Adventure::stun();
}
