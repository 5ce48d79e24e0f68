#pragma once

#include "Classes/Common/Fight/TeamPicker.h"
#include "Classes/Common/Popup.h"
#include "Classes/Manager/Reply.h"
#include "Classes/Model/Dragon/Spirit.h"

// Chooses up to ten of the player's dragons that carry a spirit, and has them join a party against the beast.
class SelectSpiritDragonLayer : public Popup {
public:
    using OnJoined = std::function<void(const Reply& party)>;
    static SelectSpiritDragonLayer* create(OnJoined onJoined) {
        return make<SelectSpiritDragonLayer>(std::move(onJoined));
    }
    bool init(OnJoined onJoined);

    static bool hasCandidates();

private:
    void start(const TeamPicker::Cards& cards);
    void join(int price);
    std::string chosenDragons() const;  // as the server wants them

    OnJoined onJoined;
    Spirit::List spirits;    // that are carried
    std::vector<int> picks;  // the tags of the dragons
};
