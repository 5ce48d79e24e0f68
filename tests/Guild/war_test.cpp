#include "Classes/Common/Screens.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/Guild.h"
#include "engine/files/settings.h"
#include "tests/support/full_table.h"
#include "tests/support/game.h"

#include <optional>

namespace {

class GuildWar : public GameTest {
protected:
    void enter() {
        start({.drawing = false});
        becomeExperienced();
        server::reply("guild/get_guardians_data.php",
                      R"({"curTime":50000,"guildList":[{"g_no":9,"g_name":"Moss","d_no":161,"hp":50}],)"
                      R"("myData":[{"g_no":7,"g_name":"Ember","d_no":160,"lv":5,"grade":2,"sTime":1}]})");
        Guild::getInstance()->no = 7;
        Guild::getInstance()->money = 12;
        Screens::open("GuildWarLobbyScene");
    }
};

// A war that is long over must not send the player away from the own guardian.
TEST_F(GuildWar, OwnGuardianCanBeRaisedAfterTheWar) {
    enter();
    tap("Details");
    advance(2);
    tap("Promotion");
    server::reply("guild/upgrade_guardians_grade.php", R"({"result":-2})");
    see("it costs 20");
    tap("OK");
    see("too few guardian pieces");
}

// A step up whose answer was lost isn't taken for the next one.
TEST_F(GuildWar, EachStepUpIsAskedForByItself) {
    constexpr auto path = "guild/upgrade_guardians_grade.php";
    server::reply(path, {.cut = true});
    enter();
    for (const char* grade : {"2", "2", "3"}) {
        server::reply("guild/get_guardians_data.php",
                      R"({"curTime":50000,"guildList":[{"g_no":9,"g_name":"Moss","d_no":161,"hp":50}],)"
                      R"("myData":[{"g_no":7,"g_name":"Ember","d_no":160,"lv":5,"sTime":1,"grade":)" +
                          std::string(grade) + "}]}");
        Screens::open("GuildWarLobbyScene");
        tap("Details");
        advance(2);
        tap("Promotion");
        tap("OK");
        see("The connection was lost");
    }
    auto asked = server::requests(path);
    ASSERT_EQ(asked.size(), 3u);
    EXPECT_EQ(asked[0]["key"], asked[1]["key"]);
    EXPECT_NE(asked[1]["key"], asked[2]["key"]);
}

// The enemy's guardian is as weak as the war has left it, and as strong as ever when the time is over.
TEST_F(GuildWar, EnemyIsShownAsItIsNow) {
    enter();
    server::reply("guild/get_guardians_data.php",
                  R"({"curTime":50000,"guildList":[{"g_no":9,"g_name":"Moss","d_no":161,"hp":5000}],)"
                  R"("myData":[{"g_no":7,"g_name":"Ember","d_no":160,"sTime":28420,"enemy_hp":1203}],)"
                  R"("enemyData":[{"g_no":9,"g_name":"Moss","d_no":161,"hp":5000}],)"
                  R"("logList":[{"g_no":9,"g_name":"Moss","type":"att","d_no":161,"hp":5000}]})");
    Screens::open("GuildWarLobbyScene");
    see("Lost to Moss");
    tap("guild/guild_bt_find");
    see("1,203");
    back();
    advance(25);
    size_t asked = server::requests("guild/get_guardians_data.php").size();
    tap("To battle!");
    advance(1);
    EXPECT_EQ(server::requests("guild/get_guardians_data.php").size(), asked + 1);
    gone("1,203");
}

TEST_F(GuildWar, EachFightHasAWayOut) {
    constexpr const char* fight = "guild/guild_fight.php";
    struct {
        const char *reply, *told;
        int money;
        bool isFull = false;
    } const cases[] = {
        {"{}", "Nothing was used up", 12, true},
        {R"({"process":[]})", "can't be attacked right now", 12},
        {R"({"process":[{"att":"D","type":"I","idx":1,"mHp":9,"hp1":5}]})", "held its ground", 6},
        {R"({"ruby":40,"point":500,"process":[{"att":"P","type":"A","mHp":0,"hp1":5}]})", "Victory!", 40},
    };
    enter();
    settings::set("keys", 1);
    size_t eggs = Item::getAbleList().size();
    for (auto& [reply, told, money, isFull] : cases) {
        server::reply(fight, reply);
        tap("To battle!");
        advance(1);
        tap("To battle!");
        tap("OK");
        advance(2);
        for (float x : {105, 315, 525, 735}) tap({x, 240});
        drag({780, 240}, {10, 240});
        tap({400, 240});
        std::optional<FullTable> exchanges;
        if (isFull) exchanges.emplace("TB_EXCHANGES");
        tap("language/bt_tag_start");
        advance(8);
        see(told);
        EXPECT_EQ(Guild::getInstance()->money, money) << reply;
        tap("OK");
        if (isFull) tap({400, 240});
        see("Details");
    }
    EXPECT_EQ(Item::getAbleList().size(), eggs) << "no egg was named";
}

}  // namespace
