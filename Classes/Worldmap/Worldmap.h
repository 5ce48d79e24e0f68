#pragma once

#include "engine/scene/scene.h"

// The hub of the game: the village, and beside it the fields with their dangers. One half is on the screen at
// a time. Every mode makes a new world map to return to.
class Worldmap : public Layer {
public:
    static constexpr int sceneTag = 5004;

    static Scene* createScene(int openOnAdventure);  // 0 opens on the village
    static Worldmap* create(int openOnAdventure) { return make<Worldmap>(openOnAdventure); }
    bool init(int openOnAdventure);

    void moveRight();  // to the fields, at once

private:
    Node* map = nullptr;  // twice as wide as the screen: all that moves
};
