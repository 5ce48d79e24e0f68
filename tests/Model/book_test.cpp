#include "Classes/Manager/Market.h"
#include "Classes/Model/Dragon/DragonBook.h"
#include "tests/Model/collector.h"

#include <map>
#include <set>

namespace {

class Book : public Collector {};

int held(int egg) {
    for (auto& one : getMyEggs())
        if (one->getNo() == egg) return one->getCnt();
    return 0;
}

TEST_F(Book, EggsAreCountedMarkedAndLogged) {
    knowDragons(5);
    ASSERT_TRUE(Item::updateItemDataSet(Reply::parse(
        R"([{"ITEM_NO":"0","ITEM_NAME":"mystery","TYPE":"EGG","D_STATUS":"EGG","D_RATE":"0"}])")));
    struct {
        int no, change, left;
        const char* logged;
        int counted;  // for the honor
        bool isNew;
    } cases[] = {
        {5, 1, 1, "EGG 5 1 GET 1 test", 1, true},    {5, 2, 3, "EGG 5 2 GET 2 test", 2, false},
        {5, -3, 0, "EGG 5 -3 USE 4 test", 2, false}, {0, 4, 4, "EGG 0 4 GET 4 test", 2, true},
        {0, -1, 3, "EGG 0 -1 USE 5 test", 2, false},
    };
    for (auto& [no, change, left, logged, counted, isNew] : cases) {
        settings::removeAll();
        EXPECT_EQ(updateEgg(no, change), EggChanged);
        EXPECT_EQ(lastLogged(), logged);
        EXPECT_EQ(held(no), left) << logged;
        EXPECT_EQ(settings::get(format("d%d", no), 0) + settings::get("showNewEgg", 0), isNew ? 2 : 0)
            << logged;
        EXPECT_EQ(settings::get("newDragon5", 0), logged == cases[0].logged) << logged;
        EXPECT_FALSE(settings::has("newDragon0"));
        EXPECT_EQ(Honor::getMyHonors().at(20)->count, counted) << logged;
    }
    EXPECT_EQ(getMyEggs().at(0)->getName(), "mystery");
    EXPECT_TRUE(getDragonsList().empty());

    for (int egg = 3; egg < 25; ++egg) EXPECT_EQ(updateEgg(2, 1), EggChanged) << egg;
    EXPECT_EQ(updateEgg(2, 1), EggHonor);
    without("TB_USE_LOG2", [] { EXPECT_EQ(updateEgg(2, 1), EggFailed); });
    EXPECT_EQ(held(2), 23);
}

TEST_F(Book, CombinationTakesThreeEggsOrNone) {
    knowDragons(9);
    for (auto [egg, count] : {std::pair(3, 1), {4, 3}}) ASSERT_TRUE(updateEgg(egg, count));
    EXPECT_FALSE(updateEggWithComb(9, 4, 3, 3));
    EXPECT_FALSE(updateEggWithComb(9, 4, 4, 8));
    EXPECT_EQ(held(3) * 100 + held(4) * 10 + held(9), 130);
    EXPECT_TRUE(updateEggWithComb(9, 4, 3, 4));
    EXPECT_EQ(held(3) * 100 + held(4) * 10 + held(9), 11);
    EXPECT_TRUE(haveEgg(9));
    EXPECT_FALSE(haveEgg(3));
}

TEST_F(Book, HighestStageIsKeptOnTheSharedPage) {
    knowDragons(300);
    struct {
        int stage, no, page, whole;
        bool isNew;
    } cases[] = {
        {4, 126, 149, 4, true}, {5, 149, 149, 5, false}, {4, 109, 149, 5, false}, {1, 128, 149, 5, false},
        {2, 297, 298, 2, true}, {3, 288, 298, 3, true},  {6, 295, 298, 6, true},  {1, 6, 6, 1, true},
        {7, 6, 6, 1, false},    {0, 6, 6, 1, false},     {3, 999, 999, 0, false},
    };
    for (auto& [stage, no, page, whole, isNew] : cases) {
        settings::removeAll();
        updateDragonBook(stage, no);
        int sum = 0;
        for (int column : {1, 2, 3, 4}) sum += getDragonBook(column, page);
        EXPECT_EQ(sum, whole) << stage << " of " << no;
        EXPECT_EQ(settings::get(format("newDragon%d", page), 0), isNew) << stage << " of " << no;
        EXPECT_EQ(settings::get("showNewBook", 0), isNew);
    }
    int64_t before = db::state();
    updateDragonBook(5, 126);
    EXPECT_EQ(db::state(), before) << "what is known is not written again";
}

// Numbers as "1-3, 5".
std::set<int> expand(const char* ranges) {
    std::set<int> all;
    for (int first, last; *ranges; ranges += *ranges == ',') {
        char* end;
        first = last = static_cast<int>(std::strtol(ranges, &end, 10));
        if (*end == '-') last = static_cast<int>(std::strtol(end + 1, &end, 10));
        for (int no = first; no <= last; ++no) all.insert(no);
        ranges = end;
    }
    return all;
}

std::map<int, Ref<Dragon>> entries(const DragonBook& book) {
    std::map<int, Ref<Dragon>> all;
    for (size_t page = 0; page < book.size(); ++page)
        for (auto& dragon : book[page]) {
            EXPECT_TRUE(all.emplace(dragon->getNo(), dragon).second) << dragon->getNo() << " is there twice";
            EXPECT_EQ(page, dragon->getNo() == 7 ? 6 : static_cast<size_t>(dragon->getNo() - 1) % 6);
        }
    return all;
}

TEST_F(Book, LooksOfADragonHaveOneEntry) {
    knowDragons(320);
    const std::set<int> hidden = expand("125-148,193-194,217-226,228-233,235-237,239-241,243-245,247-249,251-"
                                        "253,255-257,259-261,263-265,267-269,"
                                        "271-273,275-277,279-281,287,288,291-293,295-297,311-314");
    const std::set<int> hiddenOfFriends = expand(
        "126-128,130-132,134-136,138-140,142-144,146-154,217-226,228-230,232-234,236-238,240-242,244-246,248-"
        "250,"
        "252-254,256-258,260-262,264-266,268-270,272-274,276-278,280-282,287,288,291-293,295-297,311-314");
    std::string theirs;
    for (int no = 1; no <= 320; ++no) theirs += format(R"(,"%d":%d)", no, no % 7);
    auto own = entries(getDragonsForBook());
    auto friends = entries(getDragonsForBookFriends(Reply::parse("{\"1005\":4" + theirs + "}")));
    for (int no = 1; no <= 320; ++no) {
        EXPECT_EQ(own.count(no), !hidden.count(no)) << no;
        EXPECT_EQ(friends.count(no), !hiddenOfFriends.count(no)) << no;
    }
    // Unseen, egg, child, grown child, adult and its two capsules.
    constexpr int levels[] = {-1, 0, 1, 10, 20, 40, 40}, capsules[] = {0, 0, 0, 0, 0, 1, 2};
    for (int no = 14; no < 21; ++no) {
        EXPECT_EQ(friends[no]->getLevel(), levels[no - 14]);
        EXPECT_EQ(friends[no]->getCapsule(), capsules[no - 14]);
    }
    EXPECT_EQ(own[1]->getLevel(), -1);

    Market::set("HONGKONG");
    own = entries(getDragonsForBook());
    EXPECT_EQ(own.size(), 104u);
    for (int no : {97, 99, 108}) EXPECT_FALSE(own.count(no)) << no;
}

}  // namespace
