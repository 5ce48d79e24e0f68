#include "Classes/Model/Fight/SquadBlow.h"

#include <gtest/gtest.h>

namespace {

TEST(SquadBlows, TellWhoStrikes) {
    struct {
        const char *type, *strikes;
    } const cases[] = {{"A", "1111111111"}, {"L", "1111100000"}, {"R", "0000011111"},  {"E", "1010101010"},
                       {"O", "0101010101"}, {"I", "0010000000"}, {"IB", "0010000000"}, {"?", "0000000000"}};
    for (auto [type, strikes] : cases) {
        std::string step = std::string(R"([{"att":"P","idx":3,"mHp":70,"hp10":5,"type":")") + type + R"("}])";
        auto blows = readSquadBlows(Reply::parse(step), 100);
        ASSERT_EQ(blows.size(), 1u);
        std::string seen;
        for (bool one : blows[0].strikes) seen += one ? '1' : '0';
        EXPECT_EQ(seen, strikes) << type;
        EXPECT_EQ(blows[0].giantHp, 70);
        EXPECT_EQ(blows[0].hp.back(), 5);
    }
}

}  // namespace
