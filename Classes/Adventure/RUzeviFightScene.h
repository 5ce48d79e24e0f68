#pragma once

#include "Classes/Common/Fight/PartyFight.h"

// The queen of the temple below the sea. A story leads to her once; later she fights for a diamond, which
// goes with the server's answer.
class RUzeviFightScene : public PartyFight {
public:
    enum FightType { OfStory, ForDiamond };
    static Scene* createScene(FightType type) { return sceneOf<RUzeviFightScene>(type); }
    bool init(FightType type);

    bool setUp(FieldType type) override;
    void showFightRunBtn() override;
    void showFightWin() override;

protected:
    Monster* meet() override;
    MonsterFigure* makeFigure() override;
    void addParams(Params& params) override;
    bool accept(const Reply& reply) override;
    void onLost() override;

private:
    FightType kind = OfStory;
};
