#include "Classes/Manager/DBManager.h"

#include "Classes/Manager/StateDocument.h"
#include "desktop/machine.h"
#include "desktop/phone.h"
#include "engine/files/files.h"
#include "engine/files/settings.h"
#include "tests/support/folder.h"

#include <gtest/gtest.h>

#define SQLITE_HAS_CODEC  // declares the key calls
#include <sqlcipher/sqlite3.h>

#include <csignal>
#include <filesystem>
#include <fstream>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {

int count(const char* statement) {  // the tests' own literals
    return db::value("test", db::Sql::built(statement), -1);
}

class Database : public testing::Test {
protected:
    Database() { files::setWritable(folder.path); }

    void startApp(int version) {
        ASSERT_TRUE(startMachine({.folder = folder.path, .versionCode = version}));
        ASSERT_TRUE(DBManager::getInstance());
    }
    // Works on the player's file from outside, as an older or newer app would.
    void change(const std::string& statements) {
        ASSERT_EQ(db::open(DBManager::getDBFilePath(), DATABASE_KEY), db::Opened::Yes);
        ASSERT_TRUE(db::script(statements)) << db::lastError();
        db::close();
    }

    TestFolder folder;
};

TEST_F(Database, NewFileHasEveryTableAndIsUnreadableWithoutItsKey) {
    ASSERT_TRUE(DBManager::getInstance());
    EXPECT_EQ(DBManager::getDBVersion(), 1);
    EXPECT_GE(count("SELECT count(*) FROM sqlite_master WHERE name LIKE 'TB_%'"), 68);
    EXPECT_EQ(count("SELECT count(*) FROM sqlite_master WHERE name LIKE '%SPIRIT%'"), 0) << "for newer apps";
    db::close();

    std::string before = *files::read(DBManager::getDBFilePath());
    EXPECT_EQ(before.find("TB_USER"), std::string::npos);
    EXPECT_EQ(db::open(DBManager::getDBFilePath(), "anotherk"), db::Opened::NotOurs);
    EXPECT_FALSE(db::isOpen());
    EXPECT_EQ(*files::read(DBManager::getDBFilePath()), before);
}

TEST_F(Database, DamagedFileIsRefusedAndKept) {
    std::ofstream(DBManager::getDBFilePath()) << std::string(10000, 'x');
    EXPECT_EQ(DBManager::getInstance(), nullptr);
    EXPECT_TRUE(DBManager::getInstance()) << "later calls give the manager without a file";
    EXPECT_EQ(DBManager::getSaveCnt(), 0);
    EXPECT_FALSE(DBManager::setUserNick("a"));
    EXPECT_FALSE(StateUpload::build()) << "nothing must not be uploaded as the whole state";
    EXPECT_EQ(files::read(DBManager::getDBFilePath()), std::string(10000, 'x'));
}

TEST_F(Database, FileOfANewerAppIsRefused) {
    change("CREATE TABLE TB_SYSTEM_INFO (GAME_VERSION integer NOT NULL, DB_MOD_TIME integer NOT NULL);"
           "INSERT INTO TB_SYSTEM_INFO VALUES (501, 7)");
    ASSERT_TRUE(startMachine({.folder = folder.path, .versionCode = 500}));
    EXPECT_EQ(DBManager::getInstance(), nullptr);
    EXPECT_EQ(count("SELECT DB_MOD_TIME FROM TB_SYSTEM_INFO"), 7);
}

TEST_F(Database, OldFileGetsItsColumnsAndItsValuesMoveOn) {
    change("CREATE TABLE TB_USER (USER_NO varchar(11) NOT NULL, USER_ID varchar(100) NOT NULL, "
           "CASH integer NOT NULL DEFAULT 0, MONEY integer NOT NULL DEFAULT 0);"
           "INSERT INTO TB_USER VALUES ('777', 'Mina', 500, 0)");
    ASSERT_TRUE(DBManager::getInstance());
    int userNo = 0;
    std::string nickname;
    DBManager::getUserNoAndUserID(userNo, nickname);
    EXPECT_EQ(userNo, 777);
    EXPECT_EQ(nickname, "Mina");
    EXPECT_EQ(count("SELECT CASH_CHAR FROM TB_USER WHERE CASH = 0 AND MONEY_CHAR = '0' AND USER_NO = ''"),
              500);
}

// The game ended at every start with such a file.
TEST_F(Database, OldFileIsOpenedWhateverItLacks) {
    change("CREATE TABLE TB_GUILD_SHOP (item_no integer NOT NULL primary key, Price integer);"
           "INSERT INTO TB_GUILD_SHOP VALUES (5, 70);"
           "CREATE TABLE TB_USER (user_no varchar(11), User_Id varchar(100)); INSERT INTO TB_USER VALUES "
           "('7', 'Mina')");
    ASSERT_TRUE(DBManager::getInstance());
    EXPECT_EQ(count("SELECT ITEM_NAME FROM TB_GUILD_SHOP WHERE ITEM_NO = 5"), 0);
    int userNo = 0;
    std::string nickname;
    DBManager::getUserNoAndUserID(userNo, nickname);
    EXPECT_EQ(userNo, 7);
}

TEST_F(Database, FileOfTheFirstReleasesIsKeyedAnew) {
    sqlite3* file = nullptr;
    ASSERT_EQ(sqlite3_open(DBManager::getDBFilePath().c_str(), &file), SQLITE_OK);
    sqlite3_key(file, DATABASE_KEY, 8);
    for (const char* statement : {"PRAGMA kdf_iter = 4000", "CREATE TABLE TB_USER (USER_NO, USER_ID, CASH)",
                                  "INSERT INTO TB_USER VALUES (7, 'Mina', 9)"})
        ASSERT_EQ(sqlite3_exec(file, statement, nullptr, nullptr, nullptr), SQLITE_OK)
            << sqlite3_errmsg(file);
    sqlite3_close(file);
    ASSERT_TRUE(DBManager::getInstance());
    EXPECT_EQ(count("SELECT CASH_CHAR FROM TB_USER"), 9);
    db::close();

    ASSERT_EQ(sqlite3_open(DBManager::getDBFilePath().c_str(), &file), SQLITE_OK);
    sqlite3_key(file, DATABASE_KEY, 8);
    sqlite3_exec(file, "PRAGMA kdf_iter = 4000", nullptr, nullptr, nullptr);
    EXPECT_NE(sqlite3_exec(file, "SELECT * FROM TB_USER", nullptr, nullptr, nullptr), SQLITE_OK);
    sqlite3_close(file);
}

TEST_F(Database, StatementWithoutAllItsValuesFails) {
    ASSERT_TRUE(DBManager::getInstance());
    EXPECT_FALSE(db::exec("test", "INSERT INTO TB_ETCS VALUES (?, ?)", 1));
    EXPECT_EQ(db::value("test", "SELECT ?", 5), 5);
    EXPECT_TRUE(db::exec("test", "INSERT INTO TB_ETCS VALUES (?, ?)", 1, 2)) << "it can be used again";
}

TEST_F(Database, BuiltStatementsAreNotTakenForEachOther) {
    ASSERT_TRUE(DBManager::getInstance());
    std::string statement = "SELECT 1 AS a, 2 AS b";  // its place in memory stays
    EXPECT_EQ(db::value("test", db::Sql::built(statement), 0), 1);
    statement.replace(0, 8, "SELECT 3");
    EXPECT_EQ(db::value("test", db::Sql::built(statement), 0), 3);
}

TEST_F(Database, ScopesNestAndTakeBackOnlyTheirOwn) {
    ASSERT_TRUE(DBManager::getInstance());
    auto add = [](int no) { return db::exec("test", "INSERT INTO TB_ETCS VALUES (?, 1)", no); };
    ASSERT_TRUE(DBManager::beginTransaction());
    EXPECT_TRUE(add(1));
    {
        db::Scope lost;
        EXPECT_TRUE(add(2));
        db::Scope kept;
        EXPECT_TRUE(add(3));
        EXPECT_TRUE(kept.commit());
    }
    EXPECT_FALSE(add(1)) << "there already";
    EXPECT_TRUE(DBManager::commitTransaction());
    EXPECT_FALSE(DBManager::commitTransaction());
    EXPECT_EQ(count("SELECT sum(ITEM_NO) FROM TB_ETCS"), 1);
}

TEST_F(Database, StatementMayRunAgainWhileItIsRead) {
    ASSERT_TRUE(DBManager::getInstance());
    for (int no : {1, 2, 3}) ASSERT_TRUE(db::exec("test", "INSERT INTO TB_ETCS VALUES (?, 1)", no));
    auto read = [](auto onRow) { return db::each("test", "SELECT ITEM_NO FROM TB_ETCS", onRow); };
    int pairs = 0;
    EXPECT_TRUE(read([&](const db::Row&) { EXPECT_TRUE(read([&](const db::Row&) { ++pairs; })); }));
    EXPECT_EQ(pairs, 9);
}

// --- the state document -----------------------------------------------------------------------------------

void fillAccount() {
    ASSERT_TRUE(DBManager::setUserNoAndUserID(42, "O'Hara & 용"));
    ASSERT_TRUE(db::script(R"(
        UPDATE TB_USER SET CASH_CHAR = '1500', MONEY_CHAR = '3000000000', DOWN_CNT = 2, UP_CNT = 1;
        INSERT INTO TB_MYDRAGONS (D_NO, D_TAG, D_LEVEL, D_MAGIC1) VALUES (5, 1, 12, 'say "hi"'), (7, 2, 40, 'N');
        INSERT INTO TB_DRAGON_BOOK VALUES (5, 1, 1, 0, 0);
        INSERT INTO TB_QUESTS VALUES (1, 'Feed', '', 5, 2, 0, 0, 0, 1);
        INSERT INTO TB_ETCS VALUES (208, 3);
        INSERT INTO TB_ENCHANT_ITEM VALUES (9, 1, 0.1, 2), (10, 1, 2500000, 2);
        INSERT INTO TB_CARD_TRADE VALUES ('x1'), ('x2');
        INSERT INTO TB_DRAGON_BREED VALUES (1, 2, 2209000000, 0);
        INSERT INTO TB_MY_FRIENDLY_RATE (LEVEL, FRIENDLY_RATE) VALUES (3, 40);
        INSERT INTO TB_MYSPIRITS (spirit_keyno, spirit_no) VALUES (5, 1), (6, 1);
        INSERT INTO TB_SPIRITS_PASSIVE VALUES (6, 2, 3), (6, 4, 1);
        INSERT INTO TB_EXCHANGES VALUES ('f0', 'sellCard', '{"card_want":"3"}', 'CARD 5 1', 'sold');
        INSERT INTO TB_RECEIPTS VALUES ('reward-7');
        INSERT INTO TB_GIFT_POINT VALUES (70))"))
        << db::lastError();
}

TEST_F(Database, StateComesBackByteForByte) {
    startApp(500);
    settings::set("keys", 1);
    fillAccount();
    std::string document = *DBManager::getUserDataJson();
    for (const char* part : {R"({"VERSION":3,"user_no":42,"USER":[0,1,0,1,0,0,1500,2147483647,10,)",
                             R"("say \"hi\"","N",0],[7,)", R"("SCENARIO":-2,)", R"("FRIENDLY_RATE":[3,40],)",
                             R"("CARDTRADE":["x1","x2"],)", R"("BREED":[1,2,2209000000,0],)",
                             R"("ENCHANT_ITEM":[[9,1,0.1,2],[10,1,2.5e+06,2]],)",
                             R"("EXCHANGES":[["f0","sellCard","{\"card_want\":\"3\"}","CARD 5 1","sold"]],)",
                             R"("RECEIPTS":[["reward-7"]],"SPIRITS":)", R"(0,[],0,0],[6,)",
                             R"([[2,3],[4,1]],0,0]])", R"("GIFT_POINT":70,)", R"("SCENARIO_EGG":[]})"})
        EXPECT_NE(document.find(part), std::string::npos) << part << "\n" << document;

    ASSERT_TRUE(DBManager::setUserData(document, 42, "Mina"));
    EXPECT_EQ(*DBManager::getUserDataJson(), document);
    EXPECT_EQ(count("SELECT count(*) FROM TB_USER WHERE USER_ID = 'Mina' AND CASH_CHAR = '1500'"), 1);
}

TEST_F(Database, RefusedStateChangesNothing) {
    startApp(500);
    fillAccount();
    std::string before = *DBManager::getUserDataJson();
    for (const std::string& document :
         {std::string("no JSON"), std::string("[]"), std::string(R"({"VERSION":4,"BOOK":[]})"),
          std::string(R"({"VERSION":"3"})"), std::string(R"({"VERSION":3,"BOOK":[[1]]})"),
          std::string(50000, '['),
          R"({"VERSION":3,"USER":)" + std::string(50000, '[') + std::string(50000, ']') + "}"}) {
        EXPECT_FALSE(DBManager::setUserData(document, 43, "thief")) << document.substr(0, 100);
        EXPECT_EQ(*DBManager::getUserDataJson(), before);
    }
}

TEST_F(Database, RowThatStandsTwiceIsReadOnce) {
    startApp(500);
    fillAccount();
    ASSERT_TRUE(db::exec("test", "INSERT INTO TB_RAID_INFO VALUES (6, 10, 20)"));
    std::string before = *DBManager::getUserDataJson(), twice = before;
    for (const char* row : {"[208,3]", "[6,10,20]"}) twice.insert(twice.find(row), std::string(row) + ",");
    ASSERT_TRUE(DBManager::setUserData(twice, 42, "O'Hara & 용"));
    EXPECT_EQ(*DBManager::getUserDataJson(), before);
}

TEST_F(Database, ShortRowsTakeDefaultsAndOddValuesAreNone) {
    startApp(500);
    ASSERT_TRUE(
        DBManager::setUserData(R"({"VERSION":3,"USER":[],"BOOK":[],"DRAGONS":[[5]],"ITEM":[[1,"2"],7],)"
                               R"("ITEM_EGGS":[],"ITEM_GEMS":[],"ITEM_ETCS":[],"ACCESSORIES":[],"QUESTS":[],)"
                               R"("SCENARIO":3,"SPIRITS":[[4,1,2]],"HONOR":"?"})",
                               8, "Jo"));
    EXPECT_EQ(
        count("SELECT count(*) FROM TB_MYDRAGONS WHERE D_FOOD = '100' AND D_LEVEL = 1 AND D_MAGIC1 = ''"), 1);
    EXPECT_EQ(count("SELECT SCENARIO_STATUS FROM TB_SCENARIO"), 3);
    EXPECT_EQ(count("SELECT turncount FROM TB_MYSPIRITS"), 7);
    EXPECT_EQ(count("SELECT count(*) FROM TB_USED_ITEMS"), 2);
}

TEST_F(Database, OlderFormOfTheStateIsRead) {
    startApp(500);
    fillAccount();
    std::string document =
        R"({"DRAGONS":[{"d_no":5,"d_tag":3,"d_stun":1}],"ITEM":[],"ITEM_EGGS":[],"ITEM_GEMS":[],)"
        R"("ITEM_ETCS":[{"item_no":9,"item_cnt":2}],"ACCESSORIES":[],"CARD":[],)"
        R"("QUESTS":[{"q_no":1,"q_current":4}],"USER":{"cash":50,"money":1000,"health":3}})";
    ASSERT_TRUE(DBManager::setUserData(document, 8, "Jo"));
    EXPECT_EQ(
        count("SELECT count(*) FROM TB_USER WHERE CASH_CHAR = '50' AND MONEY_CHAR = '1000' AND HEALTH = 3"),
        1);
    EXPECT_EQ(count("SELECT D_Stun FROM TB_MYDRAGONS WHERE D_LEVEL = 0 AND D_TAG = 3"), 1);
    EXPECT_EQ(count("SELECT Q_CURRENT FROM TB_QUESTS"), 4);
    EXPECT_FALSE(DBManager::setUserData(R"({"BOOK":[]})", 8, "Jo"));
}

TEST_F(Database, AcceptedUploadLetsGoOfItsOwnLogRowsOnly) {
    startApp(500);
    fillAccount();
    auto log = [](const char* reason) {
        return db::exec(
            "test", "INSERT INTO TB_USE_LOG2 (ITEM_TYPE, USAGE, REG_DATE, LOG) VALUES ('DIA', 'USE', '', ?)",
            reason);
    };
    ASSERT_TRUE(db::script("INSERT INTO TB_SYSTEM_INFO (GAME_VERSION, DB_MOD_TIME) VALUES (500, 0);"
                           "CREATE TABLE TB_DIA_USE_LOG (LOG, REG_DATE);"
                           "INSERT INTO TB_DIA_USE_LOG VALUES ('old', 'day')"));
    ASSERT_TRUE(log("first"));
    auto upload = StateUpload::build();
    ASSERT_TRUE(upload);
    EXPECT_EQ(upload->movementLog, R"({"LOGS2":[["DIA",0,0,"USE","0","first",""]]})");
    EXPECT_EQ(upload->diamondLog, R"({"LOGS":[["old","day"]]})");
    ASSERT_TRUE(log("while it was under way"));
    ASSERT_TRUE(upload->accepted());
    EXPECT_EQ(DBManager::getSaveCnt(), 1);
    EXPECT_EQ(*DBManager::getUserLog(), "{}");
    EXPECT_EQ(count("SELECT count(*) FROM TB_USE_LOG2 WHERE LOG LIKE 'while%'"), 1);

    // The next player on this device must not hand in what this one did.
    ASSERT_TRUE(DBManager::setUserNoAndUserID(43, "next"));
    EXPECT_EQ(*DBManager::getUserLog2(), R"({"LOGS2":[]})");
}

TEST_F(Database, LettersAndNumbersThatCameDownBrokenGoUpReadable) {
    startApp(500);
    fillAccount();
    ASSERT_TRUE(db::script("INSERT INTO TB_SYSTEM_INFO (GAME_VERSION, DB_MOD_TIME) VALUES (500, 0)"));
    ASSERT_TRUE(db::exec("test", "INSERT INTO TB_CARD_TRADE VALUES (?)", "용\xC3(\"\xED\xA0\x80"));
    ASSERT_TRUE(db::exec("test", "INSERT INTO TB_ENCHANT_ITEM VALUES (11, 1, ?, 2)", 1e39));
    DBManager::setSaveCnt(INT32_MAX);
    auto upload = StateUpload::build();
    EXPECT_EQ(upload->saveCount, 2147483648);
    EXPECT_NE(upload->data.find("용\uFFFD(\\\"\uFFFD\uFFFD\uFFFD\""), std::string::npos) << upload->data;
    EXPECT_NE(upload->data.find("[11,1,0,2]"), std::string::npos) << upload->data;
    EXPECT_TRUE(upload->accepted());
}

TEST_F(Database, WhatAnOldAppDoesNotUploadItDoesNotWipe) {
    startApp(400);
    ASSERT_TRUE(db::script("INSERT INTO TB_SCENARIO_PACKAGE VALUES (2)"));
    EXPECT_EQ(DBManager::getUserDataJson()->find("SCENARIO_PKG"), std::string::npos);
    ASSERT_TRUE(DBManager::deleteUserData());
    EXPECT_EQ(count("SELECT count(*) FROM TB_SCENARIO_PACKAGE"), 1);
}

TEST_F(Database, MisfiledItemsMoveToTheirOwnTable) {
    ASSERT_TRUE(DBManager::getInstance());
    ASSERT_TRUE(
        db::script("INSERT INTO TB_ITEMS_NEW (ITEM_NO, ITEM_NAME, TYPE, D_STATUS, D_RATE, PRICE, MONEY_TYPE) "
                   "VALUES (18, '', 'ETC', '', '', 0, ''), (50, '', 'I', '', '', 0, '');"
                   "INSERT INTO TB_ETCS VALUES (18, 5);"
                   "INSERT INTO TB_ACCESSORIES VALUES (1, 18, 2, 0), (2, 18, 1, 0), (3, 50, 1, 0)"))
        << db::lastError();
    DBManager::fixEtcItem();
    EXPECT_EQ(count("SELECT ITEM_CNT FROM TB_ETCS WHERE ITEM_NO = 18"), 8);
    EXPECT_EQ(count("SELECT sum(ITEM_TAG) FROM TB_ACCESSORIES"), 3);
}

// What a full disk looks like to the game: files keep what they have and can't grow.
class FullDisk {
public:
    explicit FullDisk(rlim_t largestFile) {
        std::signal(SIGXFSZ, SIG_IGN);
        getrlimit(RLIMIT_FSIZE, &before);
        rlimit now{largestFile, before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &now);
    }
    ~FullDisk() { setrlimit(RLIMIT_FSIZE, &before); }

private:
    rlimit before{};
};

TEST_F(Database, FullDiskStopsChangesAndHarmsNothing) {
    startApp(500);
    fillAccount();
    ASSERT_EQ(count("PRAGMA wal_checkpoint(TRUNCATE)"), 0);
    auto log = [] {
        return db::exec("test", "INSERT INTO TB_USE_LOG2 (ITEM_TYPE, USAGE, REG_DATE, LOG) "
                                "VALUES ('GOLD', 'GET', '', hex(zeroblob(2000)))");
    };
    auto earn = [&](int gold) {
        db::Scope scope;
        return db::exec("test", "UPDATE TB_USER SET MONEY_CHAR = ?", gold) && log() && scope.commit();
    };
    std::string state = *DBManager::getUserDataJson();
    int gold = 0;
    {
        FullDisk disk(std::filesystem::file_size(DBManager::getDBFilePath()));
        while (earn(gold + 1)) ++gold;
        EXPECT_GT(gold, 0);
        EXPECT_FALSE(DBManager::setUserData(state, 43, "thief"));
        {
            db::Scope tooMuch;  // fails before its end
            while (log()) continue;
            EXPECT_FALSE(db::exec("test", "UPDATE TB_USER SET MONEY_CHAR = 0")) << "without the rest";
            EXPECT_FALSE(tooMuch.commit());
        }
        EXPECT_EQ(count("SELECT MONEY_CHAR FROM TB_USER WHERE USER_NO4 = 42"), gold);
        EXPECT_EQ(count("SELECT count(*) FROM TB_USE_LOG2"), gold) << "a change without its log row";
        EXPECT_TRUE(StateUpload::build()) << "the server can still have it";

        db::close();
        EXPECT_TRUE(DBManager::reopenDatabase()) << "the next start can still read it";
    }
    EXPECT_EQ(db::value("test", "PRAGMA integrity_check", ""), "ok");
    EXPECT_TRUE(earn(gold + 1));
    EXPECT_EQ(count("SELECT count(*) FROM TB_USE_LOG2"), gold + 1);
}

// A process that saves and restores without pause is killed at any moment: the file stays whole and holds all
// that was confirmed before.
TEST_F(Database, KilledAtAnyMomentNothingConfirmedIsLost) {
    for (int round = 0; round < 25; ++round) {
        int pipes[2];
        ASSERT_EQ(pipe(pipes), 0);
        pid_t child = fork();
        if (child == 0) {
            DBManager::getInstance();
            int number = std::max(0, count("SELECT MONEY_CHAR FROM TB_USER"));
            for (;;) {
                std::string money = std::to_string(++number);
                bool done = DBManager::setUserData(
                    R"({"VERSION":3,"USER":[0,0,0,0,0,0,0,)" + money +
                        R"(],"BOOK":[],"DRAGONS":[[1],[2,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,)"
                        R"(0,0,0,0,0,0,0,0,0,9]],"ITEM":[],"ITEM_EGGS":[],"ITEM_GEMS":[],)"
                        R"("ITEM_ETCS":[],"ACCESSORIES":[],"QUESTS":[]})",
                    1, money);
                if (!done || write(pipes[1], &number, sizeof number) < 0) _exit(1);
            }
        }
        int confirmed = 0;
        ASSERT_EQ(read(pipes[0], &confirmed, sizeof confirmed), sizeof confirmed);
        usleep(static_cast<useconds_t>(round * 700));
        kill(child, SIGKILL);
        int status = 0;
        waitpid(child, &status, 0);
        close(pipes[1]);
        ASSERT_TRUE(WIFSIGNALED(status)) << "the writer gave up";
        for (int number; read(pipes[0], &number, sizeof number) == sizeof number;) confirmed = number;
        close(pipes[0]);

        ASSERT_EQ(db::open(DBManager::getDBFilePath(), DATABASE_KEY), db::Opened::Yes);
        EXPECT_EQ(db::value("test", "PRAGMA integrity_check", ""), "ok");
        EXPECT_GE(count("SELECT MONEY_CHAR FROM TB_USER"), confirmed);
        EXPECT_EQ(count("SELECT count(*) FROM TB_MYDRAGONS"), 2) << "all of a state, or none of it";
        db::close();
    }
}

}  // namespace
