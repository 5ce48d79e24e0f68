#pragma once

#include "Classes/Common/Popup.h"
#include "Classes/Dungeon/DungeonUnderCastleManager.h"
#include "engine/draw/label.h"
#include "engine/ui/progress.h"

class Dragon;

// A floor below the castle: four rooms, what waits in them, and the dragon on its way down. Every fight comes
// back to a new one, which shows what has come of it.
class DungeonProgressScene : public Layer {
public:
    static Scene* createScene();  // null when the player has no dragon
    bool init();
    void onBackKey() override;

private:
    using Floor = DungeonUnderCastleManager::Floor;

    Node* addFloor(const Floor& rooms, int first, size_t cleared);
    Node* addToken(Node* floor, size_t room);
    void addStatus();
    void showDragon();

    void begin(bool hasWon);
    void goDown();                              // to the next floor
    void playGame(std::function<void()> then);  // if there is something to play for
    void walk(size_t room);
    void awaitFight();
    void moveToFightScene();
    void increaseHp();
    void continuePopup();
    void showEndPopup();
    void showWayOut();
    void onClickBackBtn();

    DungeonUnderCastleManager* castle = DungeonUnderCastleManager::getInstance();
    Ref<Node> floor, token;
    Ref<Menu> menu;
    Ref<MenuItem> fightButton;
    Ref<ProgressBar> life;
    Ref<Label> lifeText, attack, defence, potions, energy, countdown;
};
