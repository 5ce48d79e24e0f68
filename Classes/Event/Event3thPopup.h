#pragma once

#include "Classes/Common/Popup.h"
#include "Classes/Manager/Reply.h"
#include "engine/draw/skeleton.h"

// The anniversary's slot machine: one spin is free, more cost diamonds. The server decides what it brings.
class Event3thPopup : public Popup {
public:
    static Event3thPopup* create() { return make<Event3thPopup>(); }
    bool init();

private:
    void onClickGo(bool isPaid);
    void onAnswer(const Reply& reply);
    void tellGold(const std::string& amount, const Reply& reply);
    void tellExtra(const Reply& reply);
    void rest();
    void setLeavable(bool canLeave);

    Skeleton* machine = nullptr;
    MenuItem *freeButton = nullptr, *paidButton = nullptr, *exit = nullptr;
};
