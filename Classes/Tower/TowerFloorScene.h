#pragma once

#include "Classes/Common/Fight/PartyFight.h"
#include "Classes/Session/Exchange.h"
#include "Classes/Tower/TowerManager.h"

// A floor of the tower, as TowerManager has it: an empty room, or somebody who guards the way up. Victories
// may put spells on dragons; ghost water helps against some of the guards.
class TowerFloorScene : public PartyFight {
public:
    static Scene* scene() { return sceneOf<TowerFloorScene>(); }
    bool init() { return setUp(TowerManager::getInstance()->field()); }

    bool setUp(FieldType type) override;
    void setEvent() override;
    void showFightRunBtn() override;
    void showNothing() override;
    void showItem() override;
    void showFightWin() override;
    void showFightLose() override;

protected:
    Monster* meet() override;
    Params friendsParams() override;
    Params botsParams() override { return {}; }
    void onGiant(const Reply& reply) override;
    void addParams(Params& params) override;
    bool accept(const Reply& reply) override;
    void onLost() override;
    void onUndecided() override;
    void openMap() override;
    std::optional<FieldRewards::Found> take(Thing kind) override;

private:
    Monster* guard() const;
    void throwGhostWater();
    void useGhostWater();
    void onWon(bool clears);
    void changeSomebody();
    void searchRoom();
    void report(Params what, Exchange::Then then);
    void showReward(int tries);
    void openChests();

    TowerManager& tower() const { return *TowerManager::getInstance(); }
};
