#pragma once

#include <string>

class Dragon;

// What it takes to hatch a dragon's egg: an incubator, and from the sixth dragon on a place in the nest. What
// the player lacks can be bought on the spot.
class Hatching {
public:
    explicit Hatching(int egg);  // looks at what the player has

    const char* refusal() const;  // the key of why it can't be, or null
    bool isReady() const { return !offer; }
    bool lacksIncubator() const { return !hasIncubator; }
    // Where something is missing: its price in diamonds, and what the player is asked. Without enough
    // diamonds it is whether to go to their shop.
    int price() const;
    bool isAffordable() const;
    std::string question() const;

    // Pays and hatches, or changes nothing. The new dragon is the main one.
    [[nodiscard]] bool hatch() const;

private:
    struct Offer;
    int egg, incubator, dragons, diamonds;
    bool hasIncubator, hasPlace, needsPlace;
    const Offer* offer = nullptr;  // null: nothing is missing
};

// Looks into an egg whose dragon nobody knows (numbers 0 and below): it becomes that dragon's egg.
struct MysteryEgg {
    int dragon = 0;            // 0: nothing has changed
    bool raisedHonor = false;  // of eggs

    static MysteryEgg open(int no);
};
