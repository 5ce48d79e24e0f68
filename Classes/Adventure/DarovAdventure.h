#pragma once

#include "Classes/Common/Fight/PartyFight.h"

// A reef below the sea. The dragon finds something there, or a monster that only three can beat.
class DarovAdventure : public PartyFight {
public:
    static Scene* createScene(FieldType type) { return sceneOf<DarovAdventure>(type); }

    bool setUp(FieldType type) override;
    void setEvent() override;
    void showFightWin() override;

protected:
    MonsterFigure* makeFigure() override;
    Params friendsParams() override;
    void addParams(Params& params) override;
    bool accept(const Reply& reply) override;
    void onLost() override;
    std::optional<FieldRewards::Found> take(Thing kind) override;

private:
    std::string fieldNo() const;  // as the server numbers them
};
