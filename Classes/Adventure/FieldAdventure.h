#pragma once

#include "Classes/Adventure/FightMissionPanel.h"
#include "Classes/Common/Fight/Adventure.h"
#include "Classes/Common/Hub/Arrival.h"

// A dragon explores a field of the map or a dungeon. Chance decides what it comes across; stories and the
// tutorial wait for some of it.
class FieldAdventure : public Adventure {
public:
    static Scene* createScene(FieldType type) { return sceneOf<FieldAdventure>(type); }

    bool setUp(FieldType type) override;
    void setEvent() override;
    void showItem() override;
    void showCard() override;
    bool checkEvent(Moment moment) override;

protected:
    void openMap() override;
    void setMonsterStat() override;
    void onMet() override;
    void judge(const Blow& last) override;
    void countBoss() override;
    void stun() override;
    std::optional<FieldRewards::Found> take(Thing kind) override;
    FieldRewards::Gain winnings() const override;

private:
    bool meetsRaid();
    bool isTutorsBoss() const;
    bool winForTutorial();

    Ref<FightMissionPanel> fightMission;  // null without missions
    bool isNewYearsGift = false;
    bool isStoryFight = false;  // the one that was lost
    int news = FromFight;       // for the map
};
