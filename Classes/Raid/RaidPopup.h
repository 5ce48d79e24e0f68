#pragma once

#include "Classes/Common/Popup.h"
#include "Classes/Manager/Reply.h"
#include "Classes/Model/World/Raid.h"

class Monster;

// A raid: its giant, who fights it, and what comes of it.
class RaidPopup : public Popup {
public:
    static RaidPopup* create(const Reply& raid) { return make<RaidPopup>(raid); }
    bool init(const Reply& raid);

private:
    float addGiant(const Monster& giant);
    void addRanking(const Reply& raid);
    void addClock(float top);
    void showButtons();
    bool canClaim() const;

    void challenge();
    void claim();
    void receive(int count);
    void close(const char* path);

    Ref<Raid> raid;
    bool tookPart = false, isClaimed = false;
    Node* panel = nullptr;
    Ref<Node> buttons;
};
