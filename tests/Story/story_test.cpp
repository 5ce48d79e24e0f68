#include "Classes/Common/Alert.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Story/Moments.h"
#include "Classes/Common/Story/StoryPlayer.h"
#include "Classes/Manager/Database.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Model/Player/ScenarioManager.h"
#include "Classes/Model/Player/TutorialManager.h"
#include "Classes/Model/Player/UserStatus.h"
#include "engine/files/settings.h"
#include "engine/scene/scene.h"
#include "engine/ui/menu.h"
#include "tests/support/game.h"

namespace {

class StoryTest : public GameTest {
protected:
    void SetUp() override {
        start();
        giveDragon(1);
    }
};

TEST_F(StoryTest, HubWaitsUntilTheStoryIsOver) {
    GameManager::getInstance()->setUserNick("Mina");
    struct Altar : Layer, StoryFights {
        void begin(const StoryFight&) override {}
    };
    int taps = 0, thunders = 0, inFight = StoryPlayer::z + 10;
    Altar* hub = make<Altar>();
    hub->chapter.stage = 2;
    hub->add(Menu::of(MenuItem::area(Director::designSize, [&] { ++taps; })), {.at = {400, 240}});
    Director::get().replace(Scene::of(hub));
    hub->add(StoryPlayer::create(
                 {says("basicTutorial7_", {{2, 1}, {6, 2}}), then([&] { ++thunders; }), blackEffect}),
             {.z = inFight});
    see("Nuri");
    tap(Point{400, 240});
    see("Well fought, Mina!");
    tap(Point{400, 240});
    see("Nuri");
    advance(0.5);
    tap(Point{400, 240});
    see("Zumon");
    advance(6);
    EXPECT_EQ(thunders, 0);
    tap(Point{400, 240});
    see("adventure_Scenario/stage_2");
    EXPECT_GT(hub->children().back()->getZ(), inFight) << "covers the end of the story";
    EXPECT_EQ(thunders, 1);
    EXPECT_EQ(taps, 0);
    gone("adventure_Scenario/stage_2");
    tap(Point{400, 240});
    EXPECT_EQ(taps, 1);
}

// What was paid for is told at any time, and many a story ends on another map.
TEST_F(StoryTest, WaitsBehindAMessage) {
    Layer* hub = Layer::create();
    Director::get().replace(Scene::of(hub));
    hub->add(StoryPlayer::create({waits(1), says("basicTutorial7_", {{2, 1}}), waits(9)}),
             {.z = StoryPlayer::z});
    advance(0.1);
    for (bool speaks : {false, true}) {
        noticeText("Thank you!");
        advance(2);
        EXPECT_EQ(isSeen("Nuri"), speaks);
        tap("OK");
        gone("Thank you!");
        see("Nuri");
    }
}

TEST_F(StoryTest, GoesOnWhereItWasLeft) {
    for (int left : {0, 1, 2}) {
        std::string told;
        auto tells = [&](char what) { return then([&told, what] { told += what; }); };
        Layer* hub = Layer::create();
        Director::get().replace(Scene::of(hub));
        ASSERT_TRUE(ScenarioManager::updateScenarioParameter(left));
        hub->add(StoryPlayer::create(
            {tells('a'), mark(1), either({tells('b')}, {tells('b')}), waits(0.2), mark(2), tells('c')},
            left));
        advance(1);
        EXPECT_EQ(told, std::string("abc").substr(static_cast<size_t>(left)));
        EXPECT_EQ(ScenarioManager::getScenarioParameter(), 2);
        EXPECT_TRUE(hub->children().empty());
    }
}

TEST_F(StoryTest, WaitsOnTheScreenItLeftFor) {
    Layer* hub = Layer::create();
    Director::get().replace(Scene::of(hub));
    bool isTold = false;
    hub->add(StoryPlayer::create({leaveFor("CaveScene"), mark(3), then([&] { isTold = true; })}));
    advance(2);
    EXPECT_EQ(ScenarioManager::getScenarioParameter(), 3);
    EXPECT_FALSE(isTold);
}

TEST_F(StoryTest, MapTellsWhatTheStoriesWaitFor) {
    settings::set("accountLinked", 1);
    ASSERT_TRUE(UserStatus::setUserGotFirstEgg() &&
                TutorialManager::updateBasicTutorialNum(TutorialManager::finished));
    auto come = [&](int zureziz, int zezad) {
        ASSERT_TRUE(player::tell("zureziz", zureziz) && player::tell("zezad", zezad));
        Screens::open("Worldmap", {});
        advance(1);
    };
    come(16, 0);
    EXPECT_FALSE(isSeen("castle cellar")) << "rolled in";
    tap("worldmap/mission");
    see("castle cellar");
    settings::set("SCVIEW_20", 1);
    come(20, 0);
    for (const char* hint : {"book 1/1", "cards 0/3", "cloud meadow"}) see(hint);
    come(22, 8);
    see("0, 0, 0, 0, 0, 0");
    ASSERT_TRUE(ScenarioManager::updateSkyCastleScenarioStatus());  // else the market's mark invites to it
    come(22, 12);
    gone("worldmap/mission");
}

}  // namespace
