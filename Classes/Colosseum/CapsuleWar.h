#pragma once

#include "Classes/Manager/Scrambled.h"
#include "Classes/Model/Item/Reward.h"

#include <array>
#include <deque>

class Reply;

// The rules of the capsule war: twenty main dragons in two teams of ten. What the way in costs, which of its
// duels are fought at the same time, and what it brings.
namespace capsulewar {

constexpr int teamSize = 10;

// --- the way in -------------------------------------------------------------------------------------------

// What helps a dragon through one war. A slot holds the item's number once it is chosen.
constexpr int firstBuff = 395;
using Buffs = std::array<Scrambled, 5>;

bool hasTicket();
int costOf(const Buffs& chosen);  // in diamonds, with the fee of who has no ticket

// Who asks to be let in owes the entry, and pays once the server has agreed: also when its answer got lost,
// and the player finds out later.
[[nodiscard]] bool setOwing(bool on);
bool isOwing();
[[nodiscard]] bool pay(int room, const Buffs& chosen);  // once for each room
// What was paid for it comes back. Room 0: the one to which the player has just returned.
[[nodiscard]] bool callOff(int room);

// --- the duels --------------------------------------------------------------------------------------------

struct Blow {
    bool isByRed;
    int red, blue;  // who fights, by their numbers in the teams
    int left;       // of the life of who was hit
    int damage;
    bool isCritical;
};
using Duel = std::deque<Blow>;  // never empty
std::deque<Duel> readDuels(const Reply& steps);

// A duel begins when both its fighters are free and nobody who came before waits for one of them.
class Order {
public:
    Order() = default;
    explicit Order(std::deque<Duel> duels) : waiting(std::move(duels)) {}

    std::vector<Duel> begin();  // all that can begin now
    void end(int red, int blue);
    bool isOver() const { return waiting.empty() && running == 0; }

private:
    struct Pairs {
        std::array<bool, teamSize> reds{}, blues{};
    };
    std::deque<Duel> waiting;
    Pairs busy;
    int running = 0;
};

// --- the end ----------------------------------------------------------------------------------------------

constexpr int pointsOf(int place) { return 5000 - 500 * place; }  // the best has place 0
constexpr int goldFor(int points) { return 20 * points; }

std::array<Reward, 3> drawPrizes();  // no two are alike

bool hasPrizes(int room);
// Once for each room.
[[nodiscard]] bool settle(int room, int points, bool isBest, Reward& prize);
[[nodiscard]] bool forget(int room);  // as the server has

}  // namespace capsulewar
