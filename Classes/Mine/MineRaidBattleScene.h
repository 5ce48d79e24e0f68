#pragma once

#include "Classes/Common/Fight/PartyFight.h"
#include "Classes/Mine/MineFloor.h"

// Three of the player's dragons against the giant on a floor of the mine. It lies over the mine, to which it
// leads back. What the giant has lost stays lost: the next fight goes on from there.
class MineRaidBattleScene : public PartyFight {
public:
    static Scene* scene(int floor, const mine::Boss& boss) {
        return sceneOf<MineRaidBattleScene>(floor, boss);
    }
    bool init(int floor, const mine::Boss& boss);

    bool setUp(FieldType type) override;
    void setMonsterInfo() override;
    void showFightWin() override;

protected:
    Monster* meet() override;
    void addParams(Params& params) override;
    bool accept(const Reply& reply) override { return reply.integer("rs") == 1; }
    void onLost() override;

private:
    int floor = 0;
    mine::Boss boss;
};
