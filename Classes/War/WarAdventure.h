#pragma once

#include "Classes/Common/Fight/Adventure.h"
#include "Classes/Model/World/WarDuel.h"

class Reply;

// A dragon goes to a field of the war. Its server says what waits there: sources or money, a monster, what
// the enemy has laid, or an opponent. The way back to the war's map is always open.
class WarAdventure : public Adventure {
public:
    static Scene* createScene(FieldType type) { return sceneOf<WarAdventure>(type); }

    void setEvent() override;

protected:
    void openMap() override;
    void countVisit() override {}
    Monster* meet() override;
    void onMet() override { startFight(); }
    void leaveBooty() override;
    void stun() override;

private:
    void parseEvent(const Reply& reply);
    void showWarItem();
    void takeWarItem();
    void findSources(int amount);
    void showBomb();
    void showDeadByBombNotice();
    void showTrap();
    void showColosseum();
    void leaveField(const char* why);
    int fieldNo() const;

    struct Event {  // what waits here, as the server says
        int kind = 0, money = 0, source = 0;
        int bomb = 0, bomber = 0, trap = 0;  // the items; the player who has set the first
        bool opponentWaits = false;          // after the bomb
    } event;
    WarDuel duel;  // against that opponent
};
