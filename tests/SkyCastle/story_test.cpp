/*
 * Plays the sky story from chapter 1 to 27 and checks that each chapter ends in the next one and
 * on the right screen. Before a chapter, the counters and items it waits for are filled in, so no
 * battle is fought; then the map's mark is followed and read() taps through the talk. The chapters
 * build on each other, unless an environment variable picks a single one.
 */
#include "Classes/Common/Screens.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/ScenarioManager.h"
#include "Classes/Model/Player/SkyStory.h"
#include "engine/base/text.h"
#include "engine/files/settings.h"
#include "tests/support/game.h"

#include <algorithm>
#include <typeinfo>

namespace {

class SkyStory : public GameTest {
protected:
    // To look at it: a folder for pictures of each line, and the only chapter to play.
    static constexpr auto look = "STORY_PICTURES", which = "STORY_ONLY";

    void SetUp() override {
        // Drawing is needed only when pictures are to be taken.
        start({.drawing = getenv(look) != nullptr});
        becomeExperienced();
    }

    // Taps until the status leaves the given chapter. The limit of 600 steps ends a story that is
    // stuck, and the caller's check of the status then fails.
    void read(int chapter) {
        for (int i = 0; i < 600 && ScenarioManager::getSkyCastleScenarioStatus() == chapter; ++i) {
            if (const char* pictures = getenv(look)) {
                advance(0.6);
                picture(format("%s/sky%02d-%03d.png", pictures, chapter, i));
            }
            // Without an OK to tap, the point wanders over x 200 to 543 and y 60 to 90. The steps
            // of 50 and 31 have no common divisor, so no point comes twice within the 600 tries,
            // and a choice or button anywhere in that area is hit sooner or later.
            if (isSeen("OK")) tap("OK");
            else tap(Point{200.0f + 7 * static_cast<float>(i % 50), 60.0f + static_cast<float>(i % 31)});
            advance(0.5);
        }
        advance(2);
    }
    // Applied to a reference, typeid gives the class of the actual screen; applied to the pointer
    // it would give the same type for every screen.
    static const std::type_info& kind(const Scene* scene) {
        const Node& screen = *scene->firstChild();
        return typeid(screen);
    }
};

TEST_F(SkyStory, EachChapterLeadsToWhatComesNext) {
    using namespace skyStory;
    constexpr auto castle = "SkyCastleScene", spirits = "SkySpiritPalaceScene",
                   toFields = "SkyFieldAdventureScene";
    struct {
        int place;  // where the map's mark leads; 0: the story goes on at once
        std::vector<std::pair<const char*, int>> fights;
        const char* next = castle;
    } const chapters[] = {
        {Palace, {}},
        {Mine, {}},
        {Mine, {}},
        {Mine, {}, toFields},
        {0, {{"field1B", 1}}},
        {Palace, {}},
        {Ruins, {}},
        {Ruins, {{"adventure_old", 15}}},
        {Ruins, {{"queen_bee", 3}, {"blood_mos", 3}}, toFields},
        {0, {{"field3B", 1}}},
        {Palace, {}},
        {Plain, {}},
        {Plain, {{"flying", 3}, {"harpy", 3}, {"ninja", 3}}},
        {Plain, {{"adventure_field", 30}}, toFields},
        {0, {{"field2B", 1}}},
        {0, {}},
        {Palace, {}},
        {0, {}},
        {Mine, {}, spirits},
        {Palace, {{"spirit_scenario", 1}}, spirits},
        {Palace, {{"enhance_scenario", 1}}},
        {Tower, {}},
        {0, {{"scenario_27", 1}}},
        {Beast, {}},
        {Beast, {}},
        {0, {{"sky_boss_clear", 1}}, "SkySlayerBattleScene"},
        {0, {{"gauge_full", 1}}},
    };
    constexpr int feather = 413;
    for (int number = 1; auto& [place, fights, next] : chapters) {
        // Counted before the continue below, so that skipped chapters keep the numbers right.
        int chapter = number++;
        if (const char* only = getenv(which); only && atoi(only) != chapter) continue;
        SCOPED_TRACE(chapter);
        // Only the first chapter, or one picked alone, is set by hand. The others must have been
        // reached by playing the one before.
        if (chapter == 1 || getenv(which)) ASSERT_TRUE(player::tell("sky", chapter));
        ASSERT_EQ(ScenarioManager::getSkyCastleScenarioStatus(), chapter);
        for (auto [key, count] : fights) settings::set(key, count);
        // Fills up to exactly 12 by adding the difference, which is negative if more are held.
        ASSERT_TRUE(player::have(feather, 12 - Item::getItemInfo(feather)));
        ASSERT_TRUE(player::have(coin, 10 - Item::getItemInfo(coin)));

        Dragon::getVisibleDragon()->updateDFood(100);

        Screens::open(castle, {});
        advance(1);
        if (place) {
            ASSERT_TRUE(skyStory::mark());
            EXPECT_EQ(skyStory::mark()->place, place);
            // Indexed by the distance from Tower, so the signs must follow the order of the
            // places; Tower itself has sign 6. A place of 0 never gets here.
            constexpr const char* signs[] = {"6", "1", "2", "7", "4", "5", "3"};
            tap(format("language/name_sky%s", signs[place - Tower]));
        }
        read(chapter);
        EXPECT_EQ(ScenarioManager::getSkyCastleScenarioStatus(), chapter + 1);
        // A new screen of the expected name is made just to compare its class with the one
        // running.
        EXPECT_EQ(kind(Director::get().running()), kind(Screens::create(next)));
        // The 10 coins from before the chapter and 500 given in it.
        if (chapter == 19) EXPECT_EQ(Item::getItemInfo(coin), 510);
    }
}

TEST_F(SkyStory, WhoStaysDownCanComeLater) {
    ASSERT_TRUE(player::tell("sky", 0));
    Screens::open("Worldmap", {});
    while (!isSeen("Have you got a moment?")) tap("language/name_village1");
    listen("Hector wants to see a sky ticket");
    // Leaves without giving the ticket. The question must come again from the map, and the story
    // still begins with chapter 1.
    back();
    advance(2);
    tap("language/Area_5");
    see("Hector wants to see a sky ticket");
    tap("OK");
    see("Thank you");
    read(0);
    EXPECT_EQ(ScenarioManager::getSkyCastleScenarioStatus(), 1);
}

}  // namespace
