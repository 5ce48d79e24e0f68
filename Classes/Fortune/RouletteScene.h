#pragma once

#include "Classes/Common/Popup.h"
#include "Classes/Fortune/SlotMachine.h"

class Reel;

// The machine with three reels. It is a window, and stays open while they turn.
class RouletteScene : public Popup2 {
public:
    static RouletteScene* create() { return make<RouletteScene>(); }
    bool init();

private:
    void addMachine();
    void addBet();
    void changeBet(int by);
    void onClickStartMachine();
    void onClickStopMachine();
    void pullLever();
    void blinkLights(bool on);
    void onReelStopped();
    void showResult();
    void setButton(const char* frame, void (RouletteScene::*onTap)());

    std::array<Reel*, 3> reels{};
    int turning = 0;  // reels
    int bet = 1;
    slots::Result result{};  // the player has what it brings already
    Label *betLabel = nullptr, *priceLabel = nullptr;
    std::array<Sprite*, 2> lights{}, levers{};
    MenuItem *startButton = nullptr, *less = nullptr, *more = nullptr;
    Node* prize = nullptr;
};
