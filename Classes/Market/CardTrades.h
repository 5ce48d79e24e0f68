#pragma once

#include "Classes/Session/Exchange.h"

#include <string>
#include <string_view>
#include <vector>

// What changes hands on the card market. The server keeps the sales; the player's file has their codes, and
// not the cards that are offered. Cards and codes change together.
namespace trades {

// Somebody gives the card that the player looks for.
struct Offer {
    int seller = 0;
    std::string nickname, code;
    int wanted = 0;  // in return
};
std::vector<Offer> offersIn(const Reply& reply);

// One of the player's own.
struct Sale {
    std::string code;
    std::vector<int> cards;
    std::string text;  // the cards as the server has them: "|12|40|"
    int wanted = 0;
    bool isOver = false;  // somebody has taken a card
    int taken = 0;
};
std::vector<Sale> salesIn(const Reply& reply);
std::string textOf(const std::vector<int>& cards);

bool owns(int card);

// For one of the player's cards another, for some of them a sale; and how a sale ends.
extern const Exchange buying, selling, collecting, cancelling;
// The answer to its end was lost, and the server won't repeat it: the list of sales will tell.
extern const Exchange unheard;
Params formFor(const Sale& sale);

// All of these happen whole or not at all.
[[nodiscard]] bool move(const std::vector<int>& cards, int change, const char* reason);
[[nodiscard]] bool collect(const Reply& reply);  // the wanted card comes, and those that nobody took
[[nodiscard]] bool takeBack(const Reply& reply);

}  // namespace trades
