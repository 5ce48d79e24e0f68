#include "Classes/Common/Fight/Adventure.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Story/StoryPlayer.h"
#include "Classes/Common/TapMark.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Random.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Manager/SoundManager.h"
#include "Classes/Model/Fight/FieldMonsters.h"
#include "Classes/Model/Player/Guild.h"
#include "Classes/Model/Player/Quest.h"
#include "Classes/Model/Player/ScenarioManager.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Model/World/Hub.h"
#include "Classes/Session/Request.h"
#include "engine/draw/sprite.h"
#include "engine/files/settings.h"

// --- the place --------------------------------------------------------------------------------------

bool Adventure::setUp(FieldType type) {
    if (!Layer::init()) return false;
    fieldType = type;
    if (!chooseDragon()) return false;
    setTag(Hub::Fight);
    setBackKeyEnabled(true);
    if (isNewVisit()) {
        dragon->updateMyEyePieceUsage(1);
        settings::set("EXPLORE_AMOUNT", settings::get("EXPLORE_AMOUNT", 0) + 1);
        settings::flush();
    }

    const FightField& field = FightField::of(type);
    isBoss = meetsBoss(type, *dragon);
    if (field.quest && field.type == type) Quest::updateQuestStatus(field.quest);
    SoundManager* sounds = SoundManager::getInstance();
    if (field.music) sounds->playBackgroundMusic(field.music, true);
    for (const char* sound :
         {"miss.mp3", "block.mp3", "att.mp3", "levelup.mp3", "fight_mon.mp3", "run_mon.mp3", "lvup1.mp3"})
        sounds->preloadEffect(sound);
    sounds->preloadEffect(dragon->getDragonMusic());

    addGround();
    addLog();
    Reason reason(field.reason());
    if (isNewVisit()) UserStatus::increaseTotalRankPoint(100);
    then([this] { setEvent(); });
    return true;
}

bool Adventure::chooseDragon() {
    dragon = Dragon::getVisibleDragon();
    if (!dragon) return false;
    dragon->setInitialHp(dragon->getHp());
    dragon->setHp(dragon->getHp() + dragon->getBonusHp());
    return true;
}

std::string Adventure::placeName() const { return text(FightField::of(fieldType).name); }

void Adventure::addGround() {
    const FightField& field = FightField::of(fieldType);
    stage = add(Layer::create());
    stage->add(Sprite::file(std::string(field.name) + field.ground), {.at = middle});
    // Wherever nothing else is to be tapped, a tap goes on.
    MenuItem* everywhere = MenuItem::area(Director::designSize, [this] {
        if (fightLog->isAnimating()) fightLog->showAllText();
        else nextStep();
    });
    add(Menu::of(everywhere), {.at = middle})->setTouchPriority(Menu::priority + 1);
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
    fightLog =
        cell->add(AnimatedLabel::create(text(std::string(FightField::of(fieldType).name) + "Intro"), style),
                  {.at = {border, cellSize.height / 2}, .anchor = {0, 0.5f}});
    cell->add(TapMark::create([this] { return next && !fightLog->isAnimating(); }),
              {.at = {cellSize.width - 26, 20}});
}

// --- steps ------------------------------------------------------------------------------------------

void Adventure::nextStep() {
    if (levels) return showLevels();
    Step step = std::exchange(next, nullptr);
    if (!step) return;
    if (result) std::exchange(result, nullptr)->remove();
    step();
}

void Adventure::goOn(Step step) {
    then(std::move(step));
    if (!autoFight) return;
    nextStep();
    fightLog->showAllText();
}

void Adventure::thenHome() {
    isOver = true;
    then([this] {
        countVisit();
        goHome();
    });
}

void Adventure::goHome() {
    then(nullptr);
    if (exit) exit->setVisible(false);
    openMap();
}

void Adventure::askServer(const std::string& path, const Params& params,
                          std::function<void(const Reply&)> onReply, std::function<void()> givenUp) {
    if (!givenUp) givenUp = [this] { goHome(); };
    auto again = [=, this] { askServer(path, params, onReply, givenUp); };
    auto failed = [=, this] { askAgain(this, again, givenUp); };
    request(this, path, params, onReply, {.failed = failed, .says = false});
}

void Adventure::countVisit() { Guild::updateMission("A", static_cast<int>(fieldType)); }

// The story goes on over the fight, which is its own from then on.
void Adventure::tell(std::string_view story) {
    then(nullptr);
    if (!tellOver(this, story)) thenHome();
}

void Adventure::addExit() {
    exit = MenuItemCustom::create("common/exit_3", [this] { quit(); });
    add(Menu::of(), {.z = buttonZ + 1})->add(exit.get(), {.at = {795, 475}, .anchor = {1, 1}});
}

void Adventure::moveExit() {
    exit->setAnchor({0, 1});
    exit->setPosition({5, 475});
}

// Home, where that is offered in one way or another, or else out of the game.
void Adventure::onBackKey() {
    if (exit) {
        if (exit->isVisible()) quit();
    } else if (child(choiceTag) && canRun()) {
        onClickFightBtn(false);
    } else {
        ExitPopup::create()->show(this);
    }
}

// --- meeting a monster ------------------------------------------------------------------------------

void Adventure::setEvent() { showMonster(); }

Monster* Adventure::meet() {
    const FightField& field = FightField::of(fieldType);
    return Monster::createRandomMonster(isBoss ? field.boss : field.monsters);
}

void Adventure::showMonster() {
    monster = meet();
    if (monster->getNo() == 0) {  // nobody lives here
        monster = nullptr;
        return showNothing();
    }
    playFightMusic(isBoss);
    if (checkEvent(AtStart)) return;
    say(monster->getTalkIntro());
    setDragonInfo();
    setMonsterStat();
    setMonsterInfo();
    onMet();
}

void Adventure::playFightMusic(bool ofGiant) {
    const char* music = ofGiant ? "Boss.mp3" : roll(2) ? "fight1.mp3" : "fight2.mp3";
    SoundManager::getInstance()->playBackgroundMusic(music, true);
}

// The monster that the story has told of stands in the way.
void Adventure::begin(const StoryFight& fight) {
    rules = nullptr;
    monster = Monster::createWithMonsterNo(fight.monster);
    storysSuperior = fight.superior;
    showTip(superior());
    say(*fight.words ? text(fight.words) : monster->getTalkIntro());
    if (dragon->getNo() == fight.hero && dragon->getCapsule() == 1) {
        dragon->setHp(dragon->getHp() * 5);
        dragon->setInitialHp(dragon->getHp());
        dragon->setAtt(dragon->getAtt() * 2);
        dragon->setDef(dragon->getDef() * 2);
    }
    setDragonInfo();
    setStoryStat(*monster, fight, *dragon);
    setMonsterInfo();
    then(nullptr);
    if (fight.startsAfter > 0) once(fight.startsAfter, [this] { startFight(); });
    else then([this] { showFightRunBtn(); });
}

void Adventure::setMonsterStat() { ::setMonsterStat(*monster, {fieldType, isBoss}, *dragon); }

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

// --- fight or run -----------------------------------------------------------------------------------

void Adventure::onMet() {
    then([this] { showFightRunBtn(); });
}

void Adventure::showFightRunBtn() {
    auto fight = MenuItemCustom::create("language/bt_fight", [this] { onClickFightBtn(true); });
    auto run = MenuItemCustom::create("language/bt_exit", [this] { onClickFightBtn(false); });
    Menu* choice = add(Menu::of(), {.z = buttonZ, .tag = choiceTag});
    choice->add(fight, {.at = {615, 116}, .tag = 1});
    choice->add(run, {.at = {615 + fight->width() + 7, 116}, .tag = 0});
    say(text("monsterFightComment"));
}

void Adventure::onClickFightBtn(bool fights) {
    SoundManager::getInstance()->playEffect(fights ? "fight_mon.mp3" : "run_mon.mp3");
    if (fights) return startFight();
    if (fightLog->isAnimating()) return fightLog->showAllText();
    Quest::updateQuestStatus("PK");
    chapter.isAwaited = false;
    if (!canRun()) return;
    child(choiceTag)->remove();
    runFromMonster();
}

void Adventure::runFromMonster() {
    say(monster->getTalkRun());
    thenHome();
}

void Adventure::startFight() {
    setSpeedUpBtn();
    goOn([this] { getFightSequence(); });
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

void Adventure::removeSpeedButton() {
    if (Node* button = child(speedTag)) button->remove();
}

void Adventure::setDoubleSpeed(bool on) {
    autoFight = on;
    speed = on ? 2 : 1;
    if (on && next) goOn(std::move(next));
}
