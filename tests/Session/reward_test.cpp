#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/DBManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Item/Card.h"
#include "Classes/Model/Item/Inventory.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Session/InAppPurchase.h"
#include "Classes/Session/MasterData.h"
#include "Classes/Session/RewardList.h"
#include "engine/base/text.h"
#include "engine/files/files.h"
#include "engine/files/settings.h"
#include "engine/java/java.h"
#include "engine/scene/scene.h"
#include "server/server.h"
#include "tests/support/game.h"

#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>
#include <map>
#include <unistd.h>

// What is surely on the disk: files as they were when they were last synced.
static std::map<std::string, std::string> synced;

static int sync(int file) {
    char path[4096] = "";
    (void)!readlink(format("/proc/self/fd/%d", file).c_str(), path, sizeof path - 1);
    synced[path] = files::read(path).value_or("");
    return 0;
}
extern "C" int fsync(int file) { return sync(file); }
extern "C" int fdatasync(int file) { return sync(file); }

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

constexpr RewardReasons reasons{"gift", "diamond gift", "gold gift"};

class Rewards : public GameTest {
protected:
    void SetUp() override {
        server::reply("data_set_v2.php", "");
        server::reply("upload_data_v4.php", R"({"r":1})");
        start({.drawing = false});
        Director::get().replace(Scene::create());  // the title would hand them out itself
        advance(0.1);
        ASSERT_TRUE(DBManager::getInstance());
        ASSERT_TRUE(DBManager::setUserNoAndUserID(7, "Mina"));
        GameManager::getInstance()->setUserNo(7);
        ASSERT_TRUE(Item::updateItemDataSet(Reply::parse(R"([
            {"ITEM_NO":1,"ITEM_NAME":"Apple","TYPE":"EW"}, {"ITEM_NO":2,"ITEM_NAME":"Ruby","TYPE":"G"},
            {"ITEM_NO":3,"ITEM_NAME":"Ring","TYPE":"I"}, {"ITEM_NO":4,"ITEM_NAME":"Potion","TYPE":"ETC"},
            {"ITEM_NO":0,"ITEM_NAME":"Mystery egg","TYPE":"EGG"}])")));
        ASSERT_TRUE(Dragon::updateDragonDataSet(Reply::parse(R"([{"D_NO":12,"D_NAME":"Ash"}])")));
        ASSERT_TRUE(Card::updateCardDataSet(Reply::parse(R"([{"CARD_NO":30,"D_NO":0}])")));
    }

    // The server's list, as it comes with the master data.
    void wait(const std::string& rows) {
        RewardList::parseRewards(Reply::parse("{\"rewardtime\":1400000000,\"rewards\":[" + rows + "]}"));
    }
    static std::string row(int no, const char* kind, int what, int amount, const char* more = "") {
        return format(R"({"r_no":%d,"rewardType":"%s","itemNo":%d,"itemCnt":%d,"comment":"100%% yours"%s})",
                      no, kind, what, amount, more);
    }
    std::string receive() { return RewardList::receiveRewards(reasons).words; }
    // What the server was last told.
    std::string reported() {
        settle();
        auto request = server::requests("update_reward_v2.php").back();
        return request["r_no"] + " " + request["appEvent"] + " " + request["eventNum"];
    }
    static int held(const Inventory& bag, int no) { return bag.count("test", no); }
};

TEST_F(Rewards, EveryKindIsGivenOnce) {
    EXPECT_THAT(RewardList::getRewardString("{\"rewards\":[" + row(5, "item", 1, 3) + "]}"),
                HasSubstr("100% yours: Apple 3"));  // which gives nothing yet
    wait(row(5, "item", 1, 3) + "," + row(6, "item", 2, 1) + "," + row(7, "item", 4, 2) + "," +
         row(8, "item", 187, 2) + "," + row(9, "egg", 12, 1) + "," + row(10, "card", 30, 1) + "," +
         row(11, "cash", 0, 50, R"(,"itemType":"dia")") + "," + row(12, "cash", 0, 900) + "," +
         row(13, "item", 3, 2, R"(,"eLevel":3,"eType":208,"eAmount":1.5)"));
    std::string report = receive();
    EXPECT_THAT(report, HasSubstr(text("rewardReceivedMsg")));
    for (const char* line : {"100% yours: Apple 3", "100% yours: 900", " 0 -> 50\n"})
        EXPECT_THAT(report, HasSubstr(line));
    std::string log = *DBManager::getUserLog2();  // it goes with the upload
    EXPECT_EQ(reported(), "14 0 0");

    EXPECT_EQ(held(Inventory::food, 1), 3);
    EXPECT_EQ(held(Inventory::gems, 2), 1);
    EXPECT_EQ(held(Inventory::etcs, 4), 2);
    EXPECT_EQ(held(Inventory::eggs, 0), 2);
    EXPECT_EQ(held(Inventory::eggs, 12), 1);
    EXPECT_EQ(held(Inventory::cards, 30), 1);
    EXPECT_EQ(UserStatus::getCash(), 50);
    EXPECT_EQ(UserStatus::getMoney(), 900);
    ASSERT_EQ(Item::checkAccFull(), 2);
    for (auto& ring : Item::getUserAccList()) EXPECT_EQ(Item::getEnchantedGrade(ring->getTag()), 3);
    EXPECT_EQ(receive(), "");
    for (const char* reason : {R"("EGG",12,1,"GET","1","gift")", "\"diamond gift\"", "\"gold gift\""})
        EXPECT_THAT(log, HasSubstr(reason));
}

// The server didn't hear that they were received, and sends them again with a new one.
TEST_F(Rewards, WhatWasGivenIsNotGivenAgain) {
    server::reply("update_reward_v2.php", {.cut = true});
    wait(row(5, "cash", 0, 10) + "," + row(6, "cash", 0, 20));
    receive();
    settle();
    wait(row(5, "cash", 0, 10) + "," + row(6, "cash", 0, 20));
    EXPECT_EQ(receive(), "");
    EXPECT_EQ(reported(), "7 0 0") << "told again";
    wait(row(6, "cash", 0, 20) + "," + row(7, "cash", 0, 40));
    EXPECT_THAT(receive(), Not(HasSubstr(" 20")));
    EXPECT_EQ(UserStatus::getMoney(), 70);

    ASSERT_TRUE(DBManager::setUserNoAndUserID(8, "Otto"));  // whose rows are others
    GameManager::getInstance()->setUserNo(8);
    wait(row(5, "cash", 0, 100));
    receive();
    EXPECT_EQ(UserStatus::getMoney(), 100);
}

TEST_F(Rewards, WhatCantBeGivenComesAgainWithAllThatFollow) {
    for (int i = 0; i < Item::mostAccessories - 1; ++i) ASSERT_TRUE(Item::updateUserItemByNo(3, 1, "test"));
    wait(row(5, "cash", 0, 1) + "," + row(6, "item", 3, 2) + "," + row(7, "cash", 0, 500));
    EXPECT_THAT(receive(), HasSubstr(text("rewardReceivedFailMsg")));
    EXPECT_EQ(reported(), "6 0 0");
    EXPECT_EQ(UserStatus::getMoney(), 1);
    EXPECT_EQ(Item::checkAccFull(), Item::mostAccessories - 1) << "no room for both";
}

TEST_F(Rewards, WhatNobodyKnowsIsPassedOver) {
    wait(row(5, "cash", 0, 1) + "," + row(6, "item", 99, 2) + "," + row(7, "wish", 0, 3) + "," +
         row(8, "cash", 0, 500));
    std::string report = receive();
    EXPECT_THAT(report, HasSubstr(text("rewardReceivedMsg")));
    EXPECT_EQ(std::ranges::count(report, '%'), 2) << report;
    EXPECT_EQ(reported(), "9 0 0");
    EXPECT_EQ(UserStatus::getMoney(), 501);
}

TEST_F(Rewards, AnEventsRewardIsGivenOnceToo) {
    auto answer = [](const char* more) {
        MasterData::onCompleteLoadGameData(
            Reply::parse(
                std::string(R"({"result":1,"pkg_event":{"pkg_name":"com.other","eventNo":4,"egg_no":12,
                                      "amount":1,"rewardType":"egg","itemComment":"Thanks"})") +
                more + "}"),
            [](auto*) {});
    };
    answer("");
    EXPECT_EQ(receive(), "") << "the other app isn't there";
    java::call(java::activity, "install", "com.other");
    answer("");
    EXPECT_THAT(receive(), HasSubstr("Thanks: "));
    EXPECT_EQ(reported(), "0 1 4");
    answer((R"(,"rewardtime":5,"rewards":[)" + row(5, "cash", 0, 10) + "]").c_str());
    receive();
    EXPECT_EQ(reported(), "6 1 4");
    EXPECT_EQ(held(Inventory::eggs, 12), 1);
}

TEST_F(Rewards, WhatIsReceivedOutlivesAPowerCut) {
    using News = const MasterData::News*;
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"rewards", [this] { wait(row(5, "cash", 0, 10)), receive(); }},
        {"with the master data",
         [] { MasterData::onCompleteLoadGameData(Reply::parse(R"({"result":1,"money":10})"), [](News) {}); }},
        {"gifts",
         [] {
             MasterData::onCompleteLoadGameData(
                 Reply::parse(R"({"result":1,"speReds":[{"rewardType":"cash","itemCnt":10}]})"), [](News) {});
         }},
        {"a video", [this] { java::call(java::activity, "CashUpdate", 10), advance(0.1); }},
    };
    for (auto& [what, receiveIt] : ways) {
        auto owned = [] { return UserStatus::getMoney() + UserStatus::getCash(); };
        int64_t before = owned();
        ASSERT_EQ(db::value("test", "PRAGMA wal_checkpoint(TRUNCATE)", 1), 0);
        std::string file = DBManager::getDBFilePath(), log = file + "-wal";
        synced = {{file, *files::read(file)}};
        receiveIt();
        std::string disk = folder.path + what + "/";
        std::filesystem::create_directory(disk);
        for (auto& [from, to] : {std::pair(file, "core.sdb"), {log, "core.sdb-wal"}})
            std::ofstream(disk + to) << synced[from];
        ASSERT_EQ(db::open(disk + "core.sdb", DATABASE_KEY), db::Opened::Yes);
        EXPECT_EQ(owned(), before + 10) << what;
        ASSERT_EQ(db::open(DBManager::getDBFilePath(), DATABASE_KEY), db::Opened::Yes);
    }
}

TEST_F(Rewards, WhatIsSentOnlyOnceWaitsForRoomOnThePhone) {
    auto timesAsked = [this] {
        MasterData::loadGameData([](const MasterData::News*) {});
        settle();
        return server::requests("data_set_v2.php").size();
    };
    const std::string own = files::writable();
    size_t before = timesAsked();
    files::setWritable("/proc/");  // has none by nature
    EXPECT_EQ(timesAsked(), before);
    files::setWritable(own);
    EXPECT_EQ(timesAsked(), before + 1);
}

// Its player has gone on elsewhere, and comes back with that state. Welcome gold is never doubled.
TEST_F(Rewards, WhatIsSentOnlyOnceComesAgainToAStateWithoutIt) {
    auto elsewhere = DBManager::getUserDataJson();
    GameManager::getInstance()->goldAndExpMultiplier = 2;
    MasterData::onCompleteLoadGameData(
        Reply::parse(R"({"result":1,"cash":30,"speReds":[{"rewardType":"item","itemNo":4,"itemCnt":2}],
                         "sleepItems":[{"reward_type":"cash","item_cnt":10,"days":1}]})"),
        [](auto*) {});
    java::call(java::activity, "CashUpdate", 5);  // for a video
    advance(0.1);
    constexpr int gold = 2 * 10 + 300000;
    EXPECT_EQ(UserStatus::getMoney(), gold);
    for (auto [user, comes] : {std::pair(8, false), {7, true}, {7, false}}) {  // the server has it by then
        ASSERT_TRUE(DBManager::setUserData(*elsewhere, user, "Mina"));
        GameManager::getInstance()->setUserNo(user);
        InAppPurchase::settle();
        settle();
        EXPECT_EQ(UserStatus::getCash(), comes ? 35 : 0);
        EXPECT_EQ(UserStatus::getMoney(), comes ? gold : 0);
        EXPECT_EQ(held(Inventory::etcs, 4), comes ? 2 : 0);
    }
}

TEST_F(Rewards, WhatComesLateIsNotForWhoPlaysNow) {
    server::reply("data_set_v2.php", {.body = R"({"result":1,"cash":30})", .delay = 1, .once = true});
    MasterData::loadGameData([](const MasterData::News*) {});
    GameManager::getInstance()->setUserNo(8);
    advance(2);
    EXPECT_EQ(UserStatus::getCash(), 0);
}

TEST_F(Rewards, NobodyGetsAnythingBeforeSigningIn) {
    GameManager::getInstance()->setUserNo(0);
    wait(row(5, "cash", 0, 10));
    EXPECT_EQ(receive(), "");
    GameManager::getInstance()->setUserNo(7);
    EXPECT_NE(receive(), "");
}

TEST_F(Rewards, GiftsAreGivenAtOnceAndAnnounced) {
    settings::set("keys", 1);
    RewardList::parseSpecialRewards(Reply::parse(R"([
        {"itemNo":4,"rewardType":"item","itemType":"","itemCnt":2,"title":"Title","comment":"Text"},
        {"itemNo":99,"rewardType":"item","itemType":"","itemCnt":3,"title":"Lost","comment":"Lost"}, 5])"));
    RewardList::parseSleepRewards(
        Reply::parse(R"([{"item_no":12,"reward_type":"egg","item_type":"","item_cnt":1,"days":3}])"));
    EXPECT_EQ(held(Inventory::etcs, 4), 2);
    EXPECT_EQ(held(Inventory::eggs, 12), 1);
    EXPECT_EQ(settings::get("eventTitle", ""), "Title");
    EXPECT_EQ(settings::get("eventMsg", ""), "Text");
    EXPECT_EQ(settings::get("cnt", 0), 0) << "potions are no diamonds";
    EXPECT_EQ(settings::get("special", 0), 1);
    EXPECT_EQ(settings::get("sleep", 0), 3);
    EXPECT_EQ(settings::get("eggNo", 0), 12);
    for (int i = 0; i < 2; ++i)  // the server hasn't heard yet, and then offers others
        RewardList::parseSleepRewards(Reply::parse(
            R"([{"item_no":12,"reward_type":"egg","item_type":"","item_cnt":1,"days":3},
                {"item_no":0,"reward_type":"cash","item_type":"dia","item_cnt":5,"days":2}])"));
    EXPECT_EQ(held(Inventory::eggs, 12), 1);
    EXPECT_EQ(UserStatus::getCash(), 105) << "one welcome gift, not one for each row";
    std::string log = *DBManager::getUserLog2();
    EXPECT_THAT(log, HasSubstr("스페셜 아이템 지급"));
    EXPECT_THAT(log, HasSubstr("휴먼유저 아이템 지급"));
}

// Nothing tells such a present from the one before but that the server had none in between.
TEST_F(Rewards, WhoComesBackIsWelcomeEachTime) {
    constexpr auto apple = R"({"item_no":1,"reward_type":"item","item_type":"","item_cnt":1,"days":2})",
                   unknown = R"({"item_no":99,"reward_type":"item","item_type":"","item_cnt":1,"days":2})";
    struct {
        std::string offered;
        int apples, diamonds;
    } starts[] = {
        {apple + std::string(",") + apple, 2, 100},
        {apple + std::string(",") + apple, 2, 100},
        {"", 2, 100},
        {apple, 3, 200},
        {unknown, 3, 300},
        {unknown, 3, 300},
    };
    settings::set("keys", 1);
    for (auto& [offered, apples, diamonds] : starts) {
        SCOPED_TRACE(offered);
        RewardList::parseSleepRewards(Reply::parse("[" + offered + "]"));
        EXPECT_EQ(held(Inventory::food, 1), apples);
        EXPECT_EQ(UserStatus::getCash(), diamonds);
    }
}

}  // namespace
