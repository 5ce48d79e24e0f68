#include "Classes/Model/Player/UserStatus.h"
#include "tests/support/sample_world.h"

namespace {

class Offers : public SampleWorld {};

TEST_F(Offers, BringTheirDiamondsOnce) {
    int diamonds = UserStatus::getCash();
    EXPECT_TRUE(UserStatus::claimOffer(2, 5));
    EXPECT_FALSE(UserStatus::claimOffer(2, 5));
    EXPECT_EQ(UserStatus::getCash(), diamonds + 5);
}

}  // namespace
