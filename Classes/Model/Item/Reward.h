#pragma once

#include <string>
#include <string_view>
#include <vector>

// Something that the player wins, finds or is given, for the reason that holds (see Reason).
struct Reward {
    // Their numbers stand in the players' files.
    enum Kind { Item, Gold, Diamonds, RankPoints, Egg, Card, EggPiece, Code };

    // As the servers name them: "ETC", "GEM", "ACC", "item", "EGG", "card", "piece", "gold", "dia" ...
    static Reward of(std::string_view type, int no, int amount);
    const char* typeName() const;  // by which of() knows it

    Kind kind = Item;
    int no = 0;      // of the item, or the egg's dragon; 0 and below are eggs that draw one
    int amount = 1;  // of gold that was given, what it came to: an event may double it
    std::vector<int> accessories = {};  // the tags of those that were given
    bool isGiven = false;

    bool isKnown() const;  // to the catalogue
    std::string name() const;
    // All of it or nothing. A code comes from the server, and isn't given here.
    [[nodiscard]] bool give(bool& raisedHonor);
    [[nodiscard]] bool give();      // tells of the honor itself
    [[nodiscard]] bool takeBack();  // no more than was given

    // Takes it from the player as a price: all of it or, when less is there, nothing.
    [[nodiscard]] bool pay() const;
    // Returns just that: no event doubles it, no honor or story counts it, nothing is new about it.
    [[nodiscard]] bool payBack() const;
};

// A line in a box's table: one of the numbers, each as likely as the other.
struct RewardChance {
    int weight;
    std::vector<int> numbers;
    int amount = 1;
    Reward::Kind kind = Reward::Item;
};
using RewardChances = std::vector<RewardChance>;
// One of those that the catalogue knows, when it knows any.
Reward drawReward(const RewardChances& chances);

// What the boxes with presents hold: one prize or three, as it is drawn now. None for any other item.
struct PresentChoiceManager {
    static std::vector<Reward> choiecePresent(int box);
    static const char* reasonFor(int box, Reward::Kind prize);  // for the movement log
};
