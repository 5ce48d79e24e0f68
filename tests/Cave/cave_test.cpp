#include "Classes/Cave/CaveScene.h"
#include "Classes/Model/Dragon/DragonBook.h"

#include "Classes/Common/Hub/VisitCave.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/Database.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/TutorialManager.h"
#include "Classes/Model/Player/UserStatus.h"
#include "engine/files/settings.h"
#include "engine/scene/scene.h"
#include "tests/support/game.h"

#include <gmock/gmock.h>

namespace {

constexpr int first = 3, second = 8;  // the species of the player's dragons

class CaveTest : public GameTest {
protected:
    void SetUp() override {
        start({.drawing = false});
        giveDragon(first);
        TutorialManager::updateBasicTutorialNum(TutorialManager::finished);
        ASSERT_TRUE(Dragon::rewardedDragon(second, {300, 120, 80}, 0, 12));
    }
    void enter() {
        Director::get().replace(CaveScene::createScene());
        settle();
    }
    void close(std::string_view button = "common/exit_2") {
        tap(button);
        settle();
    }
    static int honorCount(int no) { return Honor::getMyHonors()[static_cast<size_t>(no) - 1]->count; }
    static std::string nameOf(int species) { return Dragon::getDragon(species)->getName(); }
};

TEST_F(CaveTest, ATapInTheListMakesADragonTheMainOne) {
    enter();
    see(nameOf(first));
    tap(Point{52, 282});  // the newer one stands above
    see(nameOf(second));
    EXPECT_EQ(Dragon::getVisibleDragon()->getNo(), second);
    EXPECT_EQ(getDragonBook(3, second), 1);  // a grown child, since the player has been here
    EXPECT_EQ(getDragonBook(4, second), 0);
}

TEST_F(CaveTest, AGemComesOutForOneDiamond) {
    constexpr int gem = 5;
    int tag = Dragon::getVisibleDragon()->getTag();
    ASSERT_TRUE(Item::updateGem(tag, gem, 0));
    ASSERT_TRUE(player::setDiamonds(1));
    enter();
    tap("equip/" + Item::getItemByNo(gem)->getPhotoUrl());
    tap("OK");
    settle();
    EXPECT_EQ(Dragon::getMyDragonByTag(tag)->getGem(0), 0);
    EXPECT_EQ(UserStatus::getCash(), 0);
    EXPECT_TRUE(Item::getUserItem(ItemType::Gem).empty());

    ASSERT_TRUE(Item::updateGem(tag, gem, 0));
    settle();
    tap("equip/" + Item::getItemByNo(gem)->getPhotoUrl());
    see("Go to the diamond shop?");
    tap("Cancel");
    EXPECT_EQ(Dragon::getMyDragonByTag(tag)->getGem(0), gem);
}

TEST_F(CaveTest, OldPortalPiecesAreExchanged) {
    constexpr int old = 450;
    Ref<Item> piece = Item::getItemByNo(old);
    ASSERT_TRUE(piece);
    ASSERT_TRUE(Item::updateUserItemByNo(old, 3, "test"));
    enter();
    see(piece->getName());
    EXPECT_EQ(Item::getItemInfo(old), 0);
    EXPECT_EQ(Item::getItemInfo(piece->getfRate()), 3 * piece->getRate());
}

// --- another player's cave --------------------------------------------------------------------------------

std::string friendsCave(int day, int isFriend) {
    return R"({"dragons":[{"no":13,"hp":500,"at":60,"df":50,"lv":22}],"books":{"13":4},)"
           R"("quests":{"1":{"cur":1,"clear":false}},"cards":{"4":2},)"
           R"("honors":[{"honorNo":1,"honorCnt":9,"honorLv":2},{"honorNo":7,"honorCnt":9,"honorLv":5}],)"
           R"("titles":1,"servTime":)" +
           std::to_string(day) + R"(,"friend":)" + std::to_string(isFriend) + "}";
}

TEST_F(CaveTest, VisitsToFriendsCountOnceADay) {
    constexpr int visits = 13;
    struct Visit {
        int day, isFriend, counted;
    };
    for (auto [day, isFriend, counted] : {Visit{20, 0, 0}, {20, 1, 1}, {20, 1, 1}, {21, 1, 2}}) {
        visitCave(Reply::parse(friendsCave(day, isFriend)));
        settle();
        EXPECT_EQ(honorCount(visits), counted) << day;
        close("common/exit_3");
    }
}

TEST_F(CaveTest, AFriendsCaveIsOnlyLookedAt) {
    settings::set("showNewCard", 1);
    int missions = db::value("test", "SELECT sum(Q_CURRENT) FROM TB_QUESTS", 0);
    visitCave(Reply::parse(friendsCave(1, 1)));
    see(nameOf(13));
    EXPECT_FALSE(isSeen("cave/bt_inven"));
    EXPECT_FALSE(isSeen("cave/new"));

    tap("cave/bt_honor");
    see("2 / 115");  // an honor that isn't at its place doesn't count
    close();
    tap("language/bt_mission");
    settle();
    EXPECT_FALSE(isSeen("Take reward"));
    close();
    tap("cave/bt_card");
    see("1/");
    close();
    tap("cave/bt_book");
    see("4/");
    close();
    EXPECT_EQ(settings::get("showNewCard", 0), 1);
    EXPECT_EQ(db::value("test", "SELECT sum(Q_CURRENT) FROM TB_QUESTS", 0), missions);
}

TEST_F(CaveTest, ADamagedReplyShowsAnEmptyCave) {
    for (const char* reply : {"[]", "7", R"({"dragons":5,"honors":"x","cards":[1],"titles":null})"}) {
        visitCave(Reply::parse(reply));
        settle();
        tap("cave/bt_honor");
        see("0 / 115");
        close();
        close("common/exit_3");
    }
}

}  // namespace
