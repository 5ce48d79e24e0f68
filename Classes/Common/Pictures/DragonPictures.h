#pragma once

#include "engine/draw/skeleton.h"
#include "engine/draw/sprite.h"

#include <array>
#include <string>

class Dragon;

// What dragons look like.

inline constexpr Color unmet{0, 0, 0, 95};  // the shadow that stands for one until the player has it

// The moving figure of a dragon. One with a skin plays animations of its own.
class DragonSpine : public Skeleton {
public:
    static DragonSpine* createWithFile(std::string_view skeletonFile, std::string_view atlasFile,
                                       float scale) {
        return make<DragonSpine>(skeletonFile, atlasFile, scale);
    }

    void setSkin(bool on) { skin = on; }
    void setHurt(bool on) { hurt = on; }  // it waits with a sad face
    void animateWait();
    void animateAttack();  // and waits again after a second

private:
    bool skin = false, hurt = false;
    Timer waiting = 0;  // to wait again
};
DragonSpine* getDragonSpine(const Dragon& dragon);

std::string getEggPicture(int no);  // its frame; of a species that nobody knows, the mystery egg's
Sprite* getThumbnailSprite(const Dragon& dragon, bool withFrame = true, bool flip = false, bool known = true);
Sprite* getClassBadge(const Dragon& dragon, bool large = false);
Sprite* getMybufDrinkSpr(const Dragon& dragon);  // its eye piece; null when it doesn't work

int getSpriteNo(const Dragon& dragon);    // of the species whose pictures it shares
int getSpriteStep(const Dragon& dragon);  // 2 to 6, as it grows
Point getSpritePadding(const Dragon& dragon);
Point getSpriteTeamPadding(const Dragon& dragon);
Point getSpritePaddingColosseum(const Dragon& dragon);

std::string getEffectUrl(const Dragon& dragon);  // the folder of its skill's pictures

// Where and on whom the effect of an arena skill plays.
class EffectObject : public Object {
public:
    static EffectObject* create() { return make<EffectObject>(); }
    bool init() { return true; }

    char kind = 0;
    Ref<Sprite> target;
    float x1 = 0, x2 = 0, y1 = 0, y2 = 0;
    std::array<float, 6> distances{};
};
EffectObject* spriteAttAction(char kind, int no, Sprite* target, int capsule);
