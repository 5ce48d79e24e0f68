#pragma once

#include "Classes/Adventure/Adventure.h"

#include <array>
#include <deque>

// A blow between up to ten dragons and a giant, and what it leaves of all of them.
struct SquadBlow {
    static constexpr size_t places = 10;

    bool isByGiant = false;
    std::array<bool, places> strikes{};  // who of the dragons
    std::array<int, places> hp{};
    int giantHp = 0;
};

// From a reply's "process", for a giant that has this much left.
std::deque<SquadBlow> readSquadBlows(const Reply& process, int giantHp);

// Five or ten dragons at once against a giant. A server computes the fight, and its last blow tells who has
// won. Who derives from it asks for the blows, and shows the dragons.
class SquadFight : public Adventure {
public:
    void getFightSequence() override;

protected:
    virtual const Dragon* memberAt(size_t place) const = 0;  // with the hit points it has left, or null
    virtual void showLosses(const SquadBlow& blow) = 0;      // of the dragons

    std::deque<SquadBlow> blows;  // still to be shown

private:
    void showStrikes(const SquadBlow& blow, int damage);
    void decide(const SquadBlow& blow);
};
