#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Database.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Model/World/FieldType.h"
#include "Classes/Model/World/Hub.h"
#include "Classes/Model/World/Monster.h"
#include "Classes/Model/World/Raid.h"
#include "tests/support/game.h"

#include <gmock/gmock.h>

namespace {

constexpr auto startPath = "raid/raid_start.php", challengePath = "raid/raid_challenge.php";
constexpr int scroll = 445, newRaid = 0;

class Raids : public GameTest {
protected:
    void SetUp() override {
        start({.drawing = false});
        becomeExperienced();
        UserStatus::getInstance()->setHealth(5 - UserStatus::getHealth());
    }

    void fight(FieldType field, int raid, int calledBy = 0) {
        if (calledBy) Screens::open({"AdventureRaidScene", 0, calledBy}, {});
        else Screens::open({"AdventureRaidScene", field, raid}, {});
        advance(3);
    }
    bool isOnMap() {
        settle();
        return Director::get().running()->firstChild()->getTag() == Hub::Worldmap;
    }
};

TEST_F(Raids, WhatIsRefusedCostsNothing) {
    ASSERT_TRUE(player::have(scroll, 15));
    struct {
        const char* name;
        FieldType field;
        int raid, calledBy;
        const char* answer;
        int energy;
    } cases[] = {
        {"met in a field", FieldType::Forest, newRaid, 0, R"({"result":0,"msg":"Not now"})", 1},
        {"called", FieldType::RaidForest, newRaid, scroll, R"({"result":0,"msg":"Not now"})", 0},
        {"challenged", FieldType::RaidForest, 3, 0, R"({"result":0,"msg":"Not now"})", 0},
        {"unreadable", FieldType::Forest, newRaid, 0, "<html>", 1},
        {"without a giant", FieldType::RaidForest, 3, 0, R"({"result":1,"process":[]})", 0},
    };
    for (auto& [name, field, raid, calledBy, answer, energy] : cases) {
        SCOPED_TRACE(name);
        int before = UserStatus::getHealth();
        server::reply(raid ? challengePath : startPath, answer);
        fight(field, raid, calledBy);
        EXPECT_EQ(server::requests(raid ? challengePath : startPath).back()["event"],
                  raid ? "" : std::to_string(calledBy));
        tap("OK");
        EXPECT_TRUE(isOnMap());
        EXPECT_EQ(UserStatus::getHealth() - before, energy);
        EXPECT_EQ(Item::getItemInfo(scroll), 15);
    }
}

TEST_F(Raids, AGiantThatIsCalledMayComeLate) {
    ASSERT_TRUE(player::have(scroll, 15));
    server::reply(startPath, {.lost = true, .once = true});
    fight(FieldType::RaidForest, newRaid, scroll);
    tap("OK");
    see("A giant appears!");
    tap("OK");
    see("raid/time_box");
    EXPECT_TRUE(isOnMap());
}

TEST_F(Raids, WhoCallsAGiantOfflineReadsWhyNoneComes) {
    ASSERT_TRUE(player::have(scroll, 15));
    server::reply("upload_data_v4.php", {.status = 503});
    fight(FieldType::RaidForest, newRaid, scroll);
    see("The connection was lost");
    tap("OK");
    tap(Point{400, 60});
    EXPECT_TRUE(isOnMap());
    EXPECT_EQ(Item::getItemInfo(scroll), 15);
}

TEST_F(Raids, EndWithTheLastBlow) {
    struct {
        const char* name;
        int raid;
        const char* blows;
        int points;
        bool isStunned;
        const char* pictures = "114";
    } cases[] = {
        {"both stand", 3, R"({"att":"C","type":"N","damage":7,"hp":93})", 0, false},
        {"its pictures are to come", 3, R"({"att":"C","type":"N","damage":7,"hp":93})", 0, false, "new"},
        {"it is beaten", 3, R"({"att":"C","type":"N2","damage":7,"hp":0})", 10200, false},
        {"the dragon falls", newRaid, R"({"att":"S","type":"C","damage":999,"hp":0})", 5200, false},
        {"it falls again", 3, R"({"att":"S","type":"N","damage":999,"hp":0})", 200, true},
    };
    for (auto& [name, raid, blows, points, isStunned, pictures] : cases) {
        SCOPED_TRACE(name);
        ASSERT_TRUE(db::exec(
            "test", "UPDATE TB_MONSTERS_NEW SET MONSTER_PHOTO_URL = ? WHERE MONSTER_NO = 114", pictures));
        server::reply(raid ? challengePath : startPath,
                      std::string(R"({"result":1,"raidno":3,"point":5,"damage":70,"active":2,)") +
                          R"("monster":{"monster_no":114,"level":9,"hp":100,"att":5,"def":5},"process":[)" +
                          blows + R"(],"raidlist":[{"raidNo":3,"monster_no":114}]})");
        fight(FieldType::RaidForest, raid);
        int full = Monster::createWithMonsterNo(114)->getHp();
        see("100/" + std::to_string(full));  // others may have hurt it already
        int before = UserStatus::getPoint();
        tap("adventure/x2_off");
        for (int i = 0; i < 2; ++i) tap(Point{400, 60});  // in the midst of the blow
        advance(10);
        EXPECT_EQ(UserStatus::getPoint() - before, points);
        EXPECT_EQ(Dragon::getVisibleDragon()->getStun() == 1, isStunned);
        EXPECT_EQ(UserStatus::getRaidDamage(3), 70);
        tap(Point{400, 60});
        EXPECT_TRUE(isOnMap());
    }
}

}  // namespace
