#include "Classes/Intro/Intro.h"

#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/DBManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/Market.h"
#include "Classes/Manager/SystemApp.h"
#include "Classes/Model/Player/Quest.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Model/World/WarManager.h"
#include "Classes/Session/LoginManager.h"
#include "desktop/archive.h"
#include "engine/base/clock.h"
#include "engine/draw/sprite.h"
#include "engine/files/files.h"
#include "engine/files/settings.h"
#include "engine/sound/sound.h"
#include "server/server.h"
#include "tests/support/game.h"

#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>

namespace {

using testing::Contains;
using testing::ElementsAre;

class Title : public GameTest {
protected:
    static constexpr const char *data = "data_set_v2.php", *upload = "upload_data_v4.php",
                                *games = "web/app/game_list.php";
    static constexpr Point anywhere{400, 300};

    void startGame(Device device = {}) {
        device.drawing = false;
        start(device);
    }
    // Somebody has played here before, and now sees the title again.
    void startAsPlayer(int user = 1001, Device device = {}) {
        startGame(device);
        advance(0.5);
        ASSERT_TRUE(DBManager::setUserNoAndUserID(user, "Mina"));
        GameManager::getInstance()->setUserNo(user);
        openTitle();
    }
    void openTitle() {
        before = server::requests().size();
        Director::get().replace(Intro::createScene());
    }
    std::vector<std::string> asked() {
        std::vector<std::string> paths;
        for (auto& request : server::requests()) paths.push_back(request.path);
        return {paths.begin() + static_cast<long>(before), paths.end()};
    }
    bool isReady() {
        return waitFor([] { return Director::get().running()->firstChild()->child(1000); });
    }
    void close(std::string_view message) {
        see(message);
        tap("OK");
        gone(message);
    }

    size_t before = 0;
};

TEST_F(Title, LeadsNewPlayersToSigningIn) {
    startGame();
    ASSERT_TRUE(isReady());
    EXPECT_THAT(asked(), ElementsAre(data, games));
    auto& games = GameManager::getInstance()->otherGames;
    ASSERT_TRUE(waitFor([&] { return games.size() == 2; })) << "without this one";
    EXPECT_EQ(games[0]["name"], "Eggling Farm");
    tap(anywhere);
    see(text("loginMent2"));
}

TEST_F(Title, LetsPlayersInOnceTheServerHasTheirState) {
    startAsPlayer();
    ASSERT_TRUE(isReady());
    EXPECT_THAT(asked(), ElementsAre(data, upload, games));
    tap(anywhere);
    EXPECT_EQ(settings::get("loginCount", 0), 1);
}

// Every server fails once, and again.
TEST_F(Title, KeepsThoseOutsideWhoseWarDoesNotGoOn) {
    startAsPlayer();
    ASSERT_TRUE(isReady());
    WarManager::getInstance()->joinError = true;
    tap(anywhere);
    close(text("warJoinedError"));
    EXPECT_EQ(settings::get("loginCount", 0), 0);

    WarManager::getInstance()->joinError = false;
    WarManager::getInstance()->warStarted = WarManager::getInstance()->warStatus = true;
    Node* title = Director::get().running()->firstChild();
    tap(anywhere);
    advance(2);
    EXPECT_NE(Director::get().running()->firstChild(), title) << "the war's map, or the village";
    EXPECT_FALSE(isSeen("OK"));
}

TEST_F(Title, GoesOnWhenTheServerComesBack) {
    startGame();
    ASSERT_TRUE(isReady());
    settings::set("dataReceived", 0);
    server::reply(data, {.cut = true});
    server::reply(games, {.status = 500});
    openTitle();
    for (int i = 0; i < 2; ++i) {
        ASSERT_TRUE(isReady());
        tap(anywhere);
        close(text("dataStoreFailed"));
    }
    server::replyAsUsual(data);
    server::replyAsUsual(games);
    tap(anywhere);
    close(text("dataStoreFailed"));
    ASSERT_TRUE(isReady());
    tap(anywhere);
    see(text("loginMent2"));
}

// Neither a lost upload nor a refused one keeps the player outside, and the next save has it all.
TEST_F(Title, GoesOnWithoutTheUpload) {
    for (bool refused : {false, true}) {
        server::reply(upload, {.body = R"({"r":0})", .cut = !refused, .once = true});
        if (refused) openTitle();
        else startAsPlayer();
        if (refused) close(text("dataSaveFailed"));
        ASSERT_TRUE(isReady()) << refused;
        LoginManager::save();
        EXPECT_TRUE(waitFor([&] { return DBManager::getSaveCnt() == refused + 1; }));
    }
    auto uploads = server::requests(upload).size();
    EXPECT_EQ(uploads, 4u);
}

TEST_F(Title, WhoCannotBeSignedOutStays) {
    server::reply(data, R"({"result":1,"betaTest":0,"noticeList":["Still here"]})");
    server::reply(upload, {.cut = true});
    startAsPlayer();
    close("Still here");
    close(text("networkError"));
    ASSERT_TRUE(isReady());
    EXPECT_EQ(GameManager::getInstance()->getUserNo(), 1001);
}

TEST_F(Title, AnOutdatedAppGoesNoFurther) {
    server::reply(data, R"({"result":1,"ver":"999","marketUrl":"https://example.com/store"})");
    startGame();
    see(text("wyrmhollowNotUpdatedMsg"));
    tap("OK");
    EXPECT_THAT(phone::asked(), Contains("requestNewVersion https://example.com/store"));
    see(text("wyrmhollowNotUpdatedMsg"));
    EXPECT_THAT(asked(), ElementsAre(data));
}

TEST_F(Title, RefusesAFileOfANewerApp) {
    files::setWritable(folder.path);
    ASSERT_EQ(db::open(folder.path + "core.sdb", DATABASE_KEY), db::Opened::Yes);
    ASSERT_TRUE(db::script("CREATE TABLE TB_SYSTEM_INFO (DB_MOD_TIME INTEGER, GAME_VERSION INTEGER);"
                           "INSERT INTO TB_SYSTEM_INFO VALUES (1, 900)"));
    db::close();
    startGame();
    close(text("updateToLatestVersion"));
    EXPECT_THAT(phone::asked(), Contains("exit"));
    EXPECT_THAT(asked(), ElementsAre());
}

TEST_F(Title, ADamagedFileIsPutAside) {
    std::ofstream(folder.path + "core.sdb") << std::string(10000, 'x');
    startGame();
    close(text("fileDamaged"));
    ASSERT_TRUE(isReady());
    EXPECT_EQ(GameManager::getInstance()->getUserNo(), 0);
    EXPECT_EQ(std::filesystem::file_size(folder.path + "core.sdb.damaged"), 10000u);
}

// --- new pictures -----------------------------------------------------------------------------------------

TEST_F(Title, UnpacksNewPicturesOneAfterTheOther) {
    std::string zip = folder.path + "new.zip";
    ASSERT_TRUE(makeArchive(zip, {{"new/hat.png", "a hat"}}));
    std::string content = files::read(zip).value_or("");
    server::offerPack(11, content);
    server::offerPack(12, content);
    startGame();
    for (const char* step : {"[1", "[3"}) see(text("downloadingResources") + " " + step);
    ASSERT_TRUE(isReady());
    EXPECT_EQ(files::read("new/hat.png"), "a hat");
    EXPECT_EQ(files::read(dataRoot() + ".ver"), "12");
    EXPECT_EQ(files::read(dataRoot() + "Images/.ver"), "12");

    openTitle();
    ASSERT_TRUE(isReady());
    EXPECT_THAT(asked(), ElementsAre(data, games)) << "they are there";

    server::reply("web/pack", {.body = content, .once = true});
    server::reply(data, R"({"result":1,"resources":[{"no":13,"url":")" + server::address() + "web/pack\"}]}");
    openTitle();
    ASSERT_TRUE(isReady());
    EXPECT_EQ(files::read(dataRoot() + ".ver"), "13") << "whatever its name";
}

// Without storage, packs lie beside the player's file until they are unpacked.
TEST_F(Title, EndsWhenAPackIsNone) {
    startGame({.hasStorage = false});
    ASSERT_TRUE(isReady());
    server::reply("web/packs/1.zip", "no archive");
    server::reply("web/core.sdb", "no player's file");
    for (const char* path :
         {"web/packs/1.zip", "web/core.sdb", "web/settings.properties", "web/none.zip", ""}) {
        server::reply(data,
                      R"({"result":1,"resources":[{"no":1,"url":")" + server::address() + path + "\"}]}");
        openTitle();
        close(text("downloadingResourcesFail"));
        EXPECT_EQ(GameManager::getResourceVersion(), 0) << path;
    }
    auto asked = phone::asked();
    EXPECT_EQ(std::count(asked.begin(), asked.end(), "exit"), 5);
    EXPECT_GT(files::read(folder.path + "core.sdb").value_or("").size(), 1000u);
}

// --- notices ----------------------------------------------------------------------------------------------

TEST_F(Title, SaysOneThingAfterTheOther) {
    startAsPlayer();
    ASSERT_TRUE(isReady());
    server::reply(
        data, {.body = R"({"result":1,"noticeList":["First %s","Second"],"rewardtime":1400000000,"rewards":[
        {"r_no":5,"itemNo":0,"rewardType":"cash","itemType":"dia","itemCnt":50,"comment":"100 % thanks"}]})",
               .once = true});
    openTitle();
    close("First %s");
    see("Second");
    EXPECT_FALSE(isSeen("100 % thanks"));
    ASSERT_TRUE(waitFor([&] { return asked().back() == "update_reward_v2.php"; }));
    EXPECT_EQ(server::requests().back()["r_no"], "6");

    // The app was closed before the player had read of it.
    server::reply(data, R"({"result":1,"smsAgree":0,"research":0})");
    openTitle();
    see("100 % thanks");
    EXPECT_FALSE(isSeen(text("smsAgreeTitle")));
    tap("OK");
    see(text("smsAgreeTitle"));
    EXPECT_FALSE(isSeen(text("researchTiltle")));
    EXPECT_EQ(UserStatus::getCash(), 50);
    openTitle();
    see(text("smsAgreeTitle"));
    EXPECT_FALSE(isSeen("100 % thanks"));
}

TEST_F(Title, EveryTwentiethStartOfADayCounts) {
    constexpr int everyStart = 43, many = 44;  // missions
    startAsPlayer();
    int starts = 0;
    auto enter = [&] {
        openTitle();
        EXPECT_TRUE(isReady());
        tap(anywhere);
        EXPECT_EQ(Quest::getQuest(everyStart)->current,
                  std::min(++starts, Quest::getQuest(everyStart)->total));
        return settings::get("ADDICT", -1);
    };
    EXPECT_EQ(enter(), 1);
    settings::set("ADDICT", 18);
    EXPECT_EQ(enter(), 19);
    EXPECT_EQ(Quest::getQuest(many)->current, 0);
    EXPECT_EQ(enter(), 0);
    EXPECT_EQ(Quest::getQuest(many)->current, 1);
    EXPECT_EQ(enter(), 1);
    EXPECT_EQ(enter(), 2);
    Clock::set(Clock::now() + 24 * 3600);
    EXPECT_EQ(enter(), 1);
}

// --- the picture ------------------------------------------------------------------------------------------

TEST_F(Title, WearsTheSeason) {
    startGame();
    ASSERT_TRUE(isReady());
    const struct {
        const char *market, *data, *picture, *music;
        Point logo;
    } cases[] = {
        {"TSTORE", R"("xmasEvent":0)", "main.jpg", "Sky_World_map-2.mp3", {780, 10}},
        {"TSTORE", R"("xmasEvent":1)", "main2.jpg", "carol.mp3", {70, 300}},
        {"TSTORE", R"("xmasEvent":1,"newYearEvent":true)", "main3.jpg", "carol.mp3", {70, 300}},
        {"TSTORE", R"("xmasEvent":0,"newYearEvent":true)", "main3.jpg", "Sky_World_map-2.mp3", {20, 10}},
        {"TAIWAN", R"("xmasEvent":0,"newYearEvent":false)", "dragon_lvsd_bg.jpg", "open_bg.mp3", {780, 470}},
    };
    for (auto& [market, news, picture, music, logo] : cases) {
        Market::set(market);
        server::reply(data, R"({"result":1,)" + std::string(news) + "}");
        openTitle();
        ASSERT_TRUE(isReady());
        auto heard = sound::played();
        ASSERT_FALSE(heard.empty()) << news;
        EXPECT_EQ(heard.back(), std::string("Sounds/") + music) << news;
        auto& art = Director::get().running()->firstChild()->children().front()->children();
        auto shown = dynamic_cast<Sprite*>(art.front().get());
        EXPECT_EQ(shown->getTexture(), Sprite::file(picture)->getTexture()) << news;
        EXPECT_TRUE(std::any_of(art.begin(), art.end(), [at = logo](auto& node) {
            return node->getPosition() == at;
        })) << news;
    }
}

}  // namespace
