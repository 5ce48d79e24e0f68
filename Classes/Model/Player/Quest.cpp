/*
 * Keeps the cave's missions in TB_QUESTS, from two tables: one of missions with their goals and
 * rewards, one of codes with the missions they advance. updateQuestDataSet writes the missions
 * into the player's file, updateQuestStatus adds to their counts, and getQuestList reads them back
 * as objects for the screens. receiveReward then grants the reward and marks the mission in a
 * single step. The count of beaten field bosses stands apart from this, in TB_USER.
 */
#include "Classes/Model/Player/Quest.h"

#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Database.h"
#include "Classes/Manager/Market.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/UserStatus.h"
#include "engine/files/settings.h"

#include <algorithm>
#include <array>

namespace {

// In the order of the list. A mission's title is the text "mission" with that number, its comment the next
// one.
struct Mission {
    // {9, 1, 1, 16, 10} is mission 9 with the texts "mission1" and "mission2", to be done once,
    // for 10 of item 16.
    int no, text, total, reward, rewardCount;
};
// The order here becomes Q_ORDER_NO when a row is inserted. Rows that a player's file already has
// are left alone, so moving or changing an entry doesn't reach them.
constexpr Mission missions[] = {
    {9, 1, 1, 16, 10},     {50, 99, 1, 82, 1},    {51, 101, 1, 9, 1},    {52, 103, 1, 7, 1},
    {53, 105, 1, 83, 1},   {54, 107, 1, 41, 1},   {1, 3, 1, 15, 1},      {2, 5, 5, 15, 2},
    {3, 7, 10, 18, 3},     {30, 9, 30, 42, 5},    {33, 11, 1, 15, 1},    {34, 13, 15, 42, 2},
    {35, 15, 30, 40, 2},   {11, 17, 1, 18, 3},    {10, 19, 1, 17, 3},    {4, 21, 100, 11, 10},
    {5, 23, 100, 12, 10},  {6, 25, 100, 13, 10},  {7, 27, 100, 14, 10},  {8, 29, 100, 16, 3},
    {12, 31, 100, 15, 3},  {31, 33, 300, 16, 5},  {32, 35, 500, 16, 7},  {13, 37, 300, 11, 20},
    {14, 39, 300, 12, 20}, {15, 41, 300, 13, 20}, {16, 43, 300, 14, 20}, {17, 45, 300, 16, 5},
    {18, 47, 500, 11, 30}, {19, 49, 500, 12, 30}, {20, 51, 500, 13, 30}, {21, 53, 500, 14, 30},
    {22, 55, 500, 16, 7},  {23, 57, 100, 11, 10}, {24, 59, 100, 12, 10}, {25, 61, 100, 13, 10},
    {26, 63, 100, 14, 10}, {27, 65, 1, 40, 1},    {28, 67, 1, 40, 2},    {29, 69, 1, 40, 3},
    {36, 71, 100, 16, 2},  {37, 73, 300, 16, 3},  {38, 75, 500, 16, 5},  {39, 77, 20, 41, 1},
    {40, 79, 50, 40, 2},   {41, 81, 100, 40, 3},  {42, 83, 1, 16, 1},    {43, 85, 500, 7, 1},
    {44, 87, 1, 10, 1},    {45, 89, 30, 41, 1},   {46, 91, 1, 40, 1},    {47, 93, 200, 42, 2},
    {48, 95, 1, 15, 1},    {49, 97, 1, 1000, 1},  {55, 109, 1, 1001, 1}, {56, 111, 1, 1002, 1},
};

std::string titleOf(const Mission& mission) { return text("mission" + std::to_string(mission.text)); }
std::string commentOf(const Mission& mission) { return text("mission" + std::to_string(mission.text + 1)); }

// Which missions a code advances.
struct Event {
    std::string_view code;
    // A shorter list is filled up with 0. No mission has that number, so the places left over
    // match no row in the queries below.
    std::array<int, 4> missions;
};
// Codes differ by case: "W" and "w" advance different missions. One report counts for its whole
// list, so a single "E" adds to missions 9, 4, 13 and 18 at once.
constexpr Event events[] = {
    {"E", {9, 4, 13, 18}}, {"W", {5, 14, 19}},   {"w", {6, 15, 20}},    {"F", {7, 16, 21}},
    {"S", {8, 17, 22}},    {"D", {36, 37, 38}},  {"H", {1, 2, 3, 30}},  {"C2", {11}},
    {"A", {10}},           {"EF", {23}},         {"SF", {24}},          {"FF", {25}},
    {"WF", {26}},          {"DP", {33, 34, 35}}, {"col", {12, 31, 32}}, {"col3", {27}},
    {"col5", {28}},        {"col10", {29}},      {"BC", {49}},          {"BC2", {55}},
    {"DBC", {56}},         {"DB", {39, 40, 41}}, {"DB1", {50}},         {"DB2", {51}},
    {"DB3", {52}},         {"DB4", {53}},        {"DB5", {54}},         {"KILLER", {47}},
    {"PK", {45}},          {"ES", {42}},         {"WHM", {43}},         {"WHA", {44}},
    {"BOXNOTOPEN", {46}},  {"COMBO", {48}},      {"CD1", {57}},         {"CD2", {58}},
};

// Rewards that are a dragon's egg.
struct Egg {
    int reward, dragon;
    const char* name;
};
constexpr Egg eggs[] = {{1000, 34, "blackDragon"}, {1001, 54, "whiteDragon"}, {1002, 191, "glacierDragon"}};
// The query in getQuestList has the same bound written out, and the two must agree.
constexpr int mostItems = 999;

// Null means that the reward is an ordinary item. Otherwise the pointer goes into the constant
// table and stays valid.
const Egg* eggOf(int reward) {
    auto egg =
        std::find_if(std::begin(eggs), std::end(eggs), [&](auto& one) { return one.reward == reward; });
    return egg == std::end(eggs) ? nullptr : egg;
}

}  // namespace

// For an egg the reward's number is replaced by the dragon's: 1000 becomes an egg of dragon 34.
Reward Quest::getReward() const {
    const Egg* egg = eggOf(rewardNo);
    return {egg ? Reward::Egg : Reward::Item, egg ? egg->dragon : rewardNo, rewardCount};
}

std::string Quest::getRewardItemName() const {
    const Egg* egg = eggOf(rewardNo);
    return egg ? text(egg->name) : rewardItemName;
}

bool Quest::receiveReward() {
    static const std::string reason = "동굴 미션 보상";
    const Egg* egg = eggOf(rewardNo);
    // Besides a reward already taken, this turns down a number above 999 that the egg table lacks,
    // such as 1003, before anything is written.
    if (cleared || (!egg && rewardNo > mostItems)) return false;
    db::Scope scope;
    // Grant, mark and commit run in this order and stop at the first failure. The member takes the
    // result of the whole chain, so after a failure it stays false and the reward can be asked for
    // again.
    return cleared =
               (egg ? Item::updateUserItem(ItemType::Egg, egg->dragon, rewardCount, reason)
                    : Item::updateUserItemByNo(rewardNo, rewardCount, reason)) &&
               db::exec("Quest::receiveReward", "UPDATE TB_QUESTS SET Q_CLEAR = 1 WHERE Q_NO = ?", no) &&
               scope.commit();
}

Quest::List Quest::getQuestList() {
    // The bound on ITEM_NO stands in the join's condition. In a WHERE it would drop the missions
    // whose reward is an egg, as these have no item to join.
    return db::list(
        "Quest::getQuestList",
        "SELECT Q_NO, Q_TITLE, Q_COMMENT, Q_TOTAL, Q_CURRENT, Q_CLEAR, Q_GET_ITEM_NO, Q_GET_ITEM_NO_CNT, "
        "ITEM_NAME, PHOTO_URL FROM TB_QUESTS LEFT JOIN TB_ITEMS_NEW ON ITEM_NO = Q_GET_ITEM_NO AND ITEM_NO "
        "<= 999 "
        "ORDER BY Q_ORDER_NO",
        [](const db::Row& row) {
            Ref<Quest> quest = create();
            row.read(0, quest->no, quest->title, quest->comment, quest->total, quest->current, quest->cleared,
                     quest->rewardNo, quest->rewardCount, quest->rewardItemName, quest->rewardPicture);
            // The file keeps the words of the language in which it was begun.
            if (auto its = std::ranges::find(missions, quest->no, &Mission::no); its != std::end(missions)) {
                quest->title = titleOf(*its);
                quest->comment = commentOf(*its);
            }
            return quest;
        });
}

// Takes the missions from the player's own file and replaces count and mark in memory with those
// of the reply; the database isn't changed.
Quest::List Quest::getQuestListFriends(const Reply& progress) {
    List quests = getQuestList();
    for (Quest* quest : quests) {
        Reply friends = progress[std::to_string(quest->no).c_str()];
        quest->current = friends.integer("cur");
        quest->cleared = friends.integer("clear") == 1;
    }
    return quests;
}

Quest* Quest::getQuest(int no) {
    for (Quest* quest : getQuestList())
        if (quest->no == no) return quest;
    return nullptr;
}

bool Quest::updateQuestStatus(std::string_view code) {
    auto event =
        std::find_if(std::begin(events), std::end(events), [&](auto& one) { return one.code == code; });
    if (event == std::end(events)) return true;
    // The binding and both queries are made for exactly four numbers. A code that advances a fifth
    // mission needs all of them widened together.
    auto [first, second, third, fourth] = event->missions;
    // Has to be read before the update. Mission 4 at 99 of 100 is about to be completed;
    // afterwards it would look like one that was completed long ago.
    bool completes = db::value("Quest::updateQuestStatus1",
                               "SELECT count(*) FROM TB_QUESTS WHERE Q_NO IN (?, ?, ?, ?) AND "
                               "Q_CURRENT = Q_TOTAL - 1",
                               0, first, second, third, fourth) > 0;
    // The condition on Q_TOTAL stops the count at its goal, so further reports of the same code
    // leave a finished mission as it is.
    if (!db::exec("Quest::updateQuestStatus2",
                  "UPDATE TB_QUESTS SET Q_CURRENT = Q_CURRENT + 1 WHERE Q_NO IN (?, ?, ?, ?) AND "
                  "Q_CURRENT < Q_TOTAL",
                  first, second, third, fourth))
        return false;
    if (completes) settings::set("showNewMission", 1);
    return true;
}

bool Quest::updateQuestDataSet() {
    bool fewer = Market::current().isSmall;
    db::Scope scope;
    int place = 0;
    for (const Mission& mission : missions) {
        // Counted before the skip, so a mission's place is the same in each market.
        ++place;
        if (fewer && mission.no == 56) continue;
        if (!db::exec("Quest::updateQuestDataSet",
                      "INSERT OR IGNORE INTO TB_QUESTS (Q_NO, Q_TITLE, Q_COMMENT, Q_TOTAL, Q_GET_ITEM_NO, "
                      "Q_GET_ITEM_NO_CNT, Q_ORDER_NO) VALUES (?, ?, ?, ?, ?, ?, ?)",
                      mission.no, titleOf(mission), commentOf(mission), mission.total, mission.reward,
                      mission.rewardCount, place))
            return false;
    }
    return scope.commit();
}

// A mission whose mark is taken away here can give its reward later; marked missions with a full
// count keep their mark.
void Quest::resetWrongClear() {
    (void)db::exec("Quest::resetWrongClear",
                   "UPDATE TB_QUESTS SET Q_CLEAR = 0 WHERE Q_CURRENT < Q_TOTAL AND Q_CLEAR = 1");
}

int Quest::getBossMission() { return db::value("Quest::getBossMission", "SELECT B_MISSION FROM TB_USER", 0); }

// Doesn't ask which boss it was, so determineBossMission has to be asked first: with 2 stored, it
// is true for boss 3, and after this call for boss 4. Counter and diamonds are stored together or
// not at all.
bool Quest::updateBossMission() {
    db::Scope scope;
    return db::exec("Quest::updateBossMission", "UPDATE TB_USER SET B_MISSION = B_MISSION + 1") &&
           UserStatus::updateCash(diamondsOfBoss, "보스 죽인 보상") && scope.commit();
}
