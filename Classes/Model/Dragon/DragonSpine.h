#pragma once

#include "engine/draw/skeleton.h"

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
