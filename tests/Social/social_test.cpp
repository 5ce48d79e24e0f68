#include "Classes/Common/Screens.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/Honor.h"
#include "server/server.h"
#include "tests/support/game.h"

namespace {

class Social : public GameTest {
protected:
    void SetUp() override {
        start({.drawing = false});
        giveDragon(3);
    }
    static std::string row(int no, const char* name, const char* more = "") {
        std::string number = std::to_string(no);
        return "{\"user_no\":" + number + ",\"user_code\":\"k" + number + "\",\"name\":\"" + name +
               "\",\"percent\":\"7\",\"card\":\"9\",\"d_no\":3,\"level\":20" + more + "}";
    }
    static void listOf(std::initializer_list<std::string> rows) {
        std::string all;
        for (auto& one : rows) all += (all.empty() ? "" : ",") + one;
        server::reply("social/friend_list.php", "{\"friends\":[" + all + "]}");
    }
    void open() {
        Screens::openWindow("SocialPopup");
        see("1000 Max");
        settle();
    }
    static size_t asked(const char* path) { return server::requests(path).size(); }
};

TEST_F(Social, OneFriendsGiftIsReceivedOnceAndAnotherSentBack) {
    listOf({row(11, "Ann", ",\"gift_yn\":1,\"gift_able\":1"), row(12, "Bob", ",\"gift_able\":0")});
    server::reply("social/accept_gift.php", R"({"item":{"no":84,"cnt":2}})");
    server::reply("social/send_gift.php", R"({"result":1,"servTime":500})");
    open();
    EXPECT_FALSE(isSeen("language/bt_send_elemental")) << "what waits comes first";
    tap("language/bt_receive_elemental");
    see("x 2");
    EXPECT_EQ(Item::getItemInfo(84), 2);
    tap("OK");
    gone("language/bt_receive_elemental");

    tap("language/bt_send_elemental");
    tap("OK");  // before any stone is chosen
    settle();
    EXPECT_EQ(asked("social/send_gift.php"), 0u);
    tap("OK");
    settle();
    tap("item/medium/87");
    tap("OK");
    gone("language/bt_send_elemental");
    auto sent = server::requests("social/send_gift.php").back();
    EXPECT_EQ(sent["code"] + sent["element"], "k116");
    EXPECT_EQ(Honor::loadHonorGiftData(), 500);
}

// A gift that the player's file can't take isn't shown as received.
TEST_F(Social, WhatIsNotStoredIsNotShown) {
    listOf({row(11, "Ann", ",\"gift_yn\":1")});
    server::reply("social/accept_gift.php", R"({"item":{"no":987654,"cnt":2}})");
    open();
    tap("language/bt_receive_elemental");
    settle();
    EXPECT_FALSE(isSeen("x 2"));
}

TEST_F(Social, AllGiftsComeTogether) {
    listOf({row(11, "Ann", ",\"gift_yn\":1"), row(12, "Bob", ",\"gift_yn\":1")});
    server::reply("social/accept_gift_all.php", R"({"result":1,"item":[1,0,0,0,0,3]})");
    open();
    tap("Collect");
    see("x 3");
    EXPECT_EQ(Item::getItemInfo(11), 1);
    EXPECT_EQ(Item::getItemInfo(87), 3);
    tap("OK");
    settle();
    tap("Collect");
    see("No gifts are waiting");
    EXPECT_EQ(asked("social/accept_gift_all.php"), 1u);
}

TEST_F(Social, ARefusedVisitOpensNothing) {
    listOf({row(11, "Ann")});
    server::reply("social/friend_detail.php", R"({"result":0,"msg":"Not today."})");
    open();
    tap("language/bt_cave");
    see("Not today.");
    tap("OK");
    see("Ann");
}

TEST_F(Social, FriendsAreSearchedByWholeNamesAndCodes) {
    listOf({row(11, "Ann"), row(12, "Annabel")});
    open();
    struct {
        const char* typed;
        bool ann, annabel;
    } const cases[] = {{"Ann", true, false}, {"k12", false, true}, {"ann", false, false}};
    for (auto [typed, ann, annabel] : cases) {
        tap("Friend Code, Nickname");
        type(typed);
        tap("social/bt_find");
        settle();
        EXPECT_EQ(isSeen("7%"), ann || annabel) << typed;
        EXPECT_EQ(isSeen("Annabel"), annabel) << typed;
        EXPECT_EQ(isSeen("Nobody has this name"), !ann && !annabel) << typed;
        tap("Cancel");
    }
}

TEST_F(Social, PeopleAreFoundByTheirCodes) {
    open();
    tap("OK");  // ten friends are an honor
    tap("language/book_tab3_off");
    tap("Friend Code, Nickname");
    type("KD4BE07");
    tap("social/bt_find");
    see("Mira");
    tap("language/bt_cave");
    see("cave/bt_honor");
}

}  // namespace
