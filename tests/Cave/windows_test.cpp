#include "Classes/Common/Alert.h"
#include "Classes/Common/Pictures/DragonPictures.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/Database.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/ScreenHooks.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Dragon/DragonBook.h"
#include "Classes/Model/Item/Card.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/Quest.h"
#include "Classes/Model/Player/Title.h"
#include "Classes/Model/Player/TutorialManager.h"
#include "Classes/Model/Player/UserStatus.h"
#include "desktop/player.h"
#include "engine/files/settings.h"
#include "engine/scene/scene.h"
#include "server/server.h"
#include "tests/support/game.h"

#include <gmock/gmock.h>

namespace {

// The windows of the cave, each on an empty screen.
class CaveWindowsTest : public GameTest {
protected:
    void SetUp() override {
        start({.drawing = false});
        giveDragon(3);
        Director::get().replace(Scene::of(Layer::create()));
    }
    void open(std::string_view window) {
        Screens::openWindow(window);
        settle();
    }
    static std::string nameOf(const Item* item) { return item->getName(); }
};

// --- the collection book ----------------------------------------------------------------------------------

// Fills the book up to a score.
void reach(int score) {
    ASSERT_TRUE(db::exec("test",
                         "UPDATE TB_DRAGON_BOOK SET D_EGG_GET = 0, D_CHILD1_GET = 0, D_CHILD2_GET = 0, "
                         "D_AUDLT_GET = 0"));
    for (auto& page : getDragonsForBook())
        for (const Dragon* dragon : page) {
            int stage = std::min(score, 6);
            if (stage) updateDragonBook(stage, dragon->getNo());
            score -= stage;
        }
    ASSERT_EQ(score, 0);
}

TEST_F(CaveWindowsTest, AHighScoreInTheBookAdvancesMissions) {
    struct Case {
        int score, advanced;
    };
    for (auto [score, advanced] : {Case{131, 0}, {132, 1}, {207, 1}, {208, 2}, {776, 2}, {777, 3}}) {
        ASSERT_TRUE(db::exec("test", "UPDATE TB_QUESTS SET Q_CURRENT = 0"));
        reach(score);
        open("BookPopup");
        see(std::to_string(score) + "/");
        EXPECT_EQ(db::value("test", "SELECT count(*) FROM TB_QUESTS WHERE Q_CURRENT > 0", 0), advanced)
            << score;
        tap("common/exit_2");
        settle();
    }
}

// --- missions ---------------------------------------------------------------------------------------------

TEST_F(CaveWindowsTest, AMissionGivesItsRewardOnce) {
    constexpr int done = 2, before = 1;
    ASSERT_TRUE(db::exec(
        "test", "UPDATE TB_QUESTS SET Q_CURRENT = Q_TOTAL, Q_CLEAR = (Q_NO = ?) WHERE Q_NO IN (?, ?)", before,
        before, done));
    Ref<Quest> quest = Quest::getQuest(done);
    int held = Item::getItemInfo(quest->rewardNo), points = UserStatus::getPoint();
    open("MissionPopup");
    tap("mission/tab2");
    settle();
    tap("Take reward");
    see("Your reward: " + quest->getRewardItemName());
    tap("OK");
    settle();
    EXPECT_FALSE(isSeen("Take reward"));
    EXPECT_TRUE(Quest::getQuest(done)->cleared);
    EXPECT_EQ(UserStatus::getPoint(), points + 1000);
    EXPECT_GE(Item::getItemInfo(quest->rewardNo), held);
}

// --- the bag ----------------------------------------------------------------------------------------------

TEST_F(CaveWindowsTest, TheBagShowsWhatThereIsOfEachKind) {
    constexpr int food = 1, gem = 5;
    ASSERT_TRUE(Item::updateUserItemByNo(food, 7, "test"));
    ASSERT_TRUE(Item::updateUserItemByNo(gem, 2, "test"));
    GameManager::getInstance()->itemToCode = 0;
    open("BagPopup");
    see(nameOf(Item::getItemByNo(food)));
    see("x7");
    EXPECT_FALSE(isSeen("common/top_code"));
    ASSERT_TRUE(Item::updateUserItemByNo(food, -3, "test"));
    see("x4");  // whoever has used it

    ASSERT_EQ(settings::get("showNewGem", 0), 1);
    tap("common/top_gem");
    see("x2");
    EXPECT_EQ(settings::get("showNewGem", 0), 0);
    EXPECT_EQ(settings::get("g5", 0), 1);
}

TEST_F(CaveWindowsTest, AnEggHatchesIntoTheCave) {
    constexpr int egg = 8, incubator = 15;
    ASSERT_TRUE(Item::updateUserItem(ItemType::Egg, egg, 1, "test"));
    ASSERT_TRUE(Item::updateUserItemByNo(incubator, 5, "test"));
    open("BagPopup");
    tap("common/top_egg");
    settle();
    tap(nameOf(Item::getEggByNo(egg)));
    tap("OK");
    gone("common/top_egg");
    EXPECT_EQ(Dragon::getVisibleDragon()->getNo(), egg);
}

TEST_F(CaveWindowsTest, TheBagListsTheCodesOfTraders) {
    server::reply(
        "trade/item_code_list.php",
        R"({"rs":1,"list":[{"itemNo":8,"itemCode":"ABCDEFGH12345678","count":1},{"itemNo":-99},5]})");
    GameManager::getInstance()->itemToCode = 1;
    open("BagPopup");
    tap("common/top_code");
    see(getEggPicture(8));
    tap(nameOf(Item::getEggByNo(8)));
    see("ABCD-EFGH-1234-5678");
    tap("OK");

    server::reply("trade/item_code_list.php", {.cut = true});
    tap("common/top_egg");
    tap("common/top_code");
    see("The connection was lost");
}

// --- cards ------------------------------------------------------------------------------------------------

TEST_F(CaveWindowsTest, TheAlbumCountsCardsByElement) {
    size_t all = Card::getAllCards().size();
    ASSERT_TRUE(Card::updateUserCard(3, 2));
    ASSERT_TRUE(Card::updateUserCard(4, 1));
    open("CardPopup");
    see("2/" + std::to_string(all));
    for (int element = 1; element <= 6; ++element) {
        auto type = static_cast<DragonType>(element);
        int owned = 0, there = 0;
        for (auto& card : Card::getAllCards())
            if (card->containsDragonType(type)) ++there, owned += card->count > 0;
        tap("common/elemen_" + std::to_string(element));
        see(std::to_string(owned) + "/" + std::to_string(there));
    }
}

TEST_F(CaveWindowsTest, ACardPackGivesItsCardsAtOnce) {
    Popup* pack = Screens::createWindow({"CardPackAnimation", 7});
    ASSERT_TRUE(pack);
    EXPECT_EQ(Card::getUserCards().size(), 7u);
    EXPECT_EQ(settings::get("showNewCard", 0), 1);
    pack->show(windowHost());
    settle(20);
    tap("common/exit_3");
    gone("common/exit_3");
}

// --- honors and titles ------------------------------------------------------------------------------------

TEST_F(CaveWindowsTest, AnHonorReachedIsShownWithItsBadge) {
    struct Case {
        int honor;
        const char* badge;
    };
    for (auto [honor, badge] : {Case{1, "honor/badge_pvp1"},
                                {5, "honor/badge_pvp5"},
                                {10, "honor/badge_war5"},
                                {25, "honor/badge_nurture5"}}) {
        screenHooks.honorReached(honor);
        see(badge);
        tap("OK");
        gone(badge);
    }
}

TEST_F(CaveWindowsTest, ATitleThatWasEarnedCanBeWorn) {
    ASSERT_TRUE(Title::earn(1, 4));
    open("SelectTitlePopup");
    see("1/48");
    tap(Point{180, 372});  // the first one, which was not earned
    settle();
    EXPECT_EQ(Title::getSelectedTitle(), 0);
    tap(Title::getMyEqTitleName(1, 4));
    see("honor/select_mark");
    EXPECT_EQ(Title::getSelectedTitle(), 2);
    tap(Point{350, 240});
    settle();
    see("1/48");
    tap(Point{351, 240});
    gone("1/48");
    open("SelectTitlePopup");
    see("1/48");
    tap(Point{180, 85});  // on the lowest strip
    gone("1/48");
}

// --- to another game --------------------------------------------------------------------------------------

TEST_F(CaveWindowsTest, ATwinTravelsForATicket) {
    constexpr int ticket = 361;
    constexpr auto gate = "sequel2/game_fortune/push_wh1_to_wh2_dragon.hb";
    ASSERT_TRUE(player::have(ticket, 1));
    struct {
        const char *reply, *words;
        int tickets, journeys;
    } const cases[] = {{R"({"rs":3})", "no home in that world", 1, 0},
                       {R"({"rs":77})", "The gate didn't open", 1, 0},
                       {R"({"rs":0})", "Have a good trip!", 0, 1}};
    for (auto [reply, words, tickets, journeys] : cases) {
        server::reply(gate, reply);
        open("TransDragonPopup");
        tap({442, 112});  // the other world
        tap("Off it goes");
        advance(6);
        see(words);
        settle();
        EXPECT_EQ(Item::getItemInfo(ticket), tickets) << reply;
        EXPECT_EQ(UserStatus::getTransCount(), journeys) << reply;
        if (tickets) tap("OK");
    }
    EXPECT_EQ(server::requests(gate).size(), 3u);
    EXPECT_EQ(server::requests(gate)[0]["data"].find("\"hp\""), std::string::npos) << "it is sealed";
}

// Without the ticket, which opens its window, nothing else would ask for it again.
TEST_F(CaveWindowsTest, AJourneyWithoutAnAnswerIsAskedAboutInTheCave) {
    constexpr auto gate = "sequel1/game_fortune/push_wh1_to_wh2_dragon.hb";
    ASSERT_TRUE(player::have(361, 1));
    for (const char* choice : {"Cancel", "OK"}) {
        server::reply(gate, server::Reply{.lost = true});
        open("TransDragonPopup");
        tap("Off it goes");
        advance(6);
        see("Nobody knows yet");
        server::reply(gate, R"({"rs":0})");
        Screens::open("CaveScene");
        settle();
        tap(choice);
        settle();
        EXPECT_EQ(Item::getItemInfo(361), choice == std::string_view("Cancel") ? 1 : 0);
    }
    see("Have a good trip!");
    EXPECT_EQ(UserStatus::getTransCount(), 1);
}

}  // namespace
