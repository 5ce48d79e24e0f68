#pragma once

#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Fight/FightField.h"
#include "Classes/Model/Fight/FightHooks.h"
#include "Classes/Model/World/Monster.h"

#include <optional>
#include <string>

// A room of the run below the castle.
struct CastleRoom {
    int stage = 1;   // rooms since the run began
    int reward = 0;  // an item; above 1000 an egg
};

// A dragon's way through a field, and whom it has beaten there.
struct Exploration {
    FieldType type;
    Ref<Dragon> dragon;
    Ref<Monster> monster;  // null: none was fought
    bool isBoss = false;
    CastleRoom room;
};

// What an exploration brings home. The player has it at once; what is returned is there to be shown.
namespace FieldRewards {

struct Found {
    std::string words, picture;
    bool isEggPiece = false;  // in the sea
};
// Nothing where the field has nothing of the kind.
std::optional<Found> findCard(const Exploration& way);
std::optional<Found> findEgg(const Exploration& way);
bool hasEggs(FieldType type);
std::optional<Found> findItem(const Exploration& way);
std::optional<Found> findNewYearItem();
bool meetsSeaStory(const Exploration& way);  // in place of an item

// A new level is stored as it is shown, by LevelChange::apply.
struct Gain {
    std::string words;
    int levelBefore = 0, level = 0, exp = 0;  // the experience within the new level
    int learned = 0, gold = 0;                // of a fight, in all
    FightHooks::Spirit spirit;

    bool isLevelUp() const { return level > levelBefore; }
};
// Of looking around without a fight; less when there was nothing.
Gain getDragonExp(const Exploration& way, bool foundNothing);
// Of a fight that was won, with the parts that its missions add.
Gain updateDragonExp(const Exploration& way, float bonusExp, float bonusGold);

}  // namespace FieldRewards
