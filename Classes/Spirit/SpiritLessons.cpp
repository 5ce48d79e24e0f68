#include "Classes/Common/Alert.h"
#include "Classes/Model/Fight/FightHooks.h"
#include "Classes/Spirit/SpiritResultInfoPopup.h"

// What a spirit learns when its dragon fights, and how it has grown by that.
static FightHooks::Spirit learn(int dragonTag, int exp) {
    auto spirit = Spirit::getSpiritAtTaggedDragon(dragonTag);
    if (!spirit) return {};
    Spirit before = *spirit;
    if (Spirit::updateSpiritLevelAtExp(*spirit, exp) == before.level) return {spirit->name};
    spirit = Spirit::getSpiritAtKeyNo(spirit->keyNo);
    if (!spirit) return {before.name};
    return {before.name, [before, after = *spirit] {
                if (Node* host = windowHost())
                    SpiritResultInfoPopup::create(after, before, SpiritResultInfoPopup::LevelUp)
                        ->show(host, false);
            }};
}

static const bool isListening = (fightHooks.spiritLearns = learn, true);
