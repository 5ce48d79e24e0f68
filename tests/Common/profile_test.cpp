#include "Classes/Common/Fight/CharacterProfileLayer.h"
#include "Classes/Manager/DBManager.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/World/Monster.h"
#include "tests/support/game.h"

namespace {

using Panel = CharacterProfileLayer;

class Profile : public RulesTest {
protected:
    void SetUp() override { ASSERT_TRUE(DBManager::getInstance()); }
};

TEST_F(Profile, CountsADragonsLifeAsEachKindOfFightDoes) {
    const struct {
        Panel::HpMode mode;
        int extra;
        const char* text;
        float percent;
    } cases[] = {
        {Panel::Usual, 20, "80/100", 80},
        {Panel::Arena, 0, "80/80", 80},
        {Panel::Arena, 25, "80/55+(25)", 64},
        {Panel::ArenaOfFull, 0, "80/100", 80},
        {Panel::ArenaOfFull, 25, "80/100+(25)", 64},
        {Panel::ArenaFull, 25, "80/55+(25)", 100},
    };
    Dragon* dragon = Dragon::create();
    dragon->setHp(80);
    dragon->setInitialHp(100);
    for (auto& [mode, extra, text, percent] : cases) {
        dragon->setAddHp(extra);
        Panel* panel = Panel::create(Panel::Mine, *dragon, mode);
        EXPECT_EQ(panel->getHpLabel()->getText(), text);
        EXPECT_FLOAT_EQ(panel->getHpBar()->getPercentage(), percent) << text;
    }
}

TEST_F(Profile, AGiantMayBeginWounded) {
    Monster* monster = Monster::create();
    monster->setInitialHp(1000);
    monster->setHp(500);
    EXPECT_FLOAT_EQ(Panel::create(Panel::Boss, *monster)->getHpBar()->getPercentage(), 50);
    EXPECT_FLOAT_EQ(Panel::create(Panel::Enemy, *monster)->getHpBar()->getPercentage(), 100);
}

}  // namespace
