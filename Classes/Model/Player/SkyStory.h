#pragma once

#include "Classes/Model/World/FieldType.h"

#include <optional>

// What the story of the castle in the sky opens there, and where it goes on.
namespace skyStory {

constexpr int summons = 20, enhances = 21;  // the chapters that lead the player through a first one

bool awaitsSummon();
bool awaitsEnhancement();
void summoned();  // what they tell comes afterwards, in the palace's hall
void enhanced();

// The places on the map of the castle, each with its number there.
enum Place { Tower = 3, Palace, Spirits, Beast, Ruins, Plain, Mine };

bool isOpen(Place place);
bool goesOnAt(Place place);  // there is something to tell when the player comes there
bool goesOnInHall();         // of the palace: likewise
bool goesOnAtOnce();         // on the map itself

struct Mark {
    Place place;
    int boss = 0;  // 1 to 5; 0: something else waits there
};
std::optional<Mark> mark();

void beatCobra();   // the tower's last
void fightsTold();  // the victories that these chapters waited for count no more
void clearTower();  // when it begins anew: spells, madness and ghost water go

constexpr int coin = 401;  // spirits are paid with them
void takeFirstCoins();     // a present of the miners, once

// What the player does in the fields counts while the story waits for it.
void beat(int monster);
void explored(FieldType field);

// Where a victory over the beast below the palace leads to.
enum class AfterBeast { Chest, Castle, Again };
AfterBeast beatBeast(bool isGaugeFull);

}  // namespace skyStory
