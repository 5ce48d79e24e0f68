#include "server/fights.h"
#include "server/world.h"
#include "tests/Server/sample_server.h"

#include <gmock/gmock.h>

#include <set>

namespace {

using namespace server;

using People = SampleServer;

// The members that each list of the game reads.
TEST_F(People, FitTheListsOfTheGame) {
    const std::vector<std::string> dragon{"d_no", "nick", "not_chosen", "d_hp", "d_att", "d_def", "d_lv",
                                          "d_ac", "d_cs", "d_g1",       "d_g2", "d_g3",  "d_g4",  "d_g5"},
        rival{"dragon_no", "name",         "level",   "hp",    "hp_add", "att",     "att_add", "def",
              "def_add",   "criticalPlus", "feePlus", "point", "rank",   "win_cnt", "capsule", "skin"};
    struct {
        Form form;
        std::vector<std::string> members;
    } lists[] = {
        {Form::Friend,
         {"user_no", "user_code", "name", "point", "top", "percent", "card", "status", "favorite", "gift_yn",
          "gift_able", "d_no", "level"}},
        {Form::Member, {"user_no", "user_code", "name", "g_point", "m_level"}},
        {Form::Partner, dragon},
        {Form::Partner, {"f_no"}},
        {Form::Bot, dragon},
        {Form::Bot, {"botNo"}},
        {Form::Rival, rival},
        {Form::Team, rival},
        {Form::Team, {"dragon_no2", "hp2", "att_add2", "dragon_no3", "def_add3", "skin3"}},
        {Form::Ranker, {"Nick", "Point", "Point_Month", "Rank", "win", "lose", "tag_win", "tag_lose"}},
        {Form::Speaker, {"nickname", "userno"}},
        {Form::Raider, {"user_rank", "user_point", "user_nick", "point", "active"}},
    };
    for (const Person& person : people())
        for (auto& [form, members] : lists) {
            Json row = rowFor(person, form);
            for (const std::string& member : members)
                ASSERT_FALSE(std::as_const(row)[member].isNull()) << person.name << " " << member;
        }
}

TEST_F(People, BringDragonsThatCanWin) {
    int strong = 0;
    for (const Person& person : people())
        for (const Person::Dragon& dragon : person.dragons) {
            Fighter fighter = fighterOf(dragon);
            EXPECT_EQ(fighter.element.size(), 1u) << person.name << " " << dragon.no;
            EXPECT_GE(fighter.hp, dragon.own.hp);
            strong += dragon.level >= 35 && fighter.hp * fighter.att / 100 * (100 + fighter.def) / 100 > 1800;
        }
    EXPECT_GE(strong, 10);
}

TEST_F(People, AreFoundByTheirCodes) {
    std::set<std::string> codes;
    std::vector<Person> all = people();
    for (const Person& person : all) EXPECT_TRUE(codes.insert(person.code).second) << person.code;
    EXPECT_EQ(byCode(all[5].code)->name, all[5].name);
    EXPECT_EQ(byNumber(all.back().no)->name, all.back().name);
    EXPECT_FALSE(byCode("") || byCode("k000000") || byNumber(0));
}

TEST_F(People, AreFriendsAsTheStoreSays) {
    EXPECT_EQ(friendsOf("1").size(), 10u);
    store::save("friends", "1", Json::list({people()[3].code, "nobody"}));
    ASSERT_EQ(friendsOf("1").size(), 1u);
    EXPECT_EQ(friendsOf("1")[0].name, people()[3].name);
    EXPECT_EQ(friendsOf("2").size(), 10u);
}

TEST_F(People, ShowTheirCaves) {
    auto detail = [](const std::string& code) { return ask("social/friend_detail.php", {{"code", code}}); };
    std::vector<Person> friends = friendsOf("1");
    Json best = detail(friends.front().code), beginner = detail(people().back().code);
    EXPECT_EQ(best["friend"].integer(), 1);
    EXPECT_EQ(beginner["friend"].integer(), 0);
    EXPECT_EQ(best["dragons"].elements().size(), friends.front().dragons.size());
    EXPECT_EQ(best["honors"].elements().size(), 25u);
    for (const char* shelf : {"books", "cards"})
        EXPECT_GT(best[shelf].members().size(), 3 * beginner[shelf].members().size()) << shelf;
    auto isDone = [](const Json& cave, const char* no) { return cave["quests"][no]["clear"].integer() == 1; };
    constexpr auto levelTen = "11", levelTwenty = "10";
    EXPECT_TRUE(isDone(best, levelTen) && isDone(best, levelTwenty));
    EXPECT_FALSE(isDone(beginner, levelTen) || isDone(beginner, levelTwenty));
    EXPECT_GT(best["honors"].elements()[0]["honorCnt"].integer(), 2500) << "for four of five stars";
    EXPECT_EQ(best["honors"].elements()[0]["honorLv"].integer(), 4);
    EXPECT_FALSE(best["titles"].isNull());
    EXPECT_EQ(detail("nobody")["result"].integer(), 0);
}

TEST_F(People, TalkInTheLanguagesOfTheChat) {
    for (const char* mood : {"greeting", "welcome", "talk", "question", "answer", "advice", "whisper",
                             "praise", "goodbye", "board"})
        for (const char* language : {"en", "ko", "jp", "cn"}) {
            auto all = lines(mood, language);
            EXPECT_GE(all.size(), 7u) << mood << language;
            EXPECT_THAT(all, testing::Contains(say(mood, language)));
        }
    for (const char* language : {"en", "ko", "jp", "cn"})
        EXPECT_EQ(lines("question", language).size(), lines("answer", language).size()) << language;
    EXPECT_EQ(lines("talk", "fr"), lines("talk", "en"));
    EXPECT_NE(lines("talk", "pol"), lines("talk", "en"));
    EXPECT_EQ(say("nothing", "en"), "");
}

}  // namespace
