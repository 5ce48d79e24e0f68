#pragma once

#include "Classes/Common/Fight/Adventure.h"

// A fight of the run below the castle. The dragon comes and goes with the wounds that it has, and each room
// says what is to be had there.
class CastleAdventure : public Adventure {
public:
    static Scene* createScene() { return sceneOf<CastleAdventure>(); }
    bool init() { return setUp(FieldType::UnderCastle); }

    bool setUp(FieldType type) override;

protected:
    void openMap() override;
    void countVisit() override {}
    bool chooseDragon() override;
    void setMonsterStat() override;
    void onMet() override { startFight(); }
    void judge(const Blow& last) override;
    void leaveBooty() override;
    std::optional<FieldRewards::Found> take(Thing) override { return booty; }
    FieldRewards::Gain winnings() const override { return earned; }
    void stun() override;
    Exploration way() const override;
    void learn() override { goHome(); }  // only fights teach something here

private:
    CastleRoom room;
    std::optional<FieldRewards::Found> booty;  // what waited there, or else
    FieldRewards::Gain earned;                 // the gold
};
