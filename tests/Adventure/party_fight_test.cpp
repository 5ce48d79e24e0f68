#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Item/Card.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/GiftPoint.h"
#include "Classes/Model/Player/UserStatus.h"
#include "desktop/look.h"
#include "engine/base/text.h"
#include "tests/support/game.h"

#include <gmock/gmock.h>

namespace {

// The fight with the first darkness, as the server tells it.
class PartyFights : public GameTest {
protected:
    void SetUp() override {
        start({.drawing = false});
        becomeExperienced();
    }

    static void serverSays(const std::string& steps, const std::string& reward,
                           const char* path = "zureziz/join_zureziz.php") {
        server::reply(path, R"({"process":[)" + steps + "]," + reward + "}");
    }

    void begin(ScreenName fight = "ZurezizFightScene", const char* mode = "language/dark_nomal") {
        UserStatus::updatePortalOpen(1);
        Screens::open(fight, {});
        advance(0.1);
        scene = Director::get().running();
        goOn();
        EXPECT_FALSE(isSeen("language/bt_tag_start"));
        tap(Point{110, 250});
        tap(Point{320, 250});
        EXPECT_THAT(look::outside(), testing::IsEmpty());
        tap("language/bt_tag_start");
        settle();
        EXPECT_THAT(look::overlaps(), testing::IsEmpty());
        tap(mode);
        settle(20);
    }
    // One tap ends what is being written, the next goes on.
    void goOn() {
        tap(Point{400, 60});
        tap(Point{400, 60});
        settle();
    }
    bool isOver() const { return Director::get().running() != scene; }
    void playToTheEnd() {
        for (int i = 0; i < 12 && !isOver(); ++i) {
            if (isSeen(text("ok"))) tap(text("ok"));
            goOn();
        }
        EXPECT_TRUE(isOver());
    }
    static int cards(int no) {
        for (auto& card : Card::getUserCards())
            if (card->no == no) return card->count;
        return 0;
    }

    Ref<Scene> scene;
};

constexpr auto nearlyBeaten = R"({"att":"P","attDragon":1,"type":"C1","damage":2521,"hp":1079})";

TEST_F(PartyFights, OnlyTheSecondHalfsRewardStays) {
    constexpr int egg = 5, card = 12;
    int eggs = Item::getMyItemEggCnt(egg), before = cards(card);
    serverSays(nearlyBeaten, R"("rewardType":"EGG","rewardNo":5,"rewardAmount":2)");
    begin();
    see("language/bt_battle_start");
    EXPECT_EQ(Item::getMyItemEggCnt(egg), eggs);
    EXPECT_EQ(UserStatus::getPortalOpen(), 0);

    // Neither an impatient player nor a lost connection drops what is left.
    back();
    gone("common/exit_3");
    server::reply("zureziz/join_zureziz.php", server::Reply{.cut = true});
    tap("language/bt_battle_start");
    settle();
    tap(text("cancel"));
    settle();
    serverSays(R"({"att":"P","attDragon":2,"type":"D","damage":1079,"hp":0})",
               R"("rewardType":"card","rewardNo":12,"rewardAmount":3)");
    tap("language/bt_battle_start");
    settle(20);
    playToTheEnd();
    EXPECT_EQ(cards(card), before + 1);
}

TEST_F(PartyFights, ThereIsAlwaysAWayBack) {
    struct {
        std::string steps;
        bool isStunned;
    } cases[] = {
        {R"({"att":"D4","type":"C2M2","damage":9999,"hp":0,"hp2":0,"hp3":0})", true},
        {R"({"att":"P","attDragon":1,"type":"N","damage":1,"hp":3599})", false},  // and no more
        {"", false},
    };
    for (auto& [steps, isStunned] : cases) {
        SCOPED_TRACE(steps);
        serverSays(steps, R"("rewardType":"ETC","rewardNo":17,"rewardAmount":1)");
        begin();
        EXPECT_EQ(Dragon::getVisibleDragon()->getStun(), isStunned);
        playToTheEnd();
        Dragon::updateStunAllOff();
    }
}

TEST_F(PartyFights, TeachEveryWinnerAndNoLoser) {
    constexpr int forDiamond = 1;
    constexpr auto won = R"({"att":"P","attDragon":1,"type":"C1","damage":4200,"hp":0})",
                   lost = R"({"att":"D4","type":"C2M2","damage":9999,"hp":0,"hp2":0,"hp3":0})";
    for (auto [steps, item] : {std::pair{won, 17}, {won, 98765}, {lost, 17}}) {
        ASSERT_TRUE(player::setDiamonds(1));
        serverSays(steps, format(R"("rewardType":"ETC","rewardNo":%d,"rewardAmount":1)", item),
                   "darov/join_ruzevi2.php");
        int gold = UserStatus::getMoney();
        begin({"RUzeviFightScene", forDiamond}, "adventure/g_nomal");
        playToTheEnd();
        EXPECT_EQ(UserStatus::getMoney() > gold, steps == won) << item;
        Dragon::updateStunAllOff();
    }
}

TEST_F(PartyFights, OtherBotsCostMoreEachTimeThatTheServerCounts) {
    server::reply("zureziz/friend_list_party_random.php", R"({"randDragon":[],"refreshCnt":2})");
    Screens::open("ZurezizFightScene", {});
    advance(0.1);
    goOn();
    tap("darov/bt_reflash");
    see("40,000");
}

TEST_F(PartyFights, AskAgainForCompanionsWhoseListWasLost) {
    server::reply("zureziz/friend_list_party.php", {.cut = true, .once = true});
    Screens::open("ZurezizFightScene", {});
    advance(0.1);
    goOn();
    see("connection was lost");
    tap("OK");
    see("darov/bt_reflash");
}

TEST_F(PartyFights, TheQueensDiamondGoesWithTheFirstAnswer) {
    constexpr auto path = "darov/join_ruzevi2.php",
                   reward = R"("rewardType":"ETC","rewardNo":422,"rewardAmount":7)";  // maple leaves
    constexpr int forDiamond = 1;
    ASSERT_TRUE(player::setDiamonds(2));
    serverSays("", reward, path);
    begin({"RUzeviFightScene", forDiamond}, "adventure/g_nomal");
    playToTheEnd();
    EXPECT_EQ(UserStatus::getCash(), 2);

    serverSays(R"({"att":"P","attDragon":1,"type":"C1","damage":2960,"hp":1240})", reward, path);
    begin({"RUzeviFightScene", forDiamond}, "adventure/g_nomal");
    EXPECT_EQ(UserStatus::getCash(), 1);
    serverSays(R"({"att":"P","attDragon":2,"type":"D","damage":1240,"hp":0})", reward, path);
    tap("language/bt_battle_start");
    settle(20);
    playToTheEnd();
    EXPECT_EQ(UserStatus::getCash(), 1);
    EXPECT_EQ(GiftPoint::getMapleCount(), 7);
}

}  // namespace
