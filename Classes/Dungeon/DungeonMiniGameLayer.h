#pragma once

#include "Classes/Common/Popup.h"

#include <array>

class Label;

// An arrow sweeps along a bar; where it is stopped decides what the dragon on its run gets. A perfect stop is
// followed by a faster try.
class DungeonMiniGameLayer : public Popup {
public:
    static DungeonMiniGameLayer* create() { return make<DungeonMiniGameLayer>(); }
    bool init();

    enum Result { Miss, Great, Perfect };
    static Result judge(float arrow, float zone, float width);  // the zone's left end

private:
    enum Kind { Attack, Defence, Gold, Life };
    struct Zone {
        float x = 0, width = 0;
        Kind kind{};
    };

    void startGame();
    void stopGame();
    void showResult(Result result, const std::string& gain);
    std::string reward(Kind kind, Result result);

    std::array<Zone, 3> zones;
    Ref<Node> bar, marks, arrow;
    Ref<Label> message;
    Ref<MenuItem> stop, close;
    int perfects = 0, lifeBonus = 0;
};
