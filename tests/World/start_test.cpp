#include "Classes/Manager/DBManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Session/MasterData.h"
#include "engine/files/settings.h"
#include "engine/java/java.h"
#include "tests/support/game.h"

namespace {

class StartTest : public GameTest {
protected:
    void SetUp() override {
        start({.versionCode = 512, .drawing = false});
        ASSERT_TRUE(DBManager::getInstance());
    }
    // Asks the local server as the title does, and tells since when.
    std::string load() {
        bool done = false;
        MasterData::loadGameData([&](const MasterData::News* news) { done = news; });
        EXPECT_TRUE(waitFor([&] { return done; }));
        return server::requests("data_set_v2.php").back()["update"];
    }
};

TEST_F(StartTest, TheWholeWorldIsStoredAndThenOnlyWhatIsNewerAskedFor) {
    load();
    EXPECT_EQ(server::requests("data_set_v2.php").front()["update"], "");
    constexpr db::Sql catalogues[] = {
        "SELECT count(*) FROM TB_DRAGONS_NEW",
        "SELECT count(*) FROM TB_MONSTERS_NEW",
        "SELECT count(*) FROM TB_WAR_MONSTER",
        "SELECT count(*) FROM TB_ITEMS_NEW",
        "SELECT count(*) FROM TB_WONDER_SELLER_INFO",
        "SELECT count(*) FROM TB_EXP",
        "SELECT count(*) FROM TB_FRIENDLY_RATE",
        "SELECT count(*) FROM TB_CARD",
        "SELECT count(*) FROM TB_RANDOM",
        "SELECT count(*) FROM TB_GUILD_SHOP",
        "SELECT count(*) FROM TB_GUILD_BUF",
        "SELECT count(*) FROM TB_GUILD_EXP",
        "SELECT count(*) FROM TB_GUILD_STORAGE_LIST",
        "SELECT count(*) FROM TB_WAR_MISSION",
        "SELECT count(*) FROM TB_MYSPIRITS_BOOK",
        "SELECT count(*) FROM TB_SPIRIT_EXPINFO",
    };
    for (db::Sql rows : catalogues) EXPECT_GT(db::value("test", rows, 0), 0) << rows.text;

    std::string stored = settings::get("lastUpdTime", "");
    EXPECT_NE(stored, "");
    ASSERT_TRUE(db::exec("test", "DELETE FROM TB_CARD"));
    EXPECT_EQ(load(), stored);
    EXPECT_EQ(db::value("test", "SELECT count(*) FROM TB_CARD", -1), 0) << "nothing is newer";
    java::call(java::activity, "setDevice", folder.path, "MARKET", 512, "1", "pl", "", "", true);
    EXPECT_EQ(load(), "0") << "names and texts in another language";
    EXPECT_GT(db::value("test", "SELECT count(*) FROM TB_CARD", 0), 0);
    EXPECT_NE(load(), "0");
    settings::set("lastUpdTime", "2000000000");
    EXPECT_EQ(load(), "0") << "a power cut has taken the rows that belong to it";
}

}  // namespace
