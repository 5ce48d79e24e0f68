#pragma once

#include "server/json.h"

// What comes to players unasked: rewards, gifts, presents for who was away. The server offers each until the
// player has it for good, that is, until an uploaded state names its receipt in the section "RECEIPTS"; or
// until the game has reported the rewards with numbers below one.
//
// The receipt of a row with an "r_no" is "reward-7". Other rows have no number: theirs is the name of the
// list and a hash of the row, "sleepItems-811c9dc5". The hash is FNV-1a of 32 bits, in eight hex digits, over
// "name=value\n" for each member of the row, in the order in which they came; values as text, numbers in
// decimal. The second of equal rows has "-2" at its end, and so on.
namespace server {

std::string receiptOf(std::string_view list, const Json& row, int number = 1);

void takeReceipts(const std::string& user, const Json& state);  // that was uploaded
void takeReport(const std::string& user, int64_t before);       // of the numbers offered last

// The player is here. When did the last absence of weeks end? 0: there was none.
int64_t lastReturn(const std::string& user);

// The rows of a list that the player doesn't have yet. Null when there are none.
Json offered(const std::string& user, std::string_view list, const Json& rows);

}  // namespace server
