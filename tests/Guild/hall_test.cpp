#include "Classes/Common/Screens.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/Guild.h"
#include "Classes/Model/Player/UserStatus.h"
#include "desktop/player.h"
#include "tests/support/game.h"

namespace {

constexpr int waterStone = 12;

class GuildHall : public GameTest {
protected:
    void enter(const char* button) {
        start({.drawing = false});
        giveDragon(3);
        ASSERT_TRUE(player::setDiamonds(100) && player::have(waterStone, 7));
        server::reply("guild/guild_status.php",
                      R"({"rs":1,"status":1,"guild_no":7,"guild_name":"Ember","guild_member":4,)"
                      R"("guild_level":9,"guild_point":38200,"rank":2,"myGrade":3,"money":900})");
        Screens::open("GuildMainScene");
        tap("Guild hall");
        tap(button);
        advance(1);
    }
    static size_t asked(const char* path) { return server::requests(path).size(); }
};

constexpr auto manage = "guild/mission_manage.php", change = "guild/mission_complete_abandon.php",
               check = "guild/checkMission.php";

// The device's clock may be ahead: the wait is over when the server says so.
TEST_F(GuildHall, MissionsComeWhenTheServerSaysSo) {
    server::reply(manage, R"({"missionList":[{"r_no":1,"type":"A","typeNo":1,"maxCnt":2,"clear":1,"time":5},)"
                          R"({"r_no":2,"type":"M","typeNo":1,"maxCnt":2,"clear":1,"time":4000000000}]})");
    server::reply(check, R"({"rs":0})");
    enter("guild/menu_01");
    advance(20);
    EXPECT_EQ(asked(check), 2u);
    gone("OK");
    server::reply(check, R"({"rs":1})");
    server::reply(change, R"({"missionList":[{"r_no":3,"type":"A","typeNo":2,"maxCnt":1,"level":1}]})");
    advance(20);
    tap("guild/mission_txt2");
    see("Beach");
    back();
    EXPECT_EQ(asked(check), 3u);

    // Somebody else has made the wait shorter meanwhile: the missions are asked for anew.
    server::reply(manage, R"({"missionList":[{"r_no":2,"type":"M","clear":1,"time":4000000000}]})");
    for (auto [reply, left] : {std::pair{R"({"refused":1})", 100}, std::pair{R"({"type":""})", 99}}) {
        server::reply(change, reply);
        tap("guild/mission_success");
        tap("OK");
        advance(1);
        EXPECT_EQ(UserStatus::getCash(), left) << reply;
        if (left == 100) tap("OK");
    }
    EXPECT_EQ(asked(manage), 2u);
}

TEST_F(GuildHall, WhoIsNoMemberAnyMoreIsLedOut) {
    server::reply(manage, R"({"rs":0})");
    server::reply("guild/guild_member_data.php", R"({"members":[]})");
    enter("guild/menu_01");
    for (const char* next : {"guild/menu_05", ""}) {
        see("Something has changed");
        tap("OK");
        if (*next) tap("Guild hall"), tap(next);
    }
    see("Guild hall");
}

TEST_F(GuildHall, OnlyTheFirstExplorationCounts) {
    server::reply(manage,
                  R"({"missionList":[{"r_no":1,"type":"A","typeNo":1,"curCnt":1,"maxCnt":1,"ruby":30},)"
                  R"({"r_no":2,"type":"A","typeNo":2,"maxCnt":3,"ruby":60}]})");
    enter("guild/menu_01");
    tap("guild/mission_txt2");
    see("x30");
    see("Complete");
}

TEST_F(GuildHall, MissionTakesWhatWasCollectedOnlyWhenItIsDone) {
    server::reply(manage, R"({"missionList":[{"r_no":1,"type":"I","typeNo":12,"maxCnt":5,"ruby":10}]})");
    enter("guild/menu_01");
    tap("guild/mission_txt2");  // the server has none of these
    gone("Give up");
    back();
    for (auto [reply, left] : {std::pair{R"({"type":""})", 7}, std::pair{R"({"type":"I","ruby":10})", 2}}) {
        server::reply(change, reply);
        tap("guild/mission_txt1");
        see("5/5");
        tap("Complete");
        tap("OK");
        advance(1);
        EXPECT_EQ(Item::getItemInfo(waterStone), left) << reply;
        if (left != 7) break;
        see("Something has changed");  // another member was quicker
        tap("OK");
        gone("Complete");
        EXPECT_EQ(asked(manage), 2u);
    }
    EXPECT_EQ(Guild::getInstance()->money, 910);
}

TEST_F(GuildHall, ShopGivesWhatItIsPaidFor) {
    enter("guild/menu_02");
    struct {
        const char *good, *reply;
        float scroll;
        int money, diamonds, eggs;
    } const cases[] = {{"Flagwyrm egg", R"({"money":890,"rs":-1})", 100, 890, 100, 0},
                       {"Flagwyrm egg", R"({"rs":1})", 0, 90, 100, 1},
                       {"100 rubies", R"({"rs":1,"ruby":100})", -100, 190, 90, 1}};
    constexpr int flagwyrm = 211;
    for (auto& [good, reply, scroll, money, diamonds, eggs] : cases) {
        server::reply("guild/buy_item.php", reply);
        if (scroll) drag({550, 200 - scroll}, {550, 200 + scroll});
        if (!isSeen("language/bt_buy")) tap(good);
        tap("language/bt_buy");
        advance(1);
        if (std::string_view(reply).ends_with("-1}")) tap("OK");
        EXPECT_EQ(Guild::getInstance()->money, money) << good;
        EXPECT_EQ(UserStatus::getCash(), diamonds) << good;
        EXPECT_EQ(Item::getMyItemEggCnt(flagwyrm), eggs) << good;
    }
}

TEST_F(GuildHall, StorehouseAndInventoryAgree) {
    constexpr auto path = "guild/storage_info.php";
    const char* shelves = R"({"rs":1,"itemList":[{"item_no":12,"item_count":4,"type":"ETC","tag":8}]})";
    server::reply(path, shelves);
    enter("guild/menu_04");
    struct {
        const char *way, *reply, *told;
        int stones, money;
    } const cases[] = {
        {"in", R"({"rs":0,"rs2":1})", "Every shelf is taken", 7, 900},
        {"in", R"({"rs":1,"msg":"The keeper sleeps."})", "The keeper sleeps.", 7, 900},
        {"in", R"({"rs":7})", "That didn't work", 7, 900},
        {"in", "<html>", "We'll go on as soon as", 6, 900},
        {"in", R"({"rs":2})", "on the shelf now", 5, 899},
        {"out", R"({"rs":3,"result":1})", "Somebody was quicker", 5, 899},
        {"out", R"({"rs":3,"result":0,"item_no":12})", "Water stone is yours", 6, 898},
        {"out", R"({"rs":1,"msg":"No rubies left.","money":0})", "No rubies left.", 6, 0},
    };
    std::string tab = "out";
    for (auto& [way, reply, told, stones, money] : cases) {
        if (tab != way) tap("guild/warehouse_" + (tab = way));
        advance(1);
        if (!isSeen("guild/warehouse_bt_" + tab)) tap({375, 280});
        server::reply(path, {.body = reply, .once = true});
        tap("guild/warehouse_bt_" + tab);
        see(told);
        tap("OK");
        EXPECT_EQ(Item::getItemInfo(waterStone), stones) << reply;
        EXPECT_EQ(Guild::getInstance()->money, money) << reply;
    }
}

TEST_F(GuildHall, BoardLeadsToItsTenthPage) {
    constexpr auto path = "guild/load_board.php";
    server::reply(path, R"({"rs":1,"boardList":[{"r_no":1,"title":"Hi","name":"Tom"}],"count":73})");
    enter("guild/menu_03");
    gone("10");
    constexpr Point next{738, 49}, back{376, 49};
    for (Point arrow : {next, next, back, next}) tap(arrow);
    tap("10");
    EXPECT_EQ(server::requests(path).back()["page"], "9");
    EXPECT_EQ(asked(path), 2u);
}

TEST_F(GuildHall, RefusedPostStaysToBeSentAgain) {
    constexpr auto path = "guild/load_board.php";
    server::reply(path, R"({"rs":1,"boardList":[],"count":0})");
    enter("guild/menu_03");
    tap("guild/guild_board_write");
    tap("Up to 15 characters");
    type("A & B\n");
    tap({400, 200});
    type("50%");
    for (auto [reply, told] :
         {std::pair{R"({"rs":7})", "That didn't work"}, std::pair{R"({"rs":0})", "is on the board"}}) {
        server::reply(path, reply);
        tap("Post");
        tap("OK");
        see(told);
        EXPECT_EQ(server::requests(path).back()["title"], "A & B");
        EXPECT_EQ(server::requests(path).back()["msg"], "50%");
        tap("OK");
    }
    advance(1);
    gone("Post");
}

}  // namespace
