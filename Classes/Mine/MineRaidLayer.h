#pragma once

#include "Classes/Common/Popup.h"
#include "Classes/Mine/MineFloor.h"
#include "engine/draw/label.h"
#include "engine/ui/progress.h"

// The giant on a floor, and what it has left.
class MineRaidLayer : public Node {
public:
    static MineRaidLayer* create(const mine::Boss& boss) { return make<MineRaidLayer>(boss); }
    bool init(const mine::Boss& boss);
    void changeHp(int hp);

private:
    int full = 0;
    Ref<ProgressBar> bar;
    Ref<Label> life;
};

// Announces a giant for four seconds, then goes on.
class MineRaidEffect : public Popup {
public:
    static MineRaidEffect* create(std::function<void()> then) {
        return make<MineRaidEffect>(std::move(then));
    }
    bool init(std::function<void()> then);
};
