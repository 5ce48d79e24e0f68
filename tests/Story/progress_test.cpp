#include "Classes/Model/Dragon/EggPiece.h"
#include "Classes/Model/Item/Card.h"
#include "Classes/Model/Player/ScenarioManager.h"
#include "Classes/Model/Player/TutorialManager.h"
#include "tests/Model/collector.h"

namespace {

class Progress : public Collector {};

TEST_F(Progress, EveryStoryBeginsAtItsFirstChapter) {
    EXPECT_EQ(ScenarioManager::getMyScenarioStatus(), -2);
    EXPECT_EQ(ScenarioManager::getZezadScenarioStatus(), -1);
    EXPECT_EQ(ScenarioManager::getSkyCastleScenarioStatus(), 0);
    for (int chapter : {-1, 0, 1}) {
        ScenarioManager::saveScenario(ScenarioType::Zureziz);
        EXPECT_EQ(ScenarioManager::getMyScenarioStatus(), chapter);
    }
    ScenarioManager::saveScenario(ScenarioType::SkyCastle);
    EXPECT_EQ(ScenarioManager::getSkyCastleScenarioStatus(), 1);
    EXPECT_EQ(ScenarioManager::getMyScenarioStatus(), 1) << "each for itself";
}

TEST_F(Progress, ZezadsSecondChapterHasTwoParts) {
    auto state = [] {
        return format("%d %d%d", ScenarioManager::getZezadScenarioStatus(),
                      ScenarioManager::getZezad_isGetPiece2(), ScenarioManager::getZezad_isGetPiece3());
    };
    for (const char* after : {"0 00", "1 00", "2 10", "2 01", "3 01"}) {
        ScenarioManager::saveScenario(ScenarioType::Zezad);
        EXPECT_EQ(state(), after);
    }
    for (int i = 0; i < 20; ++i) ScenarioManager::saveScenario(ScenarioType::Zezad);
    EXPECT_EQ(ScenarioManager::getZezadScenarioStatus(), ScenarioManager::zezadOver);
}

TEST_F(Progress, OneEggIsLookedForPieceByPiece) {
    int egg = ScenarioManager::getScenarioEggPieceType();
    EXPECT_TRUE(egg >= 1 && egg <= 6) << egg;
    for (int i = 0; i < 9; ++i) EXPECT_EQ(ScenarioManager::getScenarioEggPieceType(), egg);
    EXPECT_TRUE(ScenarioManager::checkScenarioEggPiece(3));
    ScenarioManager::updateScenarioEggPiece(3);
    EXPECT_FALSE(ScenarioManager::checkScenarioEggPiece(3));
    EXPECT_TRUE(ScenarioManager::checkScenarioEggPiece(4));
}

TEST_F(Progress, OnlyWhatTheHuntFindsOfItsOwnEggIsFound) {
    ASSERT_TRUE(EggPiece::updateEggPieceData());
    for (int egg = 1; egg <= 6; ++egg) ASSERT_TRUE(EggPiece::addFound(egg, 2));  // before
    while (ScenarioManager::getZezadScenarioStatus() < ScenarioManager::eggHunt)
        ScenarioManager::saveScenario(ScenarioType::Zezad);
    int own = ScenarioManager::getScenarioEggPieceType(), other = own % 6 + 1;
    EXPECT_TRUE(ScenarioManager::checkScenarioEggPiece(2));
    ASSERT_TRUE(EggPiece::addFound(other, 2));
    EXPECT_TRUE(ScenarioManager::checkScenarioEggPiece(2));
    ASSERT_TRUE(EggPiece::addFound(own, 2));
    EXPECT_FALSE(ScenarioManager::checkScenarioEggPiece(2));
    EXPECT_EQ(Item::loadEggPiece(other, 2), 2);
}

TEST_F(Progress, PackageGivesWhatIsInIt) {
    knowDragons(3);
    ASSERT_TRUE(EggPiece::updateEggPieceData());
    ASSERT_TRUE(Card::updateCardDataSet(Reply::parse(
        R"([{"CARD_NO":31,"D_NO":1,"D_NOS":"1"},{"CARD_NO":39,"D_NO":2,"D_NOS":"2"},
            {"CARD_NO":40,"D_NO":3,"D_NOS":"3"}])")));
    ASSERT_TRUE(ScenarioManager::updateScenarioPackage(1));
    EXPECT_EQ(Dragon::getMyDragons().size(), 1u);
    EXPECT_EQ(Card::getUserCards().size(), 3u);
    EXPECT_FALSE(ScenarioManager::checkEggPiece());
    ASSERT_TRUE(ScenarioManager::updateScenarioPackage(2));
    EXPECT_EQ(Dragon::getMyDragons().size(), 1u);
    EXPECT_TRUE(ScenarioManager::checkEggPiece());
    EXPECT_EQ(ScenarioManager::getScenarioPackage(), 2);
}

TEST_F(Progress, TutorialGoesOnStepByStepUntilTheStateIsWiped) {
    TutorialManager* tutorial = TutorialManager::getInstance();
    EXPECT_EQ(tutorial->getBasicTutorialNum(), 0);
    EXPECT_TRUE(tutorial->saveTutorial() && tutorial->saveTutorial());
    EXPECT_EQ(tutorial->getBasicTutorialNum(), 2);
    EXPECT_TRUE(tutorial->getBasicTutorialBegin());
    EXPECT_TRUE(tutorial->getMyTutorial("FIRST_DRAGON"));
    EXPECT_TRUE(tutorial->updateMyTutorial("FIRST_DRAGON"));
    EXPECT_FALSE(tutorial->getMyTutorial("FIRST_DRAGON"));
    tutorial->setArenaSeen(true);
    ASSERT_TRUE(DBManager::deleteUserData());
    EXPECT_FALSE(tutorial->getArenaSeen());
    EXPECT_EQ(tutorial->getBasicTutorialNum(), 0);
}

}  // namespace
