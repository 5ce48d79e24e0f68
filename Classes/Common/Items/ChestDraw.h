#pragma once

#include "Classes/Common/Popup.h"
#include "Classes/Model/Item/Chests.h"

// Three chests after a great victory. What the first one holds is the player's from then on. The player opens
// one, sees what the others held, and may pay to get one of those as well.
//     ChestDraw::create(Chests::Tower, [this] { goHome(); })->show(this, false);
class ChestDraw : public Popup {
public:
    // `then` follows the exit.
    static ChestDraw* create(Chests::Victory victory, std::function<void()> then) {
        return make<ChestDraw>(victory, std::move(then));
    }
    bool init(Chests::Victory victory, std::function<void()> then);

private:
    void allowExit(bool on);
    void addChests();
    void openChest(int chest);
    void drawFirst(int chest);
    void revealFirst(int chest);
    void offerSecond();
    void drawSecond();
    void revealSecond(const ChestPrize& prize);
    void addPrize(const ChestPrize& prize, float x, bool isWon);

    const ChestRules* rules = nullptr;
    std::function<void()> then;
    Chests chests;
    Label* words = nullptr;
    Ref<Node> row;     // the chests, and what comes out of them
    Ref<Node> second;  // the offer of another draw
    Ref<MenuItem> exit;
};
