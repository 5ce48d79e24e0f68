#pragma once

#include "Classes/Common/Fight/Adventure.h"
#include "Classes/Model/Fight/SquadBlow.h"

// Five or ten dragons at once against a giant. A server computes the fight, and its last blow tells who has
// won. Who derives from it asks for the blows, and shows the dragons.
class SquadFight : public Adventure {
public:
    void getFightSequence() override;

protected:
    void quit() override;
    void giveUp(const char* why);
    virtual const Dragon* memberAt(size_t place) const = 0;  // with the hit points it has left, or null
    virtual void showLosses(const SquadBlow& blow) = 0;      // of the dragons

    std::deque<SquadBlow> blows;  // still to be shown

private:
    void showStrikes(const SquadBlow& blow, int damage);
    void decide(const SquadBlow& blow);
};
