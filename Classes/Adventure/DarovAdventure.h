#pragma once

#include "Classes/Common/Fight/PartyFight.h"

// A reef below the sea. The dragon finds something there, or a monster that only three can beat.
class DarovAdventure : public PartyFight {
public:
    static Scene* createScene(FieldType type);  // null when the player has no dragon
    bool init(FieldType type) { return setUp(type); }

    bool setUp(FieldType type) override;
    void setEvent() override;
    void showFightWin() override;
    void showItem() override;
    void showEgg() override;

protected:
    Monster* meet() override;
    MonsterFigure* makeFigure() override;
    Params friendsParams() override;
    void addParams(Params& params) override;
    bool accept(const Reply& reply) override;
    void onLost() override;

private:
    std::string fieldNo() const;  // as the server numbers them
};
