#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/DBManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/ScreenHooks.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Model/World/Raid.h"
#include "Classes/Model/World/WarManager.h"
#include "Classes/Session/MasterData.h"
#include "engine/base/text.h"
#include "engine/files/settings.h"
#include "tests/support/game.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class MasterData : public RulesTest {
protected:
    void SetUp() override {
        startJava({.versionCode = 512});
        ASSERT_TRUE(DBManager::getInstance());
        ASSERT_TRUE(DBManager::setUserNoAndUserID(7, "Mina"));
        GameManager::getInstance()->setUserNo(7);
        screenHooks.tell = [this](const ScreenHooks::Message& message) { said.push_back(message.text); };
    }
    // What the title hears: null when it isn't called, or what it gets.
    std::unique_ptr<::MasterData::News> apply(const std::string& reply) {
        std::unique_ptr<::MasterData::News> heard;
        ::MasterData::onCompleteLoadGameData(Reply::parse(reply), [&](const ::MasterData::News* news) {
            heard = std::make_unique<::MasterData::News>(*news);
        });
        return heard;
    }

    std::vector<std::string> said;
};

struct Section {
    const char *member, *key, *table, *column;
};
constexpr Section sections[] = {
    {"Dragons", "D_NO", "TB_DRAGONS_NEW", "D_NO"},
    {"Monsters", "MONSTER_NO", "TB_MONSTERS_NEW", "MONSTER_NO"},
    {"war_monsters", "MONSTER_NO", "TB_WAR_MONSTER", "MONSTER_NO"},
    {"Items", "ITEM_NO", "TB_ITEMS_NEW", "ITEM_NO"},
    {"wonderSellerInfo", "ITEM_NO", "TB_WONDER_SELLER_INFO", "ITEM_NO"},
    {"EXP", "LEVEL", "TB_EXP", "LEVEL"},
    {"FRIENDLY_RATE", "LEVEL", "TB_FRIENDLY_RATE", "LEVEL"},
    {"Card", "CARD_NO", "TB_CARD", "CARD_NO"},
    {"Random", "RAND_KEY", "TB_RANDOM", "RAND_KEY"},
    {"guildItemInfo", "ITEM_NO", "TB_GUILD_SHOP", "ITEM_NO"},
    {"guildBufInfo", "ID", "TB_GUILD_BUF", "ID"},
    {"guildExpInfo", "LEVEL", "TB_GUILD_EXP", "LEVEL"},
    {"guildStorageList", "ITEM_NO", "TB_GUILD_STORAGE_LIST", "ITEM_NO"},
    {"WarMission", "MISSION_NO", "TB_WAR_MISSION", "mission_no"},
    {"Spirits", "S_NO", "TB_MYSPIRITS_BOOK", "spirit_no"},
    {"SpiritExp", "idx", "TB_SPIRIT_EXPINFO", "exp_index"},
};

bool isStored(const Section& section, int key) {
    static std::vector<std::unique_ptr<std::string>> statements;
    statements.push_back(std::make_unique<std::string>(
        format("SELECT count(*) FROM %s WHERE %s = ?", section.table, section.column)));
    return db::value("test", db::Sql::built(*statements.back()), 0, std::to_string(key)) == 1;
}

// Whatever comes in place of one section, the others are applied.
TEST_F(MasterData, EverySectionSurvivesTheOthers) {
    const char* damages[] = {
        "",  // it isn't there at all
        "null",
        "[]",
        "{}",
        "\"text\"",
        "-5",
        "[null, 5, \"x\", [], {}]",
        R"([{"D_NO":null,"ITEM_NO":{},"LEVEL":"x","RAND_KEY":[]}])",
        R"([{"D_NO":-99999999999,"MONSTER_NO":1e300,"ITEM_NO":-1,"TYPE":77,"LEVEL":1.5,"VAL":"x"}])",
    };
    int key = 100;
    for (const Section& damaged : sections)
        for (const char* damage : damages) {
            ++key;
            std::string reply = format(R"({"result":1,"currentTime":"%d")", key);
            for (const Section& section : sections) {
                if (&section != &damaged)
                    reply += format(R"(,"%s":[{"%s":"%d"}])", section.member, section.key, key);
                else if (*damage) reply += format(R"(,"%s":%s)", section.member, damage);
            }
            ASSERT_TRUE(apply(reply + "}")) << reply;
            for (const Section& section : sections)
                EXPECT_EQ(isStored(section, key), &section != &damaged)
                    << section.member << " with " << damaged.member << " " << damage;
            EXPECT_EQ(settings::get("lastUpdTime", ""), std::to_string(key));
        }
}

TEST_F(MasterData, ASectionThatCouldNotBeStoredIsAskedForAgain) {
    const std::string reply =
        R"({"result":1,"currentTime":"50","Items":[{"ITEM_NO":5}],"EXP":[{"LEVEL":3}]})";
    ASSERT_TRUE(db::script("ALTER TABLE TB_ITEMS_NEW RENAME TO TB_AWAY"));
    ASSERT_TRUE(apply(reply));
    EXPECT_TRUE(isStored(sections[5], 3));
    EXPECT_EQ(settings::get("lastUpdTime", ""), "");
    EXPECT_FALSE(settings::has("languageKey"));
    ASSERT_TRUE(db::script("ALTER TABLE TB_AWAY RENAME TO TB_ITEMS_NEW"));
    ASSERT_TRUE(apply(reply));
    EXPECT_EQ(settings::get("lastUpdTime", ""), "50");
    EXPECT_TRUE(settings::has("languageKey"));
}

TEST_F(MasterData, TheTitleGoesOnOnlyWithAServerThatLetsThePlayerIn) {
    const struct {
        const char* reply;
        bool goesOn;
        std::vector<std::string> said;
    } cases[] = {
        {"<html>", true, {}},
        {"{}", true, {}},
        {R"({"result":1})", true, {}},
        {R"({"result":0})", false, {text("networkError3")}},
        {R"({"result":-1})", false, {text("networkError3")}},
        {R"({"result":1,"banned":1,"msg":"Cheating"})", false, {"Cheating"}},
        {R"({"result":1,"banned":0,"noticeMsg":"Hello"})", true, {"Hello"}},
    };
    for (auto& [reply, goesOn, expected] : cases) {
        said.clear();
        EXPECT_EQ(apply(reply) != nullptr, goesOn) << reply;
        EXPECT_EQ(said, expected) << reply;
    }
}

TEST_F(MasterData, AReplyThatIsNoneChangesNothing) {
    apply("<html>");
    for (const char* key : {"dataReceived", "lastUpdTime", "lastUpdVersion", "threeYearEvent"})
        EXPECT_FALSE(settings::has(key)) << key;
}

static std::vector<std::string> wordsOf(const ::MasterData::News& news) {
    std::vector<std::string> words;
    for (auto& notice : news.notices) words.push_back(notice.words);
    return words;
}

TEST_F(MasterData, NoticesComeInTheirOrderAndTheUpdatesOnlyOnce) {
    ASSERT_TRUE(UserStatus::updateCash(70, "test"));
    const char* reply = R"({"result":1,"cash":50,"notice":"one","updateNotice":"new","noticeList":["two",3],
                            "resources":[{"no":4,"url":"http://a/4.zip"}]})";
    auto news = apply(reply);
    EXPECT_THAT(wordsOf(*news),
                ElementsAre("new", text("diamondRewardMessage", 50, 70, 120), "one", "two", "3"));
    ASSERT_EQ(news->packs.size(), 1u);
    EXPECT_EQ(news->packs[0].no, 4);
    EXPECT_EQ(news->packs[0].url, "http://a/4.zip");
    EXPECT_THAT(wordsOf(*apply(reply)), testing::Not(testing::Contains("new")));
}

TEST_F(MasterData, EventsLastUntilTheServerEndsThem) {
    GameManager& game = *GameManager::getInstance();
    apply(
        R"({"result":1,"event_buf":3,"exp2Event":2,"event":1,"eventRate":30,"newYearEvent":true,"xmasEvent":1,"showGame":0,
              "polEvent":1,"polMul":[2,3],"marketUrl":"http://m","ver":"99","postUrl":"http://n?a=%d",
              "eventNotice":[{"title":"t","photoUrl":"p"}],"raid":20,"raidlist":[{"raidNo":3}],"money":10})");
    apply(R"({"result":1,"eventRate":50,"ver":"100"})");
    EXPECT_EQ(game.goldAndExpMultiplier, 3);
    EXPECT_EQ(game.expMultiplier2, 2);
    EXPECT_EQ(game.eventRate, 30) << "without its event";
    EXPECT_TRUE(game.newYearEvent && settings::get("newYearEvent", false));
    EXPECT_EQ(settings::get("xmasEvent", 0), 1) << "the next title is dressed for it";
    EXPECT_FALSE(game.showOtherGames);
    EXPECT_EQ(game.polEvent, 0);
    EXPECT_EQ(game.polMultipliers, (std::array{2, 3, 0, 0, 0, 0}));
    EXPECT_EQ(game.marketUrl, "http://m");
    EXPECT_TRUE(game.newerVersion) << "versions are compared as texts";
    EXPECT_EQ(game.noticeUrl, "http://n?a=%d&version=512&today=1");
    EXPECT_EQ(game.eventNotices.at(0).at("photoUrl"), "p");
    EXPECT_EQ(game.raidChance, 20);
    EXPECT_EQ(Raid::getRaidList().at(0)->getRaidNo(), 3);
    EXPECT_EQ(UserStatus::getMoney(), 30);
}

// They are bought with diamonds, but worth nothing once their event is over.
TEST_F(MasterData, EventBallsLastAsLongAsTheirEvent) {
    ASSERT_TRUE(db::script("INSERT INTO TB_ETCS (ITEM_NO, ITEM_CNT) VALUES (390, 4)"));
    for (auto [reply, left] : {std::pair{R"({"result":1,"event":1})", 4},
                               {R"({"result":1})", 4},
                               {"{}", 4},
                               {R"({"result":1,"event":0})", 0}}) {
        apply(reply);
        EXPECT_EQ(Item::getItemInfo(390), left) << reply;
    }
}

TEST_F(MasterData, AWarThatIsOverIsForgottenAndOneThatIsntThereKeepsThePlayerOut) {
    const struct {
        const char* war;
        bool joined, joinError, forgotten;
    } cases[] = {
        {R"({"light_users":5,"dark_users":6})", true, false, false},
        {R"({"light_users":5,"dark_users":0})", true, true, false},
        {R"({"light_users":5,"dark_users":0})", false, false, false},
        {R"({"war_no":4,"created":1,"light_users":5,"dark_users":0})", true, false, true},
        {R"({"war_no":3,"light_users":5,"dark_users":0,"sawWarResult":1})", true, false, true},
    };
    for (auto& [war, joined, joinError, forgotten] : cases) {
        ASSERT_TRUE(db::exec("test", "INSERT OR REPLACE INTO TB_WAR_STATUS VALUES (3, ?)", joined));
        ASSERT_TRUE(db::script("INSERT OR REPLACE INTO TB_WAR_ITEMS VALUES (91, 2)"));
        apply(std::string(R"({"result":1,"warCost":40,"war_data":)") + war + "}");
        EXPECT_EQ(WarManager::getInstance()->joinError, joinError) << war;
        EXPECT_EQ(WarManager::getInstance()->warCost, 40);
        EXPECT_EQ(db::value("test", "SELECT count(*) FROM TB_WAR_ITEMS", -1), !forgotten) << war;
        EXPECT_EQ(db::value("test", "SELECT count(*) FROM TB_WAR_STATUS", -1), !forgotten) << war;
    }
}

TEST_F(MasterData, WhereThereIsNoWarNobodyHasJoinedOne) {
    ASSERT_TRUE(db::exec("test", "INSERT INTO TB_WAR_STATUS VALUES (3, 1)"));
    WarManager::getInstance()->checkJoined();
    EXPECT_FALSE(WarManager::getInstance()->joinError) << "the server hasn't said so yet";
    EXPECT_TRUE(WarManager::getMyWarStatus2());
    apply(R"({"result":1})");
    EXPECT_FALSE(WarManager::getInstance()->joinError);
    EXPECT_FALSE(WarManager::getMyWarStatus2());
}

}  // namespace
