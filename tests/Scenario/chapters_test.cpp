#include "Classes/Common/Fight/Adventure.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Story/StoryPlayer.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Fight/StoryFight.h"
#include "Classes/Model/Player/ScenarioManager.h"
#include "engine/base/text.h"
#include "tests/support/game.h"

#include <cstdlib>

namespace {

int opponent = 0;

// Any hub, also one with a fight.
class Ground : public Layer, public StoryFights {
public:
    static Scene* create(int tag, Chapter stands = {}) {
        Ground* hub = make<Ground>();
        hub->chapter = stands;
        hub->setTag(tag);
        return Scene::of(hub);
    }
    void begin(const StoryFight& fight) override { opponent = fight.monster; }
};

class Chapters : public GameTest {
protected:
    // To look at them: a folder for pictures of each line, and with what the chapter's name begins.
    static constexpr auto look = "STORY_PICTURES", which = "STORY_ONLY";

    void SetUp() override {
        start({.drawing = getenv(look) != nullptr});
        becomeExperienced();
        GameManager::getInstance()->setUserNick("Mina");
    }

    // Taps through it until it is over.
    void play(const std::string& name) {
        Scene* scene = Director::get().running();
        auto isTold = [&] {
            return Director::get().running() == scene &&
                   std::ranges::any_of(scene->firstChild()->children(), [](const Ref<Node>& node) {
                       return dynamic_cast<StoryPlayer*>(node.get());
                   });
        };
        for (int i = 0; i < 300 && isTold(); ++i) {
            if (const char* pictures = getenv(look)) {
                advance(0.6);
                picture(format("%s/%s-%03d.png", pictures, name.c_str(), i));
            }
            tap(Point{200.0f + 7 * static_cast<float>(i % 50), 60.0f + static_cast<float>(i % 31)});
            if (isTold()) advance(0.5);
        }
        EXPECT_FALSE(isTold()) << name << " doesn't end";
    }
};

TEST_F(Chapters, EachLeadsToWhatComesNext) {
    constexpr int prologue = -1;
    struct {
        const char* story;
        int chapter, hub, next, opponent = 0;
        bool isWon = false;
        int stage = 0;  // of the fights at the altar
    } cases[] = {
        {"zureziz", -2, Hub::Worldmap, Hub::Worldmap},
        {"zureziz", 1, Hub::Worldmap, Hub::Fortune},
        {"zureziz", 2, Hub::Fortune, Hub::Worldmap},
        {"zureziz", 4, Hub::Fight, Hub::Fight, 25},
        {"zureziz", 4, Hub::Fight, Hub::Worldmap, 0, true},
        {"zureziz", 5, Hub::Worldmap, Hub::Worldmap},
        {"zureziz", 6, Hub::Fight, Hub::Fight, 29},
        {"zureziz", 6, Hub::Fight, Hub::Worldmap, 0, true},
        {"zureziz", 8, Hub::Fight, Hub::Fight, 29},
        {"zureziz", 8, Hub::Fight, Hub::Worldmap, 0, true},
        {"zureziz", 10, Hub::Fortune, prologue},
        {"zureziz", 11, Hub::Fortune, Hub::Fortune},
        {"zureziz", 12, Hub::Fight, Hub::Fight, 39},
        {"zureziz", 12, Hub::Fight, Hub::Worldmap, 0, true},
        {"zureziz", 14, Hub::Fight, Hub::Fight, 38},
        {"zureziz", 14, Hub::Fight, Hub::Worldmap, 0, true},
        {"zureziz", 15, Hub::Worldmap, Hub::Worldmap},
        {"zureziz", 15, Hub::Dungeons, Hub::Dungeons},
        {"zureziz", 16, Hub::Fight, Hub::Fight, 39, false, 1},
        {"zureziz", 16, Hub::Fight, Hub::Fight, 34, false, 2},
        {"zureziz", 16, Hub::Fight, Hub::Fight, 27, false, 3},
        {"zureziz", 16, Hub::Fight, Hub::Fight, 46, true, 4},
        {"zureziz", 16, Hub::Fight, Hub::Dungeons, 0, true, 5},
        {"zureziz", 17, Hub::Dungeons, Hub::Dungeons},
        {"zureziz", 18, Hub::Worldmap, Hub::Worldmap},
        {"zureziz", 18, Hub::Fight, Hub::Fight, 67},
        {"zureziz", 18, Hub::Fight, Hub::Fortune, 0, true},
        {"zureziz", 19, Hub::Fortune, Hub::Fortune},
        {"zureziz", 20, Hub::Fight, Hub::Fight, 67},
        {"zureziz", 20, Hub::Fight, Hub::Worldmap, 0, true},
        {"zureziz", 21, Hub::Worldmap, Hub::Worldmap},
        {"zureziz", 22, Hub::Fight, Hub::Fight, 67},
        {"zezad", -1, Hub::Worldmap, Hub::Worldmap},
        {"zezad", 0, Hub::Worldmap, Hub::Worldmap},
        {"zezad", 1, Hub::Worldmap, Hub::Worldmap},
        {"zezad", 2, Hub::Fight, Hub::Dungeons},
        {"zezad", 3, Hub::Worldmap, Hub::Worldmap},
        {"zezad", 4, Hub::Worldmap, Hub::Worldmap},
        {"zezad", 5, Hub::Worldmap, Hub::Worldmap},
        {"zezad", 6, Hub::Sea, Hub::Worldmap},
        {"zezad", 7, Hub::Worldmap, Hub::Worldmap},
        {"zezad", 8, Hub::Worldmap, Hub::Sea},
        {"zezad", 9, Hub::Worldmap, Hub::Worldmap},
        {"zezad", 10, Hub::Sea, Hub::Worldmap},
        {"zezad", 11, Hub::Worldmap, Hub::Worldmap},
    };
    const char* only = getenv(which);
    for (auto& one : cases) {
        std::string name = format("%s%d%s%d", one.story, one.chapter, one.isWon ? "-won-" : "-", one.stage);
        if (only && !name.starts_with(only)) continue;
        ASSERT_TRUE(player::tell(one.story, one.chapter));
        opponent = 0;
        Scene* scene =
            Ground::create(one.hub, {.isWon = one.isWon, .isAltarWon = one.stage == 5, .stage = one.stage});
        Director::get().replace(scene);
        bool isFirst = std::string_view(one.story) == "zureziz";
        ASSERT_TRUE(tellOver(static_cast<Layer*>(scene->firstChild()),
                             isFirst ? "ZurezizScenarioLayer" : "ZezadScenarioLayer"))
            << name;
        play(name);
        EXPECT_EQ(Director::get().running()->firstChild()->getTag(), one.next) << name;
        EXPECT_EQ(opponent, one.opponent) << name;
    }
}

TEST_F(Chapters, WhatWasSeenCanBeSkipped) {
    ASSERT_TRUE(player::tell("zureziz", 4));
    for (bool isSeen : {false, true}) {
        Scene* scene = Ground::create(Hub::Fight);
        Director::get().replace(scene);
        tellOver(static_cast<Layer*>(scene->firstChild()), "ZurezizScenarioLayer");
        advance(1);
        opponent = 0;
        if (isSeen) tap("tutorial/skip");
        else gone("tutorial/skip"), play("first");
        EXPECT_EQ(opponent, 25);
    }
}

// The fights themselves, from the first line to the last.
TEST_F(Chapters, FightsGoOnWithTheStory) {
    struct {
        int chapter;
        FieldType field;
        int next, hub;
    } cases[] = {
        {4, FieldType::Forest, 5, Hub::Worldmap},
        {16, FieldType::StoryAltar, 17, Hub::Dungeons},
        {18, FieldType::StoryUnderDungeon, 19, Hub::Fortune},
        {20, FieldType::StoryUnderDungeon, 21, Hub::Worldmap},
    };
    constexpr int forZureziz = 1, hero = 1;
    ASSERT_TRUE(player::own(hero, 45, 1));
    Dragon::setVisibleDragon(Dragon::getMyDragons().front()->getTag());
    ASSERT_TRUE(ScenarioManager::updateScenarioPackage(forZureziz));
    for (auto& one : cases) {
        std::string name = format("fight%d", one.chapter);
        if (const char* only = getenv(which); only && !name.starts_with(only)) continue;
        ASSERT_TRUE(player::tell("zureziz", one.chapter));
        if (one.field == FieldType::Forest) Screens::open({"FieldAdventure", one.field}, {});
        else Screens::open({"StoryAdventure", one.field, one.field == FieldType::StoryAltar}, {});
        auto place = [] { return Director::get().running()->firstChild()->getTag(); };
        for (int i = 0; i < 900 && place() == Hub::Fight; ++i) {
            advance(0.5);
            if (isSeen("language/bt_fight")) tap("language/bt_fight");
            if (const char* pictures = getenv(look))
                picture(format("%s/%s-%03d.png", pictures, name.c_str(), i));
            tap(Point{200.0f + 7 * static_cast<float>(i % 50), 60.0f + static_cast<float>(i % 31)});
        }
        EXPECT_EQ(place(), one.hub) << name;
        EXPECT_EQ(ScenarioManager::getMyScenarioStatus(), one.next) << name;
    }
}

// Where the second one waits for something: pieces of an eggshell in the dungeons, and the queen.
TEST_F(Chapters, TheSeasStoryGoesOnInItsFights) {
    constexpr int forBoth = 3, hero = 151;
    ASSERT_TRUE(ScenarioManager::updateScenarioPackage(forBoth));
    auto place = [] { return Director::get().running()->firstChild()->getTag(); };
    auto playOn = [&](int hub) {
        for (int i = 0; i < 300 && place() != hub; ++i) {
            advance(0.5);
            tap(Point{200.0f + 7 * static_cast<float>(i % 50), 60.0f + static_cast<float>(i % 31)});
        }
        EXPECT_EQ(place(), hub);
    };
    ASSERT_TRUE(player::tell("zezad", 1));
    ScenarioManager::saveScenario(ScenarioType::Zezad);
    for (int chapter : {2, 3}) {
        Screens::open({"FieldAdventure", FieldType::Altar}, {});
        advance(0.1);
        auto way = static_cast<Adventure*>(Director::get().running()->firstChild());
        way->then([way] { way->showItem(); });
        playOn(Hub::Dungeons);
        EXPECT_EQ(ScenarioManager::getZezadScenarioStatus(), chapter);
    }

    ASSERT_TRUE(player::own(hero, 24, 0) && player::tell("zezad", 10));
    Screens::open({"RUzeviFightScene", 0}, {});
    server::reply("darov/join_ruzevi2.php",
                  R"({"process":[{"att":"P","attDragon":1,"type":"N","damage":9999,"hp":0}]})");
    for (int i = 0; i < 20 && !isSeen("Emberfluff"); ++i) tap(Point{400, 60}), advance(0.5);
    tap(Point{110, 250});
    tap(Point{320, 250});
    tap("language/bt_tag_start");
    playOn(Hub::Worldmap);
    EXPECT_EQ(ScenarioManager::getZezadScenarioStatus(), 11);
}

}  // namespace
