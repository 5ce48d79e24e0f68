// What comes of an exploration: finds, victory and defeat, and where stories and the tutorial take over.
#include "Classes/Common/Fight/Adventure.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Items/LevelPopup.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Story/StoryPlayer.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/Random.h"
#include "Classes/Manager/SoundManager.h"
#include "Classes/Model/Fight/FieldMonsters.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/Guild.h"
#include "Classes/Model/Player/Quest.h"
#include "Classes/Model/Player/ScenarioManager.h"
#include "Classes/Model/Player/TutorialManager.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Model/World/WarManager.h"
#include "engine/base/text.h"
#include "engine/draw/sprite.h"
#include "engine/scene/scene.h"

#include <algorithm>

using enum FieldType;
using namespace FieldRewards;

// --- finds --------------------------------------------------------------------------------------------

Exploration Adventure::way() const { return {fieldType, dragon, monster, isBoss, castleRoom}; }

void Adventure::showNothing() {
    if (subStep++ == 0) return say(text("nothing"));
    showGain(getDragonExp(way(), true));
    fightStep = exitStep();
}

// First words, then what it is, then what the dragon has learned by it: one at each tap.
bool Adventure::find(std::initializer_list<const char*> words, const Find& what, const char* shine) {
    auto count = static_cast<int>(words.size());
    int step = subStep++;
    if (step < count) {
        say(text(words.begin()[step]));
    } else if (step == count) {
        auto found = newYearItem ? findNewYearItem() : what(way());
        say(found ? found->words : text("nothing"));
        if (found) {
            add(Sprite::file(shine), {.at = middle})->run(forever(rotateBy(10, 360)));
            add(Sprite::file(found->picture), {.at = middle, .scale = 0.5f})
                ->run(easeBackOut(scaleTo(0.3, 1)));
        }
        if (fieldType == UnderCastle) fightStep = exitStep();
        return found.has_value();
    } else {
        showGain(gain());
        fightStep = exitStep();
    }
    return false;
}

Gain Adventure::gain() const { return monster ? winnings() : getDragonExp(way(), false); }

void Adventure::showCard() {
    if (subStep == 0 && !TutorialManager::getCardClear()) {
        UserStatus::getInstance()->setAdventure(false);
        TutorialManager::updateCardGet(true);
    }
    find({"somethingFound"}, findCard, "drop_item_bg3.jpg");
}

void Adventure::showEgg() {
    if (find({"wentSomewhere", "foundEgg"}, findEgg, "drop_item_bg1.jpg"))
        add(Sprite::frame("language/egg_get"), {.at = {middle.x, 450}, .anchor = {0.5f, 1}});
}

void Adventure::showItem() {
    if (subStep != 1 || !meetsSeaStory(way()))
        return (void)find({"somethingFound"}, findItem, "drop_item_bg2.jpg");
    fightStep = Busy;
    add(ColorLayer::create(black), {.z = 10});
    tell("ZezadScenarioLayer");
}

Gain Adventure::winnings() const {
    if (!fightMission) return updateDragonExp(way(), 0, 0);
    const FightMission& mission = fightMission->getMission();
    return updateDragonExp(way(), mission.getBonusExp(), mission.getBonusGold());
}

// The first fight of the tutorial always shows the dragon's level.
void Adventure::showGain(const Gain& gain, const std::string& before) {
    say(before + gain.words);
    auto showSpirit = gain.spirit.showUp;
    if (gain.isLevelUp() || fieldType == Tutorial) {
        levels = LevelPopup::create(LevelType::Fight, gain.levelBefore, gain.level, gain.exp, showSpirit);
        fightLog->setCallback([this] { once(1, [this] { showLevels(); }); });
    } else if (showSpirit) {
        showSpirit();
    }
}

// A tap brings it sooner.
void Adventure::showLevels() {
    if (Ref<Popup> window = std::exchange(levels, nullptr)) window->show(this);
}

// --- where a story or the tutorial goes on ------------------------------------------------------------

// The fights that the main story waits for.
static bool isStoryFight(FieldType type) {
    static constexpr struct {
        FieldType type;
        int story;
    } fights[] = {{Forest, 4}, {CloudCastle, 6}, {FireMountain, 8}, {Beach, 12}, {SnowMountain, 14}};
    return ScenarioManager::fight.isOn &&
           std::ranges::any_of(fights, [type, story = ScenarioManager::getMyScenarioStatus()](auto& fight) {
               return fight.type == type && fight.story == story;
           });
}

static constexpr int altarFight = 16, darkFight = 18, lastFight = 20;

bool Adventure::checkEvent(Moment moment) {
    showTip(moment == AtStart ? superior() : nullptr);
    if (moment == AtVictory) return winEvent();
    if (moment == AtDefeat) return loseEvent();
    if (fieldType != StoryAltar || ScenarioManager::getMyScenarioStatus() != altarFight) return false;
    ScenarioManager::checkScenario(this, fieldType);
    return true;
}

const char* Adventure::superior() const { return isPoisoned() ? "earth" : isEvaded() ? "fire" : nullptr; }

void Adventure::showTip(const char* element) {
    constexpr int tipTag = 501;
    Node* cell = child(logTag);
    if (Node* tip = cell->child(tipTag)) tip->remove();
    if (!element) return;
    Sprite* tip = cell->add(Sprite::frame("adventure/tip"),
                            {.at = {260, cell->height() + 20}, .tag = tipTag, .scale = 0.8f});
    tip->add(Label::create(text("superior", text(element)),
                           {.size = 23, .bold = true, .color = {255, 150, 140}, .outline = 2}),
             {.at = {tip->width() + 8, tip->height() / 2}, .anchor = {0, 0.5f}});
}

// The story goes on over the fight, which is its own from then on.
void Adventure::tell(std::string_view story) {
    if (!tellOver(this, story)) fightStep = Leave;
}

// The monster that the story has told of stands in the way.
void Adventure::begin(const StoryFight& fight) {
    rules = nullptr;
    monster = Monster::createWithMonsterNo(fight.monster);
    std::string_view element = fight.superior;
    bool isSuperior = !element.empty() && dragon->getTypeStr() == (element == "earth" ? "E" : "F");
    showTip(element.empty() || isSuperior ? nullptr : fight.superior);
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
    fightStep = fight.startsAfter > 0 ? Busy : OfferFight;
    if (fight.startsAfter > 0) once(fight.startsAfter, [this] { startFight(); });
}

void Adventure::tellStory() {
    ScenarioManager::fight.isWon = true;
    ScenarioManager::fight.isOn = false;
    tell("ZurezizScenarioLayer");
}

bool Adventure::winEvent() {
    fightStep = Busy;
    int story = ScenarioManager::getMyScenarioStatus(), step = TutorialManager::getBasicTutorialNum();
    if (fieldType == Tutorial) {
        showGain(winnings());
        return true;
    }
    if (isStoryFight(fieldType) || (fieldType == StoryUnderDungeon && story == lastFight)) {
        tellStory();
        return true;
    }
    if (fieldType == StoryAltar && story == altarFight) {
        winAltarFight();
        return true;
    }
    // The tutorial waits for two victories. What is found then belongs to it.
    bool isDue = !TutorialManager::getBasicTutorialBegin() && ((isBoss && fieldType == Forest && step == 5) ||
                                                               (!isBoss && fieldType == Beach && step == 7));
    if (!isDue) return false;
    TutorialManager::updateBasicTutorialBegin(true);
    UserStatus::getInstance()->setAdventure(false);
    if (isBoss) countBoss();
    fightStep = FindItem;
    return true;
}

// Three monsters wait at the altar, one after the other, and then who called them.
void Adventure::winAltarFight() {
    SoundManager* sounds = SoundManager::getInstance();
    int stage = ScenarioManager::fight.stage;
    ScenarioManager::fight.stage = std::min(stage + 1, 5);
    if (stage < 3) {
        sounds->stopBackgroundMusic();
        Director::get().replace(createScene(StoryAltar));
        sounds->playBackgroundMusic("altar_bgm.mp3", true);
    } else if (stage == 3) {
        ScenarioManager::fight.isWon = true;
        (void)chooseDragon();
        sounds->playBackgroundMusic("altar_bgm.mp3", true);
        tell("ZurezizScenarioLayer");
    } else {
        sounds->stopBackgroundMusic();
        ScenarioManager::fight.isAltarWon = true;
        tell("ZurezizScenarioLayer");
    }
}

bool Adventure::loseEvent() {
    int story = ScenarioManager::getMyScenarioStatus();
    UserStatus* player = UserStatus::getInstance();
    ScenarioManager::fight.isOn = false;
    if (fieldType == StoryUnderDungeon && story == darkFight) {
        ScenarioManager::fight.isWon = true;
        tell("ZurezizScenarioLayer");
        return true;
    }
    if (fieldType == StoryUnderDungeon && story == lastFight) player->setAdventure(true);
    if (fieldType == Beach && isBoss && TutorialManager::getBasicTutorialNum() == 9) {
        player->setAdventure(false);
        TutorialManager::updateBasicTutorialBegin(true);
    }
    if (fieldType != StoryAltar || story != altarFight) return false;
    player->setAdventure(true);
    fightStep = ToDungeonmap;
    return true;
}

// --- victory ------------------------------------------------------------------------------------------

void Adventure::clearFight() {
    for (Node* part : std::initializer_list<Node*>{dragonProfile, monsterProfile, monsterFigure})
        if (part) part->remove();
}

void Adventure::showFightWin() {
    constexpr int egg = 1000;
    removeNumbers();
    say(monster->getTalkFEnd());
    if (fieldType != Tutorial) clearFight();
    if (checkEvent(AtVictory)) return;
    if (isBoss) countBoss();
    Guild::updateMission("M", monster->getNo());

    int reward = castleRoom.reward;
    if (isWarField(fieldType)) {
        Dragon::updateDInjured(dragon->getTag(), 0, 0);
        fightStep = FindWarItem;
    } else if (fieldType == UnderCastle ? reward > 1 : roll(100) < 33) {
        fightStep = reward > egg ? FindEgg : FindItem;
    } else {
        showGain(winnings(), monster->getTalkFEnd() + "\n");
        fightStep = Leave;
    }
}

void Adventure::countBoss() {
    UserStatus* player = UserStatus::getInstance();
    bool isOnMap = isMapField(fieldType), isInDungeon = isBetween(fieldType, Altar, UnderCastle);
    int no = isOnMap ? static_cast<int>(fieldType) - static_cast<int>(Forest) + 1 : 0;
    if (isOnMap) {
        if (dragon->getBossCleared() == no - 1) dragon->updateBossCleared();
        Quest::determineBossMission(no);
    }
    if (fieldType == Rainbow && player->getOpenDungeon() == 0) {
        player->updateOpenDungeon();
        player->setDungeonOpened(true);
    }
    if (isInDungeon) Quest::updateQuestStatus("DB");
    if (isOnMap && fieldType != Rainbow) Quest::updateQuestStatus(format("DB%d", no));
    if (isInDungeon || (isOnMap && fieldType != Rainbow)) Quest::updateQuestStatus("KILLER");
    if (GameManager::getInstance()->bossMission) Quest::updateBossMission();
}

// --- defeat -------------------------------------------------------------------------------------------

// A charm may keep the dragon from being stunned; so may its guild, where no other accessory is in the way.
bool escapesStun(const Dragon& dragon, bool guildHelps) {
    constexpr int protection = 4;
    bool hasGuild = guildHelps && Guild::getInstance()->no > 0;
    int luck = roll(100) + 1, guild = hasGuild ? 3 * Guild::loadBufLevel(protection) : 0;
    const Item* charm = Item::getMyAccItem(dragon.getAcc(0));
    if (!charm) return luck <= guild;
    if (charm->getStatus() != "D_CHARM_STUN") return false;
    return luck < charm->getRate() + guild;
}

void Adventure::showFightLose() {
    constexpr int injuredFor = 1805;
    removeNumbers();
    bool isStory = isStoryFight(fieldType) ||
                   (fieldType == StoryUnderDungeon && ScenarioManager::getMyScenarioStatus() == lastFight);
    if (checkEvent(AtDefeat)) return;
    clearFight();
    bool isDeep = fieldType == StoryAltar || fieldType == StoryUnderDungeon;
    say(text("lostEscaped", monster->getName(),
             text(isDeep ? "underdungeon" : FightField::of(fieldType).name)));
    if (escapesStun(*dragon, true)) {
        notice("adventureCommentMsg");
    } else if (fieldType == UnderCastle && roll(2) == 0) {
        fightHooks.stunnedInCastle();
    } else if (isWarField(fieldType)) {
        Dragon::updateDInjured(dragon->getTag(), 1,
                               static_cast<int>(WarManager::getInstance()->getServerTime()) + injuredFor);
    } else if (!isStory) {
        dragon->updateDStun(1);
    }
    fightStep = Leave;
}
