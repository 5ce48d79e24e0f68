#pragma once

#include "engine/draw/label.h"
#include "engine/scene/layer.h"
#include "engine/ui/progress.h"

class Dragon;
class Monster;
class Sprite;

// The panel of one fighter: who it is, how strong, and how much life it has left. The fight that keeps it
// tells it of each blow.
class CharacterProfileLayer : public Layer {
public:
    // Where it stands: at the top, the player's dragon on the left and the enemy on the right.
    enum Side { Mine, Enemy, Boss, MineBelow };
    // How a dragon's life is counted. Arenas show apart what they add to it.
    enum HpMode { Usual, Arena, ArenaOfFull = -1, ArenaFull = -2 };

    static CharacterProfileLayer* create(Side side, Dragon& dragon, HpMode mode = Usual) {
        return make<CharacterProfileLayer>(side, dragon, mode);
    }
    // A small one has the form of a dragon's, also in the middle.
    static CharacterProfileLayer* create(Side side, const Monster& monster, bool isSmall = false) {
        return make<CharacterProfileLayer>(side, monster, isSmall);
    }
    bool init(Side side, Dragon& dragon, HpMode mode);
    bool init(Side side, const Monster& monster, bool isSmall);

    // What is left, and what the fighter has at best: its own, and what it carries on top.
    void showHp(int hp, int full, int bonus, double seconds);
    void showStrength(const std::string& att, const std::string& def);

    ProgressBar* getHpBar() const { return hpBar; }
    Label* getHpLabel() const { return hpLabel; }

private:
    struct Fighter;
    void addCorner(const Fighter& fighter);
    Sprite* addPanel(Node* on, Point corner, const Fighter& fighter);
    void addStats(Sprite* frame, const Fighter& fighter);
    void addLife(Node* on, ProgressBar* bar, const Place& place, const Fighter& fighter);
    void addCharms(const Fighter& fighter, Dragon& dragon, HpMode mode);
    void addSmall(Side side, const Fighter& fighter);
    void addBoss(const Fighter& fighter);

    Ref<ProgressBar> hpBar;
    Ref<Label> hpLabel, attLabel, defLabel;
};
