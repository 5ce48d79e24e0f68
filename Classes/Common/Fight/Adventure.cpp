#include "Classes/Common/Fight/Adventure.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/TapMark.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/Market.h"
#include "Classes/Manager/Random.h"
#include "Classes/Manager/SoundManager.h"
#include "Classes/Model/Fight/FieldMonsters.h"
#include "Classes/Model/Player/Guild.h"
#include "Classes/Model/Player/Quest.h"
#include "Classes/Model/Player/ScenarioManager.h"
#include "Classes/Model/Player/TutorialManager.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Model/World/Raid.h"
#include "engine/draw/sprite.h"
#include "engine/files/settings.h"

#include <algorithm>

using enum FieldType;

static const Screen screen{"Adventure", [](int field) {
                               return Adventure::createScene(field ? static_cast<FieldType>(field) : Forest);
                           }};

Scene* Adventure::createScene(FieldType type) {
    Adventure* fight = make<Adventure>(type);
    return fight ? Scene::of(fight) : nullptr;
}

// --- the field --------------------------------------------------------------------------------------

bool Adventure::setUp(FieldType type) {
    if (!Layer::init()) return false;
    fieldType = type;
    if (!chooseDragon()) return false;
    setTag(Hub::Fight);
    if (isNewVisit()) {
        dragon->updateMyEyePieceUsage(1);
        settings::set("EXPLORE_AMOUNT", settings::get("EXPLORE_AMOUNT", 0) + 1);
        settings::flush();
    }

    const FightField& field = FightField::of(type);
    if (type == UnderCastle) castleRoom = fightHooks.enterCastleRoom();
    isBoss = type == UnderCastle ? castleRoom.hasBoss : meetsBoss(type, *dragon);
    if (field.quest && field.type == type) Quest::updateQuestStatus(field.quest);
    SoundManager* sounds = SoundManager::getInstance();
    if (field.music) sounds->playBackgroundMusic(field.music, true);
    for (const char* sound :
         {"miss.mp3", "block.mp3", "att.mp3", "levelup.mp3", "fight_mon.mp3", "run_mon.mp3", "lvup1.mp3"})
        sounds->preloadEffect(sound);
    sounds->preloadEffect(dragon->getDragonMusic());

    addGround();
    addLog();
    reason.emplace(field.reason());
    if (isNewVisit()) UserStatus::increaseTotalRankPoint(100);
    if (type != StoryAltar && type != StoryUnderDungeon) {
        ScenarioManager::checkScenario(this, fieldType);
    } else {
        ScenarioManager::fight.isWon = false;
        ScenarioManager::fight.isAltarWon = false;
        say("");
        tell("ZurezizScenarioLayer");
    }
    return true;
}

// A dragon on its run under the castle goes on with what it has left.
bool Adventure::chooseDragon() {
    bool isRun = fieldType == UnderCastle;
    dragon = isRun ? Dragon::selectDungeonDragonStat() : Dragon::getVisibleDragon();
    if (!dragon) return false;
    dragon->setInitialHp(dragon->getHp());
    if (isRun) {
        auto raised = [](int value, Dragon::RunBuf buf) {
            return static_cast<int>(value * (1 + Dragon::getBufAmount(buf) / 100.0));
        };
        dragon->setAtt(raised(dragon->getAtt(), Dragon::RunBuf::Attack));
        dragon->setDef(raised(dragon->getDef(), Dragon::RunBuf::Defence));
        dragon->setHp(dragon->getHpRemain());
        Dragon::updateUsedBuf();
    } else {
        dragon->setHp(dragon->getHp() + dragon->getBonusHp());
    }
    return true;
}

void Adventure::addGround() {
    const FightField& field = FightField::of(fieldType);
    stage = add(Layer::create());
    stage->add(Sprite::file(std::string(field.name) + field.ground), {.at = middle});
    if (fieldType == StoryAltar || fieldType == StoryUnderDungeon)
        stage->add(ColorLayer::create({255, 255, 255, 100}));
    // Wherever nothing else is to be tapped, a tap goes on.
    MenuItem* everywhere = MenuItem::area(Director::designSize, [this] {
        if (fightLog->isAnimating()) fightLog->showAllText();
        else nextStep();
    });
    add(Menu::of(everywhere), {.at = middle});
}

void Adventure::addLog() {
    constexpr Size cellSize{755, 105};
    constexpr float border = 20;
    Node* cell = add(NineSlice::frame("scale9/text_cell", {8, 8, 11, 11}, cellSize),
                     {.at = {middle.x, 10}, .anchor = {0.5f, 0}, .z = logZ, .tag = logTag});
    TextStyle style{.size = 20,
                    .box = {cellSize.width - 2 * border, cellSize.height},
                    .align = Align::Left,
                    .vertical = VerticalAlign::Center};
    bool isDeep = fieldType == StoryAltar || fieldType == StoryUnderDungeon || fieldType == SeaTemple;
    std::string key = isDeep               ? "undercastleIntro"
                    : fieldType == SkyMaze ? "sky_unlimited_enter"
                                           : std::string(FightField::of(fieldType).name) + "Intro";
    fightLog = cell->add(AnimatedLabel::create(text(key), style),
                         {.at = {border, cellSize.height / 2}, .anchor = {0, 0.5f}});
    cell->add(TapMark::create([this] { return waitsForTap(); }), {.at = {cellSize.width - 26, 20}});
    if (fieldType == SkyMine && ScenarioManager::getSkyCastleScenarioStatus() == 3) fightStep = MeetMonster;
}

bool Adventure::waitsForTap() const { return fightStep != Busy && !fightLog->isAnimating(); }

// --- steps ------------------------------------------------------------------------------------------

void Adventure::nextStep() {
    if (levels) return showLevels();
    static constexpr struct {
        int step;
        void (Adventure::*take)();
    } steps[] = {
        {MeetMonster, &Adventure::showMonster},   {FindItem, &Adventure::showItem},
        {FindWarItem, &Adventure::showWarItem},   {FindEgg, &Adventure::showEgg},
        {FindCard, &Adventure::showCard},         {MeetOpponent, &Adventure::showColosseum},
        {StepOnTrap, &Adventure::showTrap},       {MeetBomb, &Adventure::showBomb},
        {FindNothing, &Adventure::showNothing},   {RunAway, &Adventure::runFromMonster},
        {NextBlow, &Adventure::getFightSequence}, {OfferFight, &Adventure::showFightRunBtn},
        {Win, &Adventure::showFightWin},          {Lose, &Adventure::showFightLose},
        {AskWarEvent, &Adventure::requestEvent},  {Explore, &Adventure::setEvent},
        {Leave, &Adventure::showFightPoint},
    };
    for (auto& [step, take] : steps)
        if (step == fightStep) return (this->*take)();
    goToMap();
}

void Adventure::goToMap() {
    static constexpr struct {
        int step;
        const char* screen;
        bool isVisit;  // that a guild's mission counts
    } maps[] = {
        {ToWorldmap, "Worldmap", true},         {ToWarWorldmap, "WarWorldmap", false},
        {ToDungeonmap, "Dungeonmap", true},     {ToCastleRun, "DungeonProgressScene", false},
        {ToSkyCastle, "SkyCastleScene", false},
    };
    constexpr int sideOfFields = 1;
    for (auto& [step, map, isVisit] : maps) {
        if (step != fightStep) continue;
        fightStep = Busy;
        if (isVisit) Guild::updateMission("A", static_cast<int>(fieldType));
        return Screens::open({map, step == ToWorldmap ? sideOfFields : 0}, fade(1));
    }
}

int Adventure::exitStep() const {
    if (isMapField(fieldType) || fieldType == Tutorial) return ToWorldmap;
    if (isWarField(fieldType)) return ToWarWorldmap;
    if (isSkyField(fieldType)) return ToSkyCastle;
    return fieldType == UnderCastle ? ToCastleRun : ToDungeonmap;
}

void Adventure::showFightPoint() {
    fightStep = exitStep();
    nextStep();
}

// --- on the way -------------------------------------------------------------------------------------

// The lunar new year is celebrated in these editions only.
static bool isNewYear() { return GameManager::getInstance()->newYearEvent && Market::current().isKorean; }

void Adventure::setEvent() {
    constexpr int firstDragon = 1, lastTask = 20;
    // What the random table tells, from 1 on.
    static constexpr int events[] = {FindNothing, MeetMonster, FindItem, FindEgg, FindCard, AskWarEvent};
    int drawn = Random::getInstance()->getRandomNumber("ADV");
    fightStep = drawn >= 1 && drawn <= std::ssize(events) ? events[drawn - 1] : MeetMonster;
    if (fieldType == Tutorial || fieldType == UnderCastle) fightStep = MeetMonster;
    if (isWarField(fieldType)) fightStep = AskWarEvent;
    if (fightStep == FindEgg && !FieldRewards::hasEggs(fieldType)) fightStep = FindNothing;
    if (fieldType == CloudCastle && ScenarioManager::getMyScenarioStatus() == lastTask &&
        !Dragon::haveEgg(firstDragon))
        fightStep = FindEgg;
    newYearItem = fightStep == FindNothing && fieldType == FireMountain && isNewYear();
    if (newYearItem) fightStep = FindItem;
    if (fightStep == MeetMonster && isMapField(fieldType) && Raid::getRaidStart(roll(100)))
        if (Scene* raid = Screens::create({"AdventureRaidScene", fieldType})) {
            fightStep = Busy;
            return Director::get().replace(raid, fade(1));
        }
    nextStep();
}

void Adventure::showMonster() {
    constexpr int tutorialMonster = 1;
    fightStep = Busy;
    const FightField& field = FightField::of(fieldType);
    const char* code = isBoss ? field.boss : field.monsters;
    monster = fieldType == Tutorial ? Monster::createWithMonsterNo(tutorialMonster)
            : isWarField(fieldType) ? Monster::createWarMonster(code)
                                    : Monster::createRandomMonster(code);
    if (monster->getNo() == 0) {  // nobody lives here
        monster = nullptr;
        fightStep = FindNothing;
        return nextStep();
    }
    SoundManager::getInstance()->playBackgroundMusic(isBoss    ? "Boss.mp3"
                                                     : roll(2) ? "fight1.mp3"
                                                               : "fight2.mp3",
                                                     true);
    if (checkEvent(AtStart)) return;
    say(monster->getTalkIntro());
    setDragonInfo();
    setMonsterStat();
    setMonsterInfo();
    bool startsAtOnce = isWarField(fieldType) || fieldType == UnderCastle;
    if (!isBoss && !startsAtOnce && fieldType != Tutorial) setFightMission();
    if (startsAtOnce) startFight();
    else fightStep = OfferFight;
}

void Adventure::setMonsterStat() {
    ::setMonsterStat(*monster, {fieldType, isBoss, castleRoom.stage}, *dragon);
    // The tutorial has one fight that can't be lost, and one that can't be won.
    if (fieldType == Tutorial) monster->setAtt(1);
    if (fieldType == Beach && isBoss && TutorialManager::getBasicTutorialNum() == 9) {
        monster->setHp(800);
        monster->setInitialHp(800);
        monster->setAtt(400);
        ScenarioManager::fight.isWon = false;
        UserStatus::getInstance()->setAdventure(false);
    }
}

void Adventure::setDragonInfo() {
    dragonProfile = add(CharacterProfileLayer::create(CharacterProfileLayer::Mine, *dragon), {.z = panelZ});
}

void Adventure::setMonsterInfo() {
    monster->setMonsterSound();
    monsterProfile =
        add(CharacterProfileLayer::create(CharacterProfileLayer::Enemy, *monster), {.z = panelZ});
    monsterFigure = stage->add(MonsterFigure::create(*monster, fieldType, isBoss),
                               {.at = middle + Point{0, isBoss ? 0.0f : 20}, .tag = monsterTag});
}

void Adventure::setFightMission() {
    fightMission = dragonProfile->add(FightMissionPanel::create(), {.at = {10, 350}});
}

// --- fight or run -----------------------------------------------------------------------------------

void Adventure::showFightRunBtn() {
    fightStep = Busy;
    auto fight = MenuItemCustom::create("language/bt_fight", [this] { onClickFightBtn(true); });
    auto run = MenuItemCustom::create("language/bt_exit", [this] { onClickFightBtn(false); });
    Menu* choice = add(Menu::of(), {.z = buttonZ, .tag = choiceTag});
    choice->add(fight, {.at = {615, 116}, .tag = 1});
    choice->add(run, {.at = {615 + fight->width() + 7, 116}, .tag = 0});
    say(text("monsterFightComment"));
    if (fieldType == Tutorial) TutorialManager::checkTutorial(this);
}

void Adventure::onClickFightBtn(bool fights) {
    SoundManager::getInstance()->playEffect(fights ? "fight_mon.mp3" : "run_mon.mp3");
    if (fights) return startFight();
    if (fightLog->isAnimating()) return fightLog->showAllText();
    Quest::updateQuestStatus("PK");
    ScenarioManager::fight.isOn = false;
    bool canRun = isMapField(fieldType) || isBetween(fieldType, Altar, Tree) ||
                  fieldType == StoryUnderDungeon || isSkyField(fieldType);
    if (!canRun) return;
    child(choiceTag)->remove();
    fightStep = RunAway;
    nextStep();
}

void Adventure::runFromMonster() {
    fightStep = exitStep();
    say(monster->getTalkRun());
}

void Adventure::startFight() {
    setSpeedUpBtn();
    goOn(NextBlow);
}

void Adventure::setSpeedUpBtn() {
    if (Node* choice = child(choiceTag)) choice->remove();
    addSpeedButton(true);
}

void Adventure::addSpeedButton(bool isOn) {
    Node* cell = child(logTag);
    MenuItem* toggle = MenuItem::of(Sprite::frame(isOn ? "adventure/x2_on" : "adventure/x2_off"));
    toggle->setOnTap([this](MenuItem* item) {
        setDoubleSpeed(!autoFight);
        item->setPicture(Sprite::frame(autoFight ? "adventure/x2_on" : "adventure/x2_off"));
    });
    Point corner = cell->getPosition() + Point{cell->width() / 2, cell->height() + 8};
    Menu* menu = add(Menu::of(), {.z = buttonZ, .tag = speedTag});
    menu->add(toggle, {.at = corner, .anchor = {1, 0}});
    setDoubleSpeed(isOn);
}

void Adventure::setDoubleSpeed(bool on) {
    autoFight = on;
    speed = on ? 2 : 1;
    if (on && fightStep == NextBlow) goOn(NextBlow);
}
