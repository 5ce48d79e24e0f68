#pragma once

#include "Classes/Common/Fight/PartyFight.h"
#include "Classes/SkyField/SkyMazeMonsterProfile.h"

// The maze without an end: three dragons fight one wave of monsters after the other, until the last of them
// has fallen. The server says who comes; the fight itself is worked out here. After every fifth wave there is
// time to tend the dragons.
class SkyMazeFightLayer : public PartyFight {
public:
    static Scene* createScene(FieldType type) { return sceneOf<SkyMazeFightLayer>(type); }

    bool setUp(FieldType type) override;
    void setEvent() override { askForFriends(); }
    void showFightRunBtn() override;
    void getFightSequence() override;
    void fight(const Blow& blow) override;
    void showDamage(const Blow& blow) override;
    void showFightWin() override;
    void showFightLose() override;

protected:
    Params botsParams() override { return {{"fieldNo", "0"}}; }
    void quit() override;

private:
    void requestMonsterList();
    void parseMonsterList(const Reply& reply);
    void showWave(const std::vector<Ref<Monster>>& monsters);
    void warn();
    void decide();
    void rest();
    void nextRound();
    void showResult();

    FightRules rules;
    int wave = 1, reached = 0;
    bool isLeaving = false;  // after this blow
    Scrambled totalDamage;   // that the dragons have dealt
    Ref<SkyMazeMonsterProfile> foes;
    const SkyMazeMonsterProfile::Foe* foe = nullptr;  // these two are at it
    Member* member = nullptr;
};
