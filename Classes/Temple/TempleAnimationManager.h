#pragma once

#include "Classes/Common/Popup.h"

enum class AnimationType { Combine, Code };

// What is seen while the temple works: five pieces become an egg, or one becomes a code. Closes by itself.
class TempleAnimationManager : public Popup {
public:
    static TempleAnimationManager* create(AnimationType type, Node* picture = nullptr) {
        return make<TempleAnimationManager>(type, picture);
    }
    bool init(AnimationType type, Node* picture);

private:
    void showCombining(Node* egg);
    ColorLayer* addFlash(Color color);
};
