#pragma once

#include "Classes/Common/Fight/Adventure.h"
#include "Classes/Common/Fight/GiantFigure.h"
#include "Classes/Manager/NetworkManager.h"

#include <deque>

// A dragon against a giant that many players fight. The server computes the fight, and keeps what the giant
// has left. It is met in a field, called by an item, or challenged again.
class AdventureRaidScene : public Adventure {
public:
    static constexpr int unknown = -1;  // a giant that is only just met
    // A field of the map is the one that the dragon was exploring.
    static Scene* createScene(FieldType type, int raid, int scroll = 0) {
        return sceneOf<AdventureRaidScene>(type, raid, scroll);
    }
    bool init(FieldType type, int raid, int scroll);

    void setDragonInfo() override;
    void setMonsterInfo() override;
    void getFightSequence() override;
    void fight(const Blow& blow) override;
    void myAttack(const Blow& blow) override;
    void showDamage(const Blow& blow) override;
    void onBackKey() override;

protected:
    bool isNewVisit() const override { return !isOnTheWay; }
    std::string wordsOf(const Blow& blow) const override;
    void judge(const Blow& last) override;
    void openMap() override;
    void countVisit() override {}

private:
    void announce();
    void requestFight();
    void callBoss(Params params);
    void refuse(const std::string& why);
    bool accept(const Reply& reply);
    void readBlows(const Reply& process);
    void rest();  // of the giant
    void finish();

    int raid = unknown, scroll = 0;  // that calls the giant
    bool isFirst = true, isOnTheWay = false;
    Ref<Node> title;
    Ref<SpineFigure> figure;
    std::deque<Blow> blows;  // still to be shown
};
