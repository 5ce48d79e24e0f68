#pragma once

#include "Classes/Common/Fight/DuelLayer.h"
#include "Classes/Common/Popup.h"

// Chooses the two who go along into a tag match.
class ColosseumSelectFriendLayer : public Popup {
public:
    using Chosen = std::function<void(Duel::Team team)>;
    static ColosseumSelectFriendLayer* create(Chosen chosen) {
        return make<ColosseumSelectFriendLayer>(std::move(chosen));
    }
    bool init(Chosen chosen);
};
