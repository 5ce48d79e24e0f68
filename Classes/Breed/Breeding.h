#pragma once

#include "Classes/Manager/NetworkManager.h"
#include "Classes/Model/Dragon/Breed.h"
#include "Classes/Model/Dragon/Dragon.h"

// The rules of the nest: who can be a parent, how long it takes, and who comes out.
//
// A first parent of light or darkness lends its element to the child. Of two such parents either one lends it
// to the other's kind.
namespace breeding {

// --- parents: grown ones, but for the main dragon and the one below the castle
std::vector<Ref<Dragon>> firstParents();
std::vector<Ref<Dragon>> secondParents(const Dragon& first);
bool drawSpecial(const Dragon& first, const Dragon& second);  // some have a child of their own kind, rarely

// --- time, in seconds
int64_t left(const Breed& breed);  // below 0 when the egg is there
int priceFor(int64_t seconds);     // in diamonds, not to wait

// The server is asked whether it is over too: 1 if so, else -1 with a time of its own.
constexpr auto checkPath = "dragon_breed/breed_time_check.php";
Params checkParams(const Breed& breed);
constexpr int tolerance = 120;

// --- the egg
// `chance` is 0 to 99, and decides.
int offspring(const Dragon& first, const Dragon& second, bool special, int chance);

struct Result {
    enum { Failed, NoParents, Hatched } state = Failed;  // Failed: nothing has changed
    Ref<Dragon> child = nullptr;
    bool isHonor = false;  // a new level of the honor for eggs
};
// Ends the breeding that is running: the player has the egg, and has paid for it.
Result finish(int price = 0);

}  // namespace breeding
