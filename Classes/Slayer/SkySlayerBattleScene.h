#pragma once

#include "Classes/Common/Fight/SquadFight.h"
#include "Classes/Manager/Random.h"
#include "Classes/Session/Exchange.h"
#include "Classes/Slayer/SlayerParty.h"

// The beast below the palace. It sleeps under a seal, which every victory feeds; while the seal holds, nobody
// can get at it. Ten dragons of several players fight it together: who has joined waits here until all have
// come, also when the app was away meanwhile. The server computes the fight.
//
//     checkSlayerBattle -> lobby -> SelectSpiritDragonLayer -> waiting room -> blows -> report -> reward
class SkySlayerBattleScene : public SquadFight {
public:
    static Scene* createScene(FieldType type) { return sceneOf<SkySlayerBattleScene>(type); }

    bool setUp(FieldType type) override;
    void setMonsterInfo() override;
    void showFightWin() override;
    void showFightLose() override;

protected:
    const Dragon* memberAt(size_t place) const override { return party->dragonAt(place); }
    void showLosses(const SquadBlow& blow) override { party->showLoss(blow); }
    void openMap() override;

private:
    // --- the lobby
    void checkSlayerBattle();
    void parseSlayerList(const Reply& reply);
    void meetBeast(int no);
    void addInfo();
    void addGauge(int percent);
    void showSeal(int64_t secondsLeft);
    void breakSeal();
    void onClickBattle();

    // --- the fight
    void enterRoom(const Reply& reply);
    void requestFight();
    void parseFightList(const Reply& reply);
    void onVictory(const Exchange::End& end);
    void showReward(bool isGaugeFull);

    const std::string fightKey = newKey();  // by which the server knows it when it is asked again
    Ref<Node> lobby;
    Ref<Popup> picker;
    Ref<MenuItemRounded> battleButton;
    Ref<Node> sealBox;
    Ref<Label> gaugeLabel;
    Ref<ProgressBar> gauge;
    Ref<SlayerParty> party;
};
