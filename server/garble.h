#pragma once

#include <random>
#include <string>

namespace server {

using Dice = std::minstd_rand;

// Breaks a text in one of the ways in which answers and files break: it ends early, lacks a part or has it
// twice, has other bytes or a number that nobody expects.
std::string garble(std::string text, Dice& dice);

}  // namespace server
