#pragma once

#include "Classes/Model/Item/Card.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Item/TreasureBox.h"

class Dragon;

// What windows do with the player's things. What it costs and what it brings happen together or not at all.
namespace deals {

// Takes one of the item for what `gain` brings.
[[nodiscard]] bool spend(const Item& item, const std::function<bool()>& gain);

Card::List openCardPack(int count);     // the cards, which are the player's; empty when that failed
Item* openCapsuleBox(const Item& box);  // the capsule that was in it; null likewise
// A present with these prizes, and with the letters of a card's code if one is among them.
TreasureBox openPresent(int item, const std::vector<Reward>& prizes, const std::string& code);

constexpr int gemRemovalPrice = 1;  // diamonds
[[nodiscard]] bool removeGem(int dragonTag, int slot);

[[nodiscard]] bool buyForMaze(const Item& item, int count);  // into the bag of the sky maze

int resaleValue(const Item& accessory);  // gold
[[nodiscard]] bool sellAccessory(int tag);

// The server has agreed to the new name.
[[nodiscard]] bool rename(const std::string& nickname);

constexpr int skyTicket = 415;
[[nodiscard]] bool enterSky();  // opens the castle in the sky, for a ticket if the player has any

// A dragon's first change, for the capsule of its kind, or its second, for a temple stone.
constexpr int templeStone = 303;
[[nodiscard]] bool changeDragon(Dragon& dragon, bool isSecond);

// To the first darkness: for so many diamonds, or without any for a portal stone.
[[nodiscard]] bool openPortal(int diamonds);

// Pieces of the old portal are worth others of today.
struct Swap {
    Ref<Item> from, to;
    int count = 0, worth = 0;
};
std::optional<Swap> exchangePortalPieces();  // nothing when there are none

}  // namespace deals
