#include "Classes/Common/Screens.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Dragon/EggPiece.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/Honor.h"
#include "server/server.h"
#include "tests/support/game.h"

namespace {

class TempleTest : public GameTest {
protected:
    void SetUp() override {
        start({.versionCode = 512, .drawing = false});
        becomeExperienced();
        ASSERT_TRUE(EggPiece::updateWholeEgg(1, 1));
        Director::get().replace(Screens::create("TempleLayer"));
        settle();
        tap("Egg pieces");
        settle();
    }
    int pieces(int piece) { return Item::loadEggPiece(1, piece); }
};

TEST_F(TempleTest, FivePiecesBecomeAnEggUnlessTheServerRefuses) {
    constexpr int dragon = 153;
    server::reply("temple/temple_combineEggPiece.php", R"({"eggNo":-1})");
    tap("Combine");
    tap("OK");
    settle();
    EXPECT_EQ(pieces(1), 1);
    tap("OK");
    settle();

    constexpr int goal = 25;  // of the honor for eggs
    while (Honor::getMyHonors()[Honor::ofEggs - 1]->count < goal - 1)
        ASSERT_FALSE(Honor::updateMyHonor(Honor::ofEggs));
    server::reply("temple/temple_combineEggPiece.php", R"({"eggNo":153})");
    tap("Combine");
    tap("OK");
    advance(4);
    see(Dragon::getDragon(dragon)->getName());
    gone("language/txt_achieved");
    tap("OK");
    see("language/txt_achieved");
    for (int piece = 1; piece <= 5; ++piece) EXPECT_EQ(pieces(piece), 0);
    EXPECT_EQ(Item::getMyItemEggCnt(dragon), 1);
}

TEST_F(TempleTest, APieceBecomesACodeToGiveAway) {
    tap({358, 217});
    see("Turn this piece into a code?");
    tap("OK");
    advance(4);
    auto codes = TempleEgg::loadEggPieceCode();
    ASSERT_EQ(codes.size(), 1u);
    EXPECT_EQ(pieces(1), 0);
    tap("CODE");
    settle();
    tap({148, 362});
    see(codes[0]->code.substr(0, 4) + "-" + codes[0]->code.substr(4, 4));
    tap("darov/btn_delete2");
    tap("OK");
    settle();
    see("The code is gone");
    EXPECT_TRUE(TempleEgg::loadEggPieceCode().empty());
}

}  // namespace
