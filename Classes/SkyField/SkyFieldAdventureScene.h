#pragma once

#include "Classes/Common/Fight/PartyFight.h"

// A way through one of the fields around the castle in the sky. There may be nothing, or something to find,
// or a monster that the main dragon meets together with two others.
class SkyFieldAdventureScene : public PartyFight {
public:
    static Scene* createScene(FieldType type) { return sceneOf<SkyFieldAdventureScene>(type); }

    bool setUp(FieldType type) override;
    void setEvent() override;
    void showFightWin() override;

protected:
    Params friendsParams() override;
    Params botsParams() override;
    void onGiant(const Reply& reply) override;
    void addParams(Params& params) override;
    bool accept(const Reply& reply) override;
    void onLost() override;
    void countVisit() override;
    std::optional<FieldRewards::Found> take(Thing kind) override;

private:
    int getFieldNo() const;  // as the server counts them
    std::optional<FieldRewards::Found> findThing() const;
};
