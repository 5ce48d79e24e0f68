#include "Classes/Scenario/StoryAdventure.h"

#include "Classes/Common/Hub/Arrival.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/SoundManager.h"
#include "Classes/Model/Player/ScenarioManager.h"

using enum FieldType;

static const Screen screen{"StoryAdventure", [](int field, int stage) {
                               return StoryAdventure::createScene(
                                   field ? static_cast<FieldType>(field) : StoryAltar, stage);
                           }};

static constexpr int altarFight = 16, darkFight = 18, lastFight = 20;

static constexpr auto story = "ZurezizScenarioLayer";

bool StoryAdventure::init(FieldType type, int number) {
    chapter.stage = number;
    return setUp(type);
}

bool StoryAdventure::setUp(FieldType type) {
    if (!Adventure::setUp(type)) return false;
    stage->add(ColorLayer::create({255, 255, 255, 100}));
    say("");
    tell(story);
    return true;
}

void StoryAdventure::openMap() { Screens::open({"Dungeonmap", 0, FromFight}, fade(1)); }

std::string StoryAdventure::placeName() const { return text("underdungeon"); }

bool StoryAdventure::checkEvent(Moment moment) {
    Adventure::checkEvent(moment);
    if (moment == AtStart) return false;
    int number = ScenarioManager::getMyScenarioStatus();
    bool isWon = moment == AtVictory;
    if (isWon && number == altarFight) {
        winAtAltar();
        return true;
    }
    // The darkness can't be beaten at first: then the story goes on with the defeat.
    if (number == (isWon ? lastFight : darkFight)) {
        chapter.isWon = true;
        tell(story);
        return true;
    }
    if (isWon || number != altarFight) return false;
    clearFight();
    say(text("lostEscaped", monster->getName(), placeName()));
    thenHome();
    return true;
}

// Three monsters wait at the altar, one after the other, and then who called them.
void StoryAdventure::winAtAltar() {
    constexpr int monsters = 3;
    SoundManager* sounds = SoundManager::getInstance();
    int beaten = chapter.stage++;
    if (beaten > monsters) {
        sounds->stopBackgroundMusic();
        chapter.isAltarWon = true;
        return tell(story);
    }
    if (beaten == monsters) {
        chapter.isWon = true;
        (void)chooseDragon();
        tell(story);
    } else {
        sounds->stopBackgroundMusic();
        Director::get().replace(createScene(StoryAltar, chapter.stage));
    }
    sounds->playBackgroundMusic("altar_bgm.mp3", true);
}
