#pragma once

#include "Classes/Common/Popup.h"
#include "Classes/Model/Item/Reward.h"

// Shows what the player has got, below a ribbon: one thing large, many in rows that scroll.
//     PrizePopup::create(Sprite::frame("language/txt_treasurebox"), rewards,
//     text("infoMessage"))->show(this);
class PrizePopup : public Popup {
public:
    static PrizePopup* create(Node* title, const std::vector<Reward>& prizes, const std::string& words = "") {
        return make<PrizePopup>(title, prizes, words);
    }
    bool init(Node* title, const std::vector<Reward>& prizes, const std::string& words);

    static Label* title(std::string_view text);  // where there is no picture of it
    // What is said of a single prize. Gold and diamonds have words of their own; the key's take a thing's
    // name and number.
    static std::string words(const Reward& prize, std::string_view key);
};

// Good news over whatever runs: what the player has got, with the words that belong to it. Without a reward
// that can be shown, a message with the words alone. `then` runs when the player has closed it.
void showPrizes(std::vector<Reward> rewards, std::string words = {}, std::function<void()> then = {});
