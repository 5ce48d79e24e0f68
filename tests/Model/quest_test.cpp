#include "Classes/Manager/Market.h"
#include "Classes/Model/Dragon/DragonBook.h"
#include "Classes/Model/Player/UserStatus.h"
#include "tests/Model/collector.h"

namespace {

class Quests : public Collector {
protected:
    static std::string progress(int no) {
        Quest* quest = Quest::getQuest(no);
        return quest ? format("%d/%d%s", quest->current, quest->total, quest->cleared ? " done" : "") : "";
    }
};

TEST_F(Quests, MissionIsFollowedFromTheFirstHatchlingToItsReward) {
    ASSERT_TRUE(Item::updateItemDataSet(
        Reply::parse(R"([{"ITEM_NO":"15","ITEM_NAME":"tonic","TYPE":"ETC","PHOTO_URL":"15"}])")));
    EXPECT_TRUE(Quest::updateQuestStatus("H"));
    EXPECT_EQ(settings::get("showNewMission", 0), 1);
    EXPECT_EQ(progress(1) + progress(2) + progress(3) + progress(30), "1/11/51/101/30");
    settings::removeAll();
    for (int i = 0; i < 3; ++i) EXPECT_TRUE(Quest::updateQuestStatus("H"));
    EXPECT_FALSE(settings::has("showNewMission"));
    EXPECT_TRUE(Quest::updateQuestStatus("H"));
    EXPECT_EQ(settings::get("showNewMission", 0), 1);
    EXPECT_EQ(progress(1) + " " + progress(2), "1/1 5/5");

    Ref<Quest> quest = Quest::getQuest(2);
    EXPECT_EQ(quest->getRewardItemName(), "tonic");
    without("TB_USE_LOG2", [&] { EXPECT_FALSE(quest->receiveReward()); });
    EXPECT_EQ(progress(2), "5/5");
    EXPECT_EQ(Item::getItemInfo(15), 0);
    EXPECT_TRUE(quest->receiveReward());
    EXPECT_FALSE(quest->receiveReward()) << "once only";
    EXPECT_EQ(lastLogged(), "ITEM 15 2 GET 0 동굴 미션 보상");
    EXPECT_EQ(Item::getItemInfo(15), 2);
    EXPECT_EQ(progress(2), "5/5 done");
}

TEST_F(Quests, EggsAreRewardsToo) {
    knowDragons(200);
    for (auto [mission, dragon] : {std::pair(49, 34), {55, 54}, {56, 191}}) {
        EXPECT_TRUE(Quest::getQuest(mission)->receiveReward());
        EXPECT_TRUE(haveEgg(dragon)) << dragon;
    }
}

TEST_F(Quests, CodesAdvanceTheirMissionsOnly) {
    struct {
        const char* code;
        std::vector<int> missions;
    } cases[] = {
        {"W", {5, 14, 19}}, {"w", {6, 15, 20}}, {"WF", {26}}, {"DB5", {54}},
        {"COMBO", {48}},    {"X", {}},          {"", {}},
    };
    for (auto& [code, missions] : cases) {
        ASSERT_TRUE(db::exec("test", "UPDATE TB_QUESTS SET Q_CURRENT = 0"));
        EXPECT_TRUE(Quest::updateQuestStatus(code));
        EXPECT_EQ(count("SELECT sum(Q_CURRENT) FROM TB_QUESTS"), static_cast<int>(missions.size())) << code;
        for (int no : missions) EXPECT_TRUE(progress(no).starts_with("1/")) << code << " " << no;
    }
}

TEST_F(Quests, WordsFollowTheDevicesLanguage) {
    std::string title = Quest::getQuest(9)->title, comment = Quest::getQuest(9)->comment;
    ASSERT_TRUE(db::exec("test", "UPDATE TB_QUESTS SET Q_TITLE = 'Pierwsze kroki', Q_COMMENT = ''"));
    EXPECT_EQ(Quest::getQuest(9)->title, title);
    EXPECT_EQ(Quest::getQuest(9)->comment, comment);
}

TEST_F(Quests, SeedingKeepsProgress) {
    auto quests = Quest::getQuestList();
    ASSERT_EQ(quests.size(), 56u);
    EXPECT_EQ(quests[0]->no, 9);
    EXPECT_EQ(quests[55]->no, 56);
    for (auto& quest : quests) EXPECT_FALSE(quest->title.empty() || quest->comment.empty()) << quest->no;
    ASSERT_TRUE(Quest::updateQuestStatus("PK"));
    ASSERT_TRUE(db::exec("test", "DELETE FROM TB_QUESTS WHERE Q_NO IN (30, 56)"));
    Market::set("TAIWAN");
    ASSERT_TRUE(Quest::updateQuestDataSet());
    EXPECT_EQ(Quest::getQuestList().size(), 55u);
    EXPECT_EQ(progress(45), "1/30");

    auto friends = Quest::getQuestListFriends(Reply::parse(R"({"9":{"cur":1,"clear":1},"51":{"cur":"1"}})"));
    EXPECT_TRUE(friends[0]->cleared);
    EXPECT_EQ(friends[0]->current + friends[2]->current, 2);
    EXPECT_EQ(friends[44]->current, 0);
}

TEST_F(Quests, WrongMarksAreTakenBack) {
    ASSERT_TRUE(db::exec("test", "UPDATE TB_QUESTS SET Q_CLEAR = 1, Q_CURRENT = 5 WHERE Q_NO IN (2, 3)"));
    Quest::resetWrongClear();
    EXPECT_EQ(progress(2) + " " + progress(3), "5/5 done 5/10");
}

TEST_F(Quests, BossesAreBeatenInTheirOrder) {
    int diamonds = UserStatus::getCash();
    for (int beaten = 0; beaten < 2; ++beaten) EXPECT_TRUE(Quest::updateBossMission());
    for (int boss : {2, 3, 4}) EXPECT_EQ(Quest::determineBossMission(boss), boss == 3) << boss;
    EXPECT_EQ(UserStatus::getCash(), diamonds + 10);
}

}  // namespace
