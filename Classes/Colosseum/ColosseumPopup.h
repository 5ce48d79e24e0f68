#pragma once

#include "Classes/Common/Fight/DuelLayer.h"
#include "Classes/Common/Popup.h"

class AnimatedLabel;

// The kinds of match that the arena offers.
struct Match {
    enum Kind { Solo, Tag };
};

// A match, from the search for an opponent to its result. Every way out leads to the hall.
class ColosseumPopup : public Popup {
public:
    static ColosseumPopup* create(Match::Kind kind, Duel::Team team) {
        return make<ColosseumPopup>(kind, std::move(team));
    }
    bool init(Match::Kind kind, Duel::Team team);
    void hide() override;

private:
    void addTeam();
    void onRequestData();
    bool onReceiveData(const Reply& reply, char side);  // false: it is over with waiting
    void fight(const Reply& reply, char side);

    Match::Kind kind = Match::Solo;
    Duel::Team team;
    int room = 0;
    Ref<Node> gate;  // what is shown while the player waits
};
