#pragma once

#include "Classes/Manager/Reason.h"

#include <array>
#include <string>
#include <vector>

// The player's money, energy, ranks and small counters. They live in the database. Changes of money and rank
// points are logged with a reason.
class UserStatus {
public:
    static UserStatus* getInstance();

    // --- gold. False, and nothing changed, when it would go below 0
    static int getMoney();
    [[nodiscard]] static bool updateMoney(int change);  // a gain as gainOf() has it
    [[nodiscard]] static bool returnMoney(int amount);  // what was paid, and is no gain
    static int64_t gainOf(int64_t gold);                // what it comes to: an event may double it
    static void goldReset();                            // a balance below 0 is 0 again

    // --- diamonds: who charges them looks at the balance first
    static int getCash();
    static bool updateCash(int change, const std::string& reason = Reason::now());

    // --- rank
    static int getPoint();
    static bool increaseTotalRankPoint(int points);
    static bool updateTotalRankPoint(int points);  // as the server has them
    static int getRank();
    static bool updateRank(int rank);

    // --- energy: one point comes back every three minutes, up to ten
    static constexpr int fullHealth = 10, healthSeconds = 180;
    static int getHealth();
    void setHealth(int change);
    struct Energy {
        std::string left;  // until the next point: "2'05''"
        std::string points;
    };
    Energy healthTimer();  // called about once a second by who shows it

    // --- counters and marks
    static std::vector<int> getElements();  // held element stones: earth, water, fire, wind, light, dark
    static bool updateETC(int item, int change);
    static int getPortalOpen();
    static void updatePortalOpen(int open);
    static int getMyTournamentInfo();
    static bool updateMyTournamentInfo(int number);
    static int getRaidPoint(int raid);
    static int getRaidDamage(int raid);
    static void updateRaid(int raid, int points, int damage);
    static int getOpenDungeon();
    static void updateOpenDungeon();
    static bool checkUserDataInitialized();  // the first egg was received
    static bool setUserGotFirstEgg();
    static bool isStunChange();  // the daily healing of stunned dragons is due
    static std::string selectPrevID();
    static bool updatePrevId(const std::string& id);
    static int getTransCount();
    static bool increaseTransCount();
    static int getInvenCount();
    static bool updateInvenCount(int change);
    [[nodiscard]] static bool claimOffer(int offer, int diamonds);  // of another game, each once
    static bool receivedFreeDiaInfo(int offer);
    struct Friendly {
        int level, rate;
    };
    static std::vector<Friendly> getFriendlyRate();  // with the wandering merchant
};
