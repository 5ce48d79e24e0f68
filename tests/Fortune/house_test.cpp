#include "Classes/Common/Screens.h"
#include "Classes/Fortune/Cure.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Dragon/DragonBook.h"
#include "Classes/Model/Item/Card.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/UserStatus.h"
#include "desktop/player.h"
#include "server/server.h"
#include "tests/support/game.h"

#include <gmock/gmock.h>

namespace {

// Somebody in the fortune teller's house, with all stories told.
class FortuneHouse : public GameTest {
protected:
    void SetUp() override {
        start({.drawing = false});
        becomeExperienced();
    }
    void enter(std::string_view service) {
        Screens::open("FortuneScene");
        settle();
        tap(service);
        settle();
    }
    // Of a slot's list.
    void choose(Point slot, std::string_view thing) {
        tap(slot);
        settle();
        tap(thing);
        settle();
    }
};

TEST_F(FortuneHouse, EggsGemsAndCardsBecomeSomethingElse) {
    for (int egg : {21, 22, 19}) ASSERT_NE(updateEgg(egg, 1), EggFailed);
    auto nameOf = [](int dragon) { return Dragon::getDragon(dragon)->getName(); };
    enter("fortune/bt_egg_combine");
    choose({400, 330}, nameOf(21));
    choose({262, 176}, nameOf(19));
    choose({538, 176}, nameOf(22));
    tap("Combine");
    back();  // too late
    see("That is the secret of " + nameOf(1));
    EXPECT_EQ(Item::getMyItemEggCnt(1), 1);

    ASSERT_TRUE(player::have(5, 2) && player::setGold(499));
    enter("fortune/bt_enchant");
    choose({204, 301}, "Tiny ruby");
    choose({421, 301}, "Tiny ruby");
    see("Chance: 50%");
    tap("Enchant");
    see("You don't have enough gold");
    tap("OK");
    ASSERT_TRUE(player::setGold(500));
    tap("Enchant");
    see("fortune/result_box");
    EXPECT_EQ(UserStatus::getMoney(), 0);

    size_t cards = Card::getUserCards().size();
    enter("fortune/bt_card_combine");
    tap({204, 251});
    settle();
    tap({110, 380});
    settle();
    tap("Combine");
    see("You got");
    EXPECT_EQ(Card::getUserCards().size(), cards - 3);
}

TEST_F(FortuneHouse, ADrinkWithoutMaterialSaysWhatItNeeds) {
    ASSERT_TRUE(player::have(199, 1));
    enter("fortune/bt_enchant");
    choose({204, 301}, "Big wing drink");
    tap({421, 301});
    see("Coal crumb");
}

TEST_F(FortuneHouse, TheCardsWaitForTheStory) {
    for (int chapter : {18, 20}) {
        ASSERT_TRUE(player::tell("zureziz", chapter));
        enter("fortune/bt_card_combine");
        EXPECT_EQ(isSeen("The cards keep silent"), chapter == 18);
    }
}

TEST_F(FortuneHouse, AHurtDragonGoesToBedForAnHour) {
    Ref<Dragon> dragon = Dragon::getMyDragons().front();
    dragon->updateDStun(1);
    constexpr Point bed{187, 258};
    ASSERT_TRUE(player::setGold(cure::price - 1));
    enter("fortune/bt_heal");
    tap(bed);
    see("You don't have enough gold");
    tap("OK");
    ASSERT_TRUE(player::setGold(cure::price));
    settle();
    tap(bed);
    see("language/heal_dragon_heal");
    advance(3601);
    gone("language/heal_dragon_heal");
    EXPECT_FALSE(Dragon::getMyDragons().front()->getStun());
}

TEST_F(FortuneHouse, ACodeIsTypedAndItsPrizeTaken) {
    enter("Codes");
    auto enterCode = [this](const std::string& code) {
        tap({210, 141});
        for (size_t i = 0; i < code.size(); i += 4) type(code.substr(i, 4));
        tap("OK");
    };
    enterCode("NOSUCHCODEATALL9");
    see("There is no such code");
    tap("OK");
    enter("fortune/bt_code");
    int before = UserStatus::getMoney();
    enterCode("GOLDFORTHEHARVST");
    see("20,000 gold");
    ASSERT_TRUE(Card::insertCardCode("GOLD-FORT-HEHA-RVST"));
    server::reply("card_code_success_v2.php", {.lost = true, .once = true});
    tap("Agree");
    tap("OK");
    EXPECT_EQ(UserStatus::getMoney(), before);
    EXPECT_EQ(Card::getCardCodes().size(), 1u);
    EXPECT_THAT(server::requests("upload_data_v4.php").back()["DATA"], testing::HasSubstr("card code"))
        << "another phone would go on with it";
    tap("Agree");
    see("You got 20,000 gold");
    EXPECT_EQ(UserStatus::getMoney(), before + 20000);
    EXPECT_TRUE(Card::getCardCodes().empty());
    tap("OK");
    enter("fortune/bt_code");
    enterCode("GOLDFORTHEHARVST");
    see("already");
    tap("OK");
    back();
    enter("fortune/bt_code");

    // Who gives up after a lost answer has the prize before that code is tried again.
    enterCode("THREEDIAMONDSHER");
    server::reply("card_code_success_v2.php", {.lost = true, .once = true});
    tap("Agree");
    tap("OK");
    tap("Cancel");
    enter("fortune/bt_code");
    see("You got 3 diamonds");
}

TEST_F(FortuneHouse, TheMachineRunsUntilItIsStopped) {
    ASSERT_TRUE(player::setGold(9999));
    enter("fortune/bt_roulette");
    constexpr Point more{748, 285};
    for (int i = 0; i < 6; ++i) tap(more);
    see("10,000");
    tap("fortune/slot_bt_start");
    see("You don't have enough gold");
    tap("OK");
    ASSERT_TRUE(player::setGold(10000));
    tap("fortune/slot_bt_start");
    back();
    tap("fortune/slot_bt_stop");
    see("fortune/slot_bt_start");
    EXPECT_EQ(UserStatus::getMoney(), 0);

    constexpr int enough = 400;
    ASSERT_TRUE(player::setGold(enough * 10000));
    for (int spins = 0; spins < enough && !isSeen("You got"); ++spins) {
        tap("fortune/slot_bt_start");
        tap("fortune/slot_bt_stop");
        see("fortune/slot_bt_start");
    }
    see("x5!");
    back();
    gone("fortune/slot_1");
}

}  // namespace
