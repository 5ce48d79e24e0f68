#include "Classes/Model/Dragon/EggPiece.h"
#include "tests/Model/collector.h"

#include <set>

namespace {

class Honors : public Collector {
protected:
    static std::string state(int no) {
        Honor* honor = Honor::getMyHonors().at(static_cast<size_t>(no - 1));
        return format("%d level %d", honor->count, honor->level);
    }
    static std::set<int> titles() {
        std::set<int> got;
        for (auto& title : Title::getTitleList())
            if (title->got) got.insert(title->no);
        return got;
    }
};

TEST_F(Honors, CounterRisesThroughItsFiveGoals) {
    const std::set<int> goals{2, 5, 10, 20, 50};
    for (int code = 1; code <= 60; ++code) {
        EXPECT_EQ(Honor::updateMyHonor(24), goals.count(code) > 0) << code;
        EXPECT_EQ(titles(), code < 50 ? std::set<int>{} : std::set{48}) << code;
    }
    EXPECT_EQ(state(24), "50 level 5");
    EXPECT_EQ(Honor::getMyHonorCnt(), 5);
    EXPECT_FALSE(Honor::updateMyHonor(99));
    ASSERT_TRUE(Honor::updateHonorDataSet() && Title::updateTitleDataSet());
    EXPECT_EQ(state(24), "50 level 5");
    ASSERT_TRUE(db::script("UPDATE TB_HONOR SET HONOR_LEVEL = 999999 WHERE HONOR_NO = 24"));
    EXPECT_EQ(state(24), "50 level 5") << "there are no more";
    EXPECT_EQ(Title::getMyTitleCount(true), 48);
    for (auto& title : Title::getTitleList())
        EXPECT_FALSE(Title::getMyEqTitleName(title->honor, title->honorLevel).empty()) << title->no;
    EXPECT_EQ(Title::getMyTitleCount(false), 1);
}

TEST_F(Honors, FailedStepIsTakenAgain) {
    EXPECT_FALSE(Honor::updateMyHonor(24));
    without("TB_TITLE", [] { EXPECT_FALSE(Honor::updateMyHonor(24)); });
    EXPECT_EQ(state(24), "1 level 0");
    EXPECT_TRUE(Honor::updateMyHonor(24));
}

TEST_F(Honors, BestValuesAreKept) {
    struct {
        int no, value;
        bool reached;
        const char* state;
        std::set<int> titles;
    } cases[] = {
        {5, 4, false, "4 level 0", {}},
        {5, 10, true, "10 level 1", {}},
        {5, 30, true, "30 level 2", {}},
        {5, 12, false, "30 level 2", {}},
        {5, 100, true, "100 level 4", {14}},
        {5, 300, true, "300 level 5", {14, 15}},
        {5, 999, false, "300 level 5", {14, 15}},
        {12, 9, false, "9 level 0", {14, 15}},
        {12, 100, true, "100 level 5", {14, 15, 34, 35, 36}},
    };
    for (auto& [no, value, reached, after, got] : cases) {
        EXPECT_EQ(no == 5 ? Honor::updateMyHonor05(5, value) : Honor::updateMyHonor12(value), reached)
            << value;
        EXPECT_EQ(state(no), after);
        EXPECT_EQ(titles(), got) << no << " " << value;
    }
}

TEST_F(Honors, DaysAreKeptApart) {
    EXPECT_EQ(Honor::loadHonorGiftData(), 0);
    Honor::updateHonorGiftDate(20150305);
    Honor::updateHonorCaveDate(20150306);
    Honor::updateHonorCaveDate(20150307);
    EXPECT_EQ(Honor::loadHonorGiftData(), 20150305);
    EXPECT_EQ(Honor::loadHonorCaveData(), 20150307);
    EXPECT_EQ(count("SELECT count(*) FROM TB_HONOR_DATE"), 1);
}

TEST_F(Honors, OneTitleIsWorn) {
    EXPECT_EQ(Title::getSelectedTitle(), 0);
    EXPECT_TRUE(Title::getMyEqTitle().empty());
    for (int title : {5, 7}) EXPECT_TRUE(Title::setTitleCheck(title));
    EXPECT_EQ(Title::getSelectedTitle(), 7);
    ASSERT_EQ(Title::getMyEqTitle().size(), 1u);
    EXPECT_EQ(Title::getMyEqTitle()[0]->honor * 10 + Title::getMyEqTitle()[0]->honorLevel, 33);
}

TEST_F(Honors, PieceItemsGoToTheEggs) {
    for (int i = 0; i < 2; ++i) ASSERT_TRUE(EggPiece::updateEggPieceData());
    ASSERT_EQ(EggPiece::getPieceList().size(), 6u);
    struct {
        int item, egg, piece;
    } cases[] = {{331, 1, 2}, {334, 1, 5}, {343, 3, 4}, {359, 6, 5},
                 {330, 0, 0}, {340, 0, 0}, {345, 0, 0}, {360, 0, 0}};
    for (auto& [item, egg, piece] : cases) {
        int before = count("SELECT sum(PIECE_1 + PIECE_2 + PIECE_3 + PIECE_4 + PIECE_5) FROM TB_EGG_PIECE");
        EXPECT_EQ(Honor::onReceiveEggPiece(item, 3), egg > 0) << item;
        if (egg) EXPECT_EQ(Item::loadEggPiece(egg, piece), 3) << item;
        EXPECT_EQ(count("SELECT sum(PIECE_1 + PIECE_2 + PIECE_3 + PIECE_4 + PIECE_5) FROM TB_EGG_PIECE"),
                  before + (egg ? 3 : 0));
    }
    EXPECT_EQ(count("SELECT count(*) FROM TB_SCENARIO_EGG_PIECE"), 3) << "each kind of piece once";
    EXPECT_TRUE(EggPiece::addFound(2, 1)) << "only arenas give the first ones";
    EXPECT_EQ(Item::loadEggPiece(2, 1), 1);
    EXPECT_FALSE(EggPiece::updateMyEggPiece(2, 6, 1));
    auto pictures = TempleEgg::getCheckEggInfo(5, false);
    EXPECT_EQ(pictures.egg + pictures.mark + pictures.element,
              "darov/egg5_backdarov/dragon_mark5common/elemen_s_6");
}

}  // namespace
