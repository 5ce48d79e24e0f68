#pragma once

#include <string>
#include <vector>

class Sprite;

// One of the things that lie in a box.
struct BoxPrize {
    enum Kind { Item, Gold, Diamonds, RankPoints, Egg, Code };

    Kind kind = Item;
    int no = 0;  // of the item, or the egg's dragon; 0 and below are eggs that draw one
    int amount = 1;

    bool isKnown() const;  // to the catalogue
    std::string name() const;
    Sprite* picture() const;
    // A code comes from the server, and isn't given here.
    [[nodiscard]] bool give(bool& raisedHonor) const;
};

// A line in a box's table: one of the numbers, each as likely as the other.
struct PrizeChance {
    int weight;
    std::vector<int> numbers;
    int amount = 1;
    BoxPrize::Kind kind = BoxPrize::Item;
};
using PrizeChances = std::vector<PrizeChance>;
// One of those that the catalogue knows, when it knows any.
BoxPrize drawPrize(const PrizeChances& chances);

// What the boxes with presents hold: one prize or three, as it is drawn now. None for any other item.
struct PresentChoiceManager {
    static std::vector<BoxPrize> choiecePresent(int box);
    static const char* reasonFor(int box, BoxPrize::Kind prize);  // for the movement log
};
