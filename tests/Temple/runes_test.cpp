#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Temple/RuneMagic.h"
#include "desktop/player.h"
#include "tests/support/sample_world.h"

namespace {

class Runes : public SampleWorld {
protected:
    static constexpr int stone = 208, ring = 61;

    void SetUp() override {
        SampleWorld::SetUp();
        ASSERT_TRUE(player::have(ring, 1) && player::have(stone, 100));
        ASSERT_TRUE(player::setGold(1000000) && player::setDiamonds(8));
        tag = Item::getLastAccItemTag();
    }

    struct Purse {
        int stones, gold, diamonds, grade;
        double value;
        bool operator==(const Purse&) const = default;
    };
    Purse held() const {
        return {Item::getItemInfo(stone), static_cast<int>(UserStatus::getMoney()), UserStatus::getCash(),
                Item::getEnchantedGrade(tag), Item::getEnchantedValue(tag)};
    }

    int tag = 0;
};

TEST_F(Runes, AreDrawnWithinTheirRangeAndStayOpenUntilTaken) {
    for (int i = 0; i < 2; ++i) {
        auto [least, most] = RuneMagic::rangeFor(tag);
        auto magic = RuneMagic::draw(tag, stone);
        ASSERT_TRUE(magic);
        EXPECT_GE(held().value, least);
        EXPECT_LE(held().value, most + 0.001);
        EXPECT_EQ(held().grade, i + 1);
        ASSERT_TRUE(RuneMagic::unfinished());
        EXPECT_EQ(RuneMagic::unfinished()->getAccessory(), tag);
        EXPECT_EQ(Item::loadOkBtnClicked()->no, ring);
        ASSERT_TRUE(magic->take());
        EXPECT_FALSE(RuneMagic::unfinished());
    }
    EXPECT_EQ(held().stones, 100 - 25 - 50);
    EXPECT_EQ(held().gold, 100000);
    Purse before = held();
    EXPECT_FALSE(RuneMagic::draw(tag, stone)) << "too few stones";
    EXPECT_EQ(held(), before);
}

TEST_F(Runes, WhatTheServerHasNotGotDidNotHappen) {
    Purse before = held();
    auto magic = RuneMagic::draw(tag, stone);
    ASSERT_TRUE(magic && magic->undo());
    EXPECT_EQ(held(), before);
    EXPECT_FALSE(RuneMagic::unfinished());

    magic = RuneMagic::draw(tag, stone);
    ASSERT_TRUE(magic && magic->drawAgain());
    EXPECT_EQ(held().diamonds, 5);
    before = held();
    ASSERT_TRUE(magic->drawAgain() && magic->undo());
    EXPECT_EQ(held(), before);
    EXPECT_EQ(RuneMagic::unfinished()->retryPrice(), 5);
    ASSERT_TRUE(magic->drawAgain());
    before = held();
    EXPECT_FALSE(magic->drawAgain()) << "too few diamonds";
    EXPECT_EQ(held(), before);
}

}  // namespace
