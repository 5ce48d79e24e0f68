#pragma once

#include "Classes/Common/Popup.h"

enum class AnimationType { Combine, Code, Enchant, Upgrade };

// What is seen while the temple works: five pieces become an egg, one becomes a code, or something gets
// stronger. Closes by itself.
class TempleAnimationManager : public Popup {
public:
    static TempleAnimationManager* create(AnimationType type, Node* picture = nullptr) {
        return make<TempleAnimationManager>(type, picture);
    }
    bool init(AnimationType type, Node* picture);

private:
    void showCombining(Node* egg);
    void showEnchanting(Node* picture, const Place& place);
    ColorLayer* addFlash(Color color);
};
