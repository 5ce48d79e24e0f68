#include "Classes/Common/Screens.h"
#include "Classes/Manager/Market.h"
#include "Classes/Model/Dragon/EggPiece.h"
#include "Classes/Model/Fight/StoryFight.h"
#include "Classes/Model/Player/ScenarioManager.h"
#include "tests/Model/collector.h"

namespace {

std::string told;
Node* tell(const char* story, int chapter) {
    told = format("%s %d", story, chapter);
    return nullptr;
}
const Piece zureziz{"ZurezizScenarioLayer",
                    [](Layer*) { return tell("Zureziz", ScenarioManager::getMyScenarioStatus()); }};
const Piece zezad{"ZezadScenarioLayer",
                  [](Layer*) { return tell("Zezad", ScenarioManager::getZezadScenarioStatus()); }};

class Triggers : public Collector {
protected:
    void SetUp() override {
        Collector::SetUp();
        knowDragons(160);
        ASSERT_TRUE(EggPiece::updateEggPieceData());
        startJava();
    }
    static void reach(int zureziz, int zezad = -1) {
        ASSERT_TRUE(db::script("DELETE FROM TB_SCENARIOS; DELETE FROM TB_ZEZAD_SCENARIO"));
        ASSERT_TRUE(db::exec("test", "INSERT INTO TB_SCENARIOS VALUES (1, ?)", zureziz));
        if (zezad >= 0)
            ASSERT_TRUE(db::exec("test", "INSERT INTO TB_ZEZAD_SCENARIO (STATUS) VALUES (?)", zezad));
    }
    static void haveDragon(int no, int level, int bosses) {
        ASSERT_TRUE(db::script("DELETE FROM TB_MYDRAGONS"));
        ASSERT_TRUE(Dragon::rewardedDragon(no, {100, 10, 10}, 0, level));
        Dragon::updateVisible();
        for (int i = 0; i < bosses; ++i) Dragon::getVisibleDragon()->updateBossCleared();
    }
    struct Ground : Layer, StoryFights {
        void begin(const StoryFight&) override {}
    };
    // What begins there, and whether windows may open before it.
    std::string come(int place, FieldType field = {}) {
        hub = make<Ground>();
        hub->setTag(place);
        bool free = ScenarioManager::checkPopup(hub);
        told.clear();
        ScenarioManager::checkScenario(hub, field);
        return told + (free ? "" : "!");
    }

    Ref<Ground> hub;
};

TEST_F(Triggers, ChaptersBeginWhereTheyAreDue) {
    struct {
        int zureziz, zezad, level, bosses, hub;
        const char* told;
    } cases[] = {
        {-2, -1, 30, 5, Hub::Worldmap, ""},
        {-2, -1, 29, 6, Hub::Worldmap, ""},
        {-2, -1, 30, 6, Hub::Worldmap, "Zureziz -2"},
        {1, -1, 1, 0, Hub::Worldmap, "Zureziz 1!"},
        {1, -1, 1, 0, Hub::Fortune, ""},
        {2, -1, 1, 0, Hub::Worldmap, ""},
        {2, -1, 1, 0, Hub::Fortune, "Zureziz 2!"},
        {17, -1, 1, 0, Hub::Dungeons, "Zureziz 17!"},
        {21, 1, 1, 0, Hub::Worldmap, "Zureziz 21!"},
        {22, -1, 19, 0, Hub::Worldmap, ""},
        {22, -1, 20, 0, Hub::Worldmap, "Zezad -1!"},
        {22, 6, 20, 0, Hub::Worldmap, ""},
        {22, 6, 20, 0, Hub::Sea, "Zezad 6!"},
        {22, 8, 20, 0, Hub::Worldmap, ""},
        {22, 10, 20, 0, Hub::Sea, ""},
        {22, 12, 20, 0, Hub::Worldmap, ""},
    };
    for (auto& [zureziz, zezad, level, bosses, hub, told] : cases) {
        reach(zureziz, zezad);
        haveDragon(2, level, bosses);
        EXPECT_EQ(come(hub), told) << zureziz << " " << zezad << " at " << hub;
    }
    Market::set("POLAND");
    reach(22);
    EXPECT_EQ(come(Hub::Worldmap), "") << "ends with the first story";
}

TEST_F(Triggers, FightsAreInterruptedOnTheirFieldOnly) {
    reach(4);
    haveDragon(2, 9, 0);
    ASSERT_TRUE(ScenarioManager::updateScenarioPackage(1));  // always, not at three of ten fights
    Dragon::setVisibleDragon(Dragon::getMyDragons().back()->getTag());
    EXPECT_EQ(come(Hub::Fight, FieldType::Forest), "");
    Dragon::getVisibleDragon()->updateBossCleared();
    EXPECT_EQ(come(Hub::Fight, FieldType::Beach), "");
    EXPECT_FALSE(hub->chapter.isAwaited);
    EXPECT_EQ(come(Hub::Fight, FieldType::Forest), "Zureziz 4");
    EXPECT_TRUE(hub->chapter.isAwaited);
}

TEST_F(Triggers, SomeChaptersLeaveTheirMark) {
    reach(18);
    haveDragon(2, 30, 6);
    EXPECT_EQ(come(Hub::Worldmap), "Zureziz 18!");
    EXPECT_EQ(come(Hub::Worldmap), "") << "once only";

    reach(-1);
    EXPECT_EQ(come(Hub::Worldmap), "Zureziz -1");
    Dragon::getVisibleDragon()->updateDStun(1);
    EXPECT_EQ(come(Hub::Worldmap), "Zureziz -1!");
    EXPECT_EQ(Dragon::getVisibleDragon()->getStun(), 0);

    reach(22, 8);
    haveDragon(130, 1, 0);
    EXPECT_EQ(come(Hub::Worldmap), "Zezad 9") << "the egg has hatched already";
}

}  // namespace
