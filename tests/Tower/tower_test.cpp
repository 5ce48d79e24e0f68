#include "Classes/Common/Items/ChestDraw.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Database.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Model/World/Monster.h"
#include "Classes/Session/Exchange.h"
#include "Classes/Tower/TowerManager.h"
#include "desktop/look.h"
#include "engine/base/random.h"
#include "tests/support/full_table.h"
#include "tests/support/game.h"
#include "tests/support/sample_world.h"

#include <algorithm>
#include <gmock/gmock.h>

namespace {

using testing::IsEmpty;

// --- rules ------------------------------------------------------------------------------------------------

class TowerRules : public SampleWorld {
protected:
    void SetUp() override {
        SampleWorld::SetUp();
        TowerManager::removeTowerManager();
    }
    static TowerManager& tower() { return *TowerManager::getInstance(); }
    static void hear(const std::string& beaten) {
        tower().hear(Reply::parse(R"({"cLevel":1,"mNos":[)" + beaten + "]}"));
    }
};

TEST_F(TowerRules, KnightsAndPriestsHelpEachOther) {
    struct {
        int floor, monster;
        const char* beaten;
        bool isSplashed;
        int hp, att, def;  // percent
    } const cases[] = {
        {2, 136, "", false, 350, 350, 350},    {2, 136, "146,147,148,149,150,999", false, 100, 100, 100},
        {2, 137, "", false, 300, 300, 300},    {2, 137, "", true, 100, 100, 100},
        {2, 149, "152", false, 200, 200, 200}, {2, 149, "153", false, 100, 100, 100},
        {3, 155, "", false, 100, 100, 100},    {4, 159, "", false, 100, 150, 75},
        {4, 159, "", true, 100, 100, 100},
    };
    for (const auto& c : cases) {
        hear(c.beaten);
        tower().setFloorDict(c.floor);
        tower().monster = c.monster;
        if (c.isSplashed) tower().splash();
        Ref<Monster> plain = Monster::createWithMonsterNo(tower().monster),
                     who = Monster::createWithMonsterNo(tower().monster);
        tower().setMonsterStat(*who);
        EXPECT_EQ(who->getHp(), plain->getHp() * c.hp / 100) << c.monster << " " << c.beaten;
        EXPECT_EQ(who->getAtt(), plain->getAtt() * c.att / 100) << c.monster;
        EXPECT_EQ(who->getDef(), plain->getDef() * c.def / 100) << c.monster;
    }
}

TEST_F(TowerRules, TheSecondFloorBeginsAgainOnceAllAreBeaten) {
    for (auto [beaten, isOneLeft] : {std::pair{"136,137,146,147,148,149,150,151,152,153", true},
                                     {"136,137,146,147,148,149,150,151,152,153,154", false}}) {
        hear(beaten);
        for (int i = 0; i < 20; ++i) {
            tower().setFloorDict(2);
            EXPECT_EQ(isOneLeft, tower().monster == 154) << "drawn " << i;
            if (!isOneLeft && tower().monster != 154) break;
        }
    }
}

TEST_F(TowerRules, ADragonCarriesTwoSpellsAtMost) {
    ASSERT_TRUE(Dragon::addDragon(3));
    int tag = Dragon::getMyDragons().front()->getTag();
    struct {
        const char* spell;
        bool holds;
        const char *first, *second;
    } const cases[] = {
        {"R", true, "R", "N"}, {"R", false, "R", "N"}, {"G", true, "R", "G"}, {"B", false, "R", "G"}};
    for (auto [spell, holds, first, second] : cases) {
        EXPECT_EQ(putSpell(*Dragon::getMyDragonByTag(tag), spell), holds) << spell;
        EXPECT_EQ(Dragon::getMyDragonByTag(tag)->getMagic(1), first);
        EXPECT_EQ(Dragon::getMyDragonByTag(tag)->getMagic(2), second);
    }
}

// --- a visit ----------------------------------------------------------------------------------------------

class TowerVisit : public GameTest {
protected:
    void SetUp() override {
        start({.drawing = false});
        becomeExperienced();
        diamonds = UserStatus::getCash();
    }
    void chooseFor(int floor) {
        Screens::open({"TowerFloorScene", floor});
        advance(1);
        floorScene = Director::get().running();
        while (!isSeen("language/bt_tag_start") && !isSeen("colosseum/tag_dragon_select_bg")) {
            if (isSeen("tower/sky_top_nameback")) return chooseFor(floor);  // an empty room
            goOn();
        }
    }
    void climb(int floor, const std::string& fight) {
        server::reply("tower/join_floor.php", fight);
        chooseFor(floor);
        tap("Rillwyrm");
        tap("Sunmoth");
        EXPECT_THAT(look::outside(), IsEmpty());
        tap("language/bt_tag_start");
        settle();
        EXPECT_THAT(look::overlaps(), IsEmpty());
        tap("language/bt_fight");
        settle(30);
    }
    void goOn() {
        tap(Point{400, 60});
        tap(Point{400, 60});
        settle();
    }
    void returnToLobby() {
        for (int i = 0; i < 12 && Director::get().running() == floorScene; ++i) goOn();
        see("tower/sky_top_nameback");
        Dragon::updateStunAllOff();
    }

    Ref<Scene> floorScene;
    int diamonds = 0;
};

constexpr auto won =
    R"({"rs":1,"process":[{"att":"P","attDragon":1,"type":"C1","hp":300,"hp2":200,"hp3":100,"hp4":0}]})";
constexpr auto lost = R"({"rs":1,"process":[{"att":"D4","type":"C2","hp":0,"hp2":0,"hp3":0,"hp4":900}]})";
TEST_F(TowerVisit, ACuredDragonJoins) {
    for (Dragon* dragon : Dragon::getMyDragons())
        if (dragon->getName() == "Rillwyrm") dragon->updateDStun(1);
    chooseFor(1);
    tap("Rillwyrm");
    see("is hurt. Use the cure?");
    tap("OK");
    settle();
    tap("Rillwyrm");
    EXPECT_FALSE(isSeen("is hurt. Use the cure?"));
    tap("Sunmoth");
    see("language/bt_tag_start");
}

constexpr auto undecided =
    R"({"rs":1,"process":[{"att":"P","attDragon":1,"type":"N","hp":9,"hp2":9,"hp3":9,"hp4":9}]})";

TEST_F(TowerVisit, TheFallenGetUpOnceForDiamonds) {
    climb(3, lost);
    see("All three have fallen!");
    server::reply("upload_data_v4.php", {.status = 500});
    tap("OK");
    settle();
    tap("OK");  // of the message
    see("All three have fallen!");
    EXPECT_EQ(UserStatus::getCash(), diamonds);
    server::reply("upload_data_v4.php", R"({"r":1})");
    for (const server::Reply& noFight : {server::Reply{.lost = true}, {R"({"rs":0})"}, {"?"}}) {
        server::reply("tower/join_floor.php", noFight);
        tap("OK");
        settle();
        tap("OK");  // of the message
        see("All three have fallen!");
        EXPECT_EQ(UserStatus::getCash(), diamonds) << "no fight, so nothing is owed";
    }
    server::reply("tower/join_floor.php", lost);
    tap("OK");
    settle(30);
    EXPECT_EQ(UserStatus::getCash(), diamonds - 3);
    gone("All three have fallen!");
    returnToLobby();

    climb(3, lost);
    tap("Cancel");
    settle();
    auto dragons = Dragon::getMyDragons();
    EXPECT_EQ(std::ranges::count_if(dragons, [](Dragon* one) { return one->getStun(); }), 3);
    returnToLobby();
}

// Also when the server hears of both only later.
TEST_F(TowerVisit, TwoVictoriesOverTheSameBearAreTwo) {
    constexpr auto path = "tower/floor_defeat.php";
    server::reply(path, {.cut = true});
    for (int i = 0; i < 2; ++i) {
        climb(4, won);
        returnToLobby();
    }
    server::reply(path, R"({"clear":0})");
    size_t before = server::requests(path).size();
    Exchange::settle();
    settle();
    EXPECT_EQ(server::requests(path).size(), before + 2);
}

TEST_F(TowerVisit, NobodyIsLeftWaiting) {
    struct {
        const char *fight, *report;
    } const cases[] = {{R"({"rs":0})", "{}"}, {"?", "{}"}, {undecided, "{}"}, {won, "?"}};
    for (auto [fight, report] : cases) {
        SCOPED_TRACE(fight);
        server::reply("tower/floor_defeat.php", report);
        climb(3, fight);
        for (int i = 0; i < 3 && isSeen("OK"); ++i) {
            tap(isSeen("Cancel") ? "Cancel" : "OK");
            settle();
        }
        returnToLobby();
    }
}

TEST_F(TowerVisit, ANewBeginningIsAskedForOnce) {
    for (const char* path : {"tower/checkMonsterStat.php", "tower/resetTower.php"})
        server::reply(path, R"({"cLevel":0,"resetTime":5,"now":9})");
    Screens::open("TowerLobbyScene");
    advance(20);
    EXPECT_EQ(server::requests("tower/resetTower.php").size(), 1u);
}

TEST_F(TowerVisit, WhoHasClimbedItAllReadsWhenItOpensAgain) {
    for (const char* cleared : {"5", "2147483647"}) {
        server::reply("tower/checkMonsterStat.php",
                      R"({"resetTime":900,"now":5,"cLevel":)" + std::string(cleared) + "}");
        Screens::open("TowerLobbyScene");
        see(text("towerOpensIn"));
    }
}

TEST_F(TowerVisit, ANewBeginningIsPaidOnceAndComesFirst) {
    Screens::open("TowerLobbyScene");
    server::reply("tower/resetTower.php", {.cut = true});
    tap("tower/sky_reset_bt");
    tap("OK");
    see("Paid.");
    tap("OK");
    see("language/name_sky3");
    Screens::open("TowerLobbyScene");
    see("Paid.");
    tap("OK");
    see("language/name_sky3");
    server::reply("tower/resetTower.php", "{}");
    Screens::open("TowerLobbyScene");
    see("tower/sky_reset_bt");
    EXPECT_EQ(UserStatus::getCash(), diamonds - TowerManager::resetPrice);
}

TEST_F(TowerVisit, WithoutRoomForAPrizeTheWayGoesOnWithoutChests) {
    FullTable exchanges("TB_EXCHANGES");
    bool hasGoneOn = false;
    ChestDraw::create(Chests::Tower, [&] {
        hasGoneOn = true;
    })->show(Director::get().running()->firstChild());
    tap("OK");
    EXPECT_TRUE(waitFor([&] { return hasGoneOn; }));
    gone("language/tower_reward");
}

// They are the server's, and the player has paid for them.
TEST_F(TowerVisit, RubiesThatComeLateAreNamed) {
    ASSERT_TRUE(db::script("INSERT INTO TB_EXCHANGES (KEY, NAME, FORM, PRICE, REASON) "
                           "VALUES ('1', 'chest', '{\"amount\":\"15\",\"type\":\"3\"}', '|dia 0 10|', '')"));
    Exchange::settle();
    see("15 rubies");
}

TEST_F(TowerVisit, ChestsGiveNothingTwiceAndNothingForNothing) {
    Screens::openWindow("ChestDraw");
    server::reply("tower/updateReward.php", {.status = 500});
    tap(Point{400, 230});
    settle();
    tap("OK");
    see("common/exit_3");
    constexpr int coin = 401;
    int before = Item::getItemInfo(coin);
    server::reply("tower/updateReward.php", "{}");
    tap(Point{400, 230});
    gone("common/exit_3");
    settle();
    see("Try again");
    server::reply("tower/updateReward.php", {.status = 500});
    tap("Try again");
    tap("OK");
    settle();
    EXPECT_EQ(UserStatus::getCash(), diamonds - 10);
    see("Paid.");
    tap("OK");
    gone("Try again");
    tap("common/exit_3");
    settle();
    gone("common/exit_3");
    EXPECT_GE(Item::getItemInfo(coin), before);
    EXPECT_EQ(server::requests("tower/updateReward.php").size(), 3u);
}

}  // namespace
