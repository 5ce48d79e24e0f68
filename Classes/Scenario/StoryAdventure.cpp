#include "Classes/Scenario/StoryAdventure.h"

#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/SoundManager.h"
#include "Classes/Model/Player/ScenarioManager.h"
#include "Classes/Model/Player/UserStatus.h"

#include <algorithm>

using enum FieldType;

static const Screen screen{"StoryAdventure", [](int field) {
                               return StoryAdventure::createScene(field ? static_cast<FieldType>(field)
                                                                        : StoryAltar);
                           }};

static constexpr int altarFight = 16, darkFight = 18, lastFight = 20;

static constexpr auto story = "ZurezizScenarioLayer";

bool StoryAdventure::setUp(FieldType type) {
    if (!Adventure::setUp(type)) return false;
    stage->add(ColorLayer::create({255, 255, 255, 100}));
    ScenarioManager::fight.isWon = false;
    ScenarioManager::fight.isAltarWon = false;
    say("");
    tell(story);
    return true;
}

void StoryAdventure::openMap() { Screens::open("Dungeonmap", fade(1)); }

std::string StoryAdventure::placeName() const { return text("underdungeon"); }

bool StoryAdventure::checkEvent(Moment moment) {
    Adventure::checkEvent(moment);
    if (moment == AtStart) return false;
    int chapter = ScenarioManager::getMyScenarioStatus();
    bool isWon = moment == AtVictory;
    if (isWon && chapter == altarFight) {
        winAtAltar();
        return true;
    }
    ScenarioManager::fight.isOn = false;
    // The darkness can't be beaten at first: then the story goes on with the defeat.
    if (chapter == (isWon ? lastFight : darkFight)) {
        ScenarioManager::fight.isWon = true;
        tell(story);
        return true;
    }
    if (isWon) return false;
    UserStatus::getInstance()->setAdventure(true);
    if (chapter != altarFight) return false;
    clearFight();
    say(text("lostEscaped", monster->getName(), placeName()));
    thenHome();
    return true;
}

// Three monsters wait at the altar, one after the other, and then who called them.
void StoryAdventure::winAtAltar() {
    constexpr int monsters = 3;
    SoundManager* sounds = SoundManager::getInstance();
    ZurezizFight& fight = ScenarioManager::fight;
    int stage = fight.stage;
    fight.stage = std::min(stage + 1, monsters + 2);
    if (stage > monsters) {
        sounds->stopBackgroundMusic();
        fight.isAltarWon = true;
        return tell(story);
    }
    if (stage == monsters) {
        fight.isWon = true;
        (void)chooseDragon();
        tell(story);
    } else {
        sounds->stopBackgroundMusic();
        Director::get().replace(createScene(StoryAltar));
    }
    sounds->playBackgroundMusic("altar_bgm.mp3", true);
}
