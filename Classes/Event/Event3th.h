#pragma once

#include "Classes/Session/Exchange.h"

#include <string>

// The anniversary's slot machine: the server draws gold and something extra.
namespace anniversary {

constexpr int price = 10;  // diamonds; one spin is free

extern const Exchange spin;
Exchange::Offer offer(bool isPaid);
// It isn't known to the player's file, and comes by post.
bool isOfServer(const Reply& reply);
std::string extra(const Reply& reply);  // what the player reads about it

}  // namespace anniversary
