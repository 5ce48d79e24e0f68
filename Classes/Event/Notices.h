#pragma once

#include "Classes/Common/Items/PrizePopup.h"

// What a player who comes back after long has got.
class SleepUserEventPopup : public PrizePopup {
public:
    static SleepUserEventPopup* create(int kind, int egg) { return make<SleepUserEventPopup>(kind, egg); }
    bool init(int kind, int egg);
};

// Tells of a special reward, and how the player's diamonds have grown by it.
class GStarEventPopup : public Popup {
public:
    static GStarEventPopup* create(const std::string& title, const std::string& words, int diamonds) {
        return make<GStarEventPopup>(title, words, diamonds);
    }
    bool init(const std::string& title, const std::string& words, int diamonds);
};

// The banners of the events that go on, one after the other. During the new year's one can call a monster.
class TCGEventPopup : public Popup {
public:
    static constexpr int fromStatusBar = 100;  // without the choice not to see them again today

    static TCGEventPopup* create(int mode, int banner = 0) { return make<TCGEventPopup>(mode, banner); }
    bool init(int mode, int banner);

private:
    void addTick();
    void addSummons(Node* picture);
    void summon(int item);
};
