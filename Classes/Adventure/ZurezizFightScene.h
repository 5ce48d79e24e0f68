#pragma once

#include "Classes/Common/Fight/PartyFight.h"

// The first darkness, below the castle. The portal that leads there closes behind the party.
class ZurezizFightScene : public PartyFight {
public:
    static Scene* createScene() { return sceneOf<ZurezizFightScene>(); }
    bool init() { return setUp(FieldType::UnderDungeon); }

    bool setUp(FieldType type) override;
    void showFightRunBtn() override;
    void showFightWin() override;
    void showFightLose() override;

protected:
    Monster* meet() override;
    MonsterFigure* makeFigure() override;
    void onGiant(const Reply& reply) override;
    void addParams(Params& params) override;
    bool accept(const Reply& reply) override;
    void onLost() override;
    FieldRewards::Gain gain() const override;

private:
    bool hasHell = false;       // the hardest way to fight
    bool hasSucceeded = false;  // the dragons' elements help each other
};
