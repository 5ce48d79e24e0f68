#pragma once

#include "Classes/Manager/Reply.h"
#include "engine/base/object.h"

#include <algorithm>
#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// What the server tells of a guild.
struct GuildFacts {
    int no = 0;  // 0 and below: none
    std::string name, comment;
    int memberCount = 0;
    int level = 0, points = 0, money = 0, rank = 0;
    int status = 0;  // the player's membership, as the server has it
    int grade = 0;   // the player's, within the guild
    std::array<std::array<int, 5>, 5> upgradeCosts{};
};

// A guild: the player's own, which is one for the whole game, or one of a list. What the guild has bought and
// works on is kept in the database, since fights ask for it when no window of the guild is open.
class Guild : public Object, public GuildFacts {
public:
    static Guild* getInstance();   // the player's; empty until the server has told of one
    static void deleteInstance();  // empties it: its windows are left, or the player is another
    static Guild* create() { return make<Guild>(); }
    bool init() { return true; }

    // What raising the guardian costs, from grade and level 1 to 5.
    void setMatrix(const Reply& costs);  // 25, grade by grade
    int getMatrix(int level, int grade) const;

    // A row of the guild's windows.
    struct Member {
        int userNo = 0;
        std::string name, userCode;
        int points = 0, level = 0;
    };

    // --- what the guild gives its members in fights --------------------------------------------------
    struct Buf {
        int no = 0, level = 0, amount = 0;
        std::string name;
    };
    static std::vector<Buf> getBufInfo(int level, int no);
    static std::vector<Buf> getBufData();                // bought, with number and level only
    static std::vector<Buf> getBufData(int guildLevel);  // to be had from this level on
    static int loadBufLevel(int no);                     // 0: not bought
    [[nodiscard]] static bool updateBufLevel(int no, int level);
    [[nodiscard]] static bool setBufData(const Reply& list);
    static int getNextLevelExp(int guildLevel);  // 0 beyond the last level
    static int getMemberLimit(int guildLevel) {
        return guildLevel < 30 ? 6 * (std::max(guildLevel, 0) / 5 + 1) : 40;
    }

    // --- its missions, by the letter of their kind: "A" field fights, "M" monsters, "I" items --------
    struct Mission {
        std::string type;
        int target = 0, current = 0, total = 0;
        bool cleared = false, abandoned = false;
        int level = 0, reward = 0, ruby = 0;
    };
    static std::vector<Mission> getMissionData();
    static std::optional<Mission> getMissionData(int row);  // unless it was given up
    static std::vector<Mission> getCurrentMission(std::string_view type);
    // One more; or the count, where one is given. Of a field fight, the target is its field.
    static bool updateMission(std::string_view type, int target, int count = 0);
    [[nodiscard]] static bool updateMissionData(const Reply& list);
    static bool deleteMission(std::string_view type);
    static bool updateClear(std::string_view type);
    static constexpr int firstEgg = 1000;  // an "I" mission's target beyond it is a dragon's egg
    static bool updateAbandon(std::string_view type);
    static bool initializeMission(std::string_view type);  // counts from 0 again
    static int getMissionSuccessCount();
    static void updateMissionCountData(int count);
    static bool deleteGuildData();

    // --- the master data -----------------------------------------------------------------------------
    [[nodiscard]] static bool updateGuildBufDataSet(const Reply& rows);
    [[nodiscard]] static bool updateGuildExpDataSet(const Reply& rows);
    [[nodiscard]] static bool updateStorageListData(const Reply& rows);
};
