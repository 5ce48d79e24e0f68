#pragma once

#include "Classes/Manager/Reply.h"

#include <array>
#include <optional>
#include <string>
#include <vector>

// The floors of the mine in the sky, as its server tells of them, and what the game itself reckons there.
// Nothing here draws.
namespace mine {

// What goes on on a floor, one after the other: players build it, beat the giant that comes, and then their
// guilds bid for its ore.
enum class Stage { None, Building = 'C', Raid = 'R', Open = 'N', Held = 'D' };

struct Boss {
    int no = 0, hp = 0, full = 0, att = 0, def = 0;
};

struct Floor {
    int no = 0;
    Stage stage = Stage::None;
    std::string holder;  // the guild's name
    int holderNo = 0;
    int ore = 0, oreLeft = 0;
    int bids = 0;
    Boss boss{};

    int todaysOre() const;
};
const char* oreState(int left, int whole);  // the key of a word for it

// --- the lobby --------------------------------------------------------------------------------------------

struct Prize {
    int floor = 0;
    std::string kind;  // "C" for building, "R" for the giant, else for bidding
    std::string name;
    int count = 0;
    std::vector<std::string> receipts = {};
};

struct Membership {
    int guild = 0, level = 0;

    bool isMaster() const { return level == 1; }
};

struct Lobby {
    std::vector<Floor> floors;        // from the first on, without a gap
    std::optional<Membership> guild;  // what a reply leaves out stays as it was, as do the rally points
    std::vector<int> rallyPoints;     // floors
    std::vector<Prize> prizes;        // of the last reply

    void read(const Reply& reply);
    std::vector<int> ownFloors() const;  // that the player's guild holds
};

constexpr size_t mostRallyPoints = 5;
std::string textOf(const std::vector<int>& rallyPoints);  // as the server wants them: "7|3|12"

// All prizes come as spirit coins, whatever they are called.
[[nodiscard]] bool give(const std::vector<Prize>& prizes);

// --- one floor --------------------------------------------------------------------------------------------

// Who has done how much for a floor: a player, or a guild where guilds bid.
struct Score {
    int no = 0, rank = 0, score = 0;
    std::string name{};
};

struct FloorDetail : Floor {
    int points = 0, pointsLeft = 0;  // until it is built
    int64_t biddingEnds = 0;
    int stamina = 0;            // fights that the player has left
    int64_t nextStaminaAt = 0;  // on the device's clock
    Score own;                  // number 0: no guild
    std::vector<Score> best;

    bool isForGuilds() const { return stage != Stage::Building && stage != Stage::Raid; }
    bool read(const Reply& reply);        // false: it can't be shown
    void readOwnScore(const Reply& own);  // after the player has given something
    float built() const;                  // percent

    static constexpr int mostStamina = 5, secondsForStamina = 1800;
    void restStamina();  // one more, and the time of the next

private:
    void sortRank();
};

// --- what players give ------------------------------------------------------------------------------------

// Three kinds of material: one of each counts 10 points, two 3, a single one 1.
int pointsFor(std::array<int, 3> counts);

// Which place a guild can reach next, and how many medals it takes.
struct Target {
    int rank = 0, medals = 0;
};
std::optional<Target> targetOf(const FloorDetail& floor);  // nothing for the first

}  // namespace mine
