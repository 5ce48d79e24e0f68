#pragma once

#include "Classes/Common/Fight/GiantFigure.h"
#include "Classes/Model/World/Monster.h"
#include "engine/draw/label.h"
#include "engine/scene/layer.h"
#include "engine/ui/progress.h"

// The monsters of one wave, up to three, each with its panel. A tap on one makes the dragons strike it.
class SkyMazeMonsterProfile : public Layer {
public:
    struct Foe {
        Ref<Monster> monster;
        Ref<SpineFigure> figure;
        Ref<Node> front;  // where blows fall on it
        Ref<Node> panel;
        Ref<ProgressBar> hpBar;
        Ref<Label> hpLabel;
    };

    static SkyMazeMonsterProfile* create(const std::vector<Ref<Monster>>& monsters) {
        return make<SkyMazeMonsterProfile>(monsters);
    }
    bool init(const std::vector<Ref<Monster>>& monsters);

    bool isBeaten() const { return foes.empty(); }
    const Foe& next() const;  // the player's choice, or anyone
    void showHp(const Foe& foe, double seconds);
    void takeAway(const Monster* beaten);

private:
    Foe makeFoe(Monster* monster, float x, float scale);
    void addPanel(Foe& foe, float x);
    void select(const Monster* monster);

    std::vector<Foe> foes;
    Ref<Monster> target;
    Ref<Node> mark;
};
