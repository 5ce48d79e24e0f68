#pragma once

#include "Classes/Common/Popup.h"

// Tells of the war that is to come, and what joining it costs.
class StartWarPopup : public Popup {
public:
    static StartWarPopup* create() { return make<StartWarPopup>(); }
    bool init();

private:
    void join();
};

// Light or dark? A side with many more players than the other takes nobody.
class ChooseWarSidePopup : public Popup {
public:
    static ChooseWarSidePopup* create() { return make<ChooseWarSidePopup>(); }
    bool init();

private:
    void choose(int side);
};
