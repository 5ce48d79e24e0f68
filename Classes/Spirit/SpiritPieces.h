#pragma once

#include "Classes/Common/Pictures/SpiritPictures.h"
#include "Classes/Common/Popup.h"
#include "Classes/Spirit/Growing.h"

// What the windows about spirits are made of.
namespace pieces {

std::string elementFrame(int element);
Node* elementIcon(int element, float width);  // as large as it is drawn

Sprite* thumb(const Spirit& spirit);  // small, for lists
Sprite* card(const Spirit& spirit);   // large, with the figure
Node* inGlow(Sprite* card, bool isGreat);
Node* glowingCard(const Spirit& spirit);  // of one that has just come

// What a spirit does for its dragon: its picture and the key of its name, and how much it is.
struct PassiveLook {
    const char *picture, *name;
};
PassiveLook passiveLook(const SpiritPassiveInfo& passive);
std::string amountOf(const SpiritPassiveInfo& passive);
// "Attack 8%", and what it was before.
Node* passiveRow(const SpiritPassiveInfo& passive, const SpiritPassiveInfo* before = nullptr);

Node* enhanceGauge(const growing::Enhancement& towards);

// All about a spirit, and how it has changed if it was another one before. Leaves room for buttons below.
Sprite* spiritPanel(const Spirit& after, const Spirit* before = nullptr);

}  // namespace pieces

// Shows one spirit in full before the player commits it to something.
class SpiritInfoPopup : public Popup {
public:
    enum Purpose { ToComeAlong, ToGrow };  // the second leaves the left side of the screen free
    static SpiritInfoPopup* create(const Spirit& spirit, Purpose purpose, std::function<void()> onConfirmed) {
        return make<SpiritInfoPopup>(spirit, purpose, std::move(onConfirmed));
    }
    bool init(const Spirit& spirit, Purpose purpose, std::function<void()> onConfirmed);

private:
    void addPanel(Sprite* panel, Point at, std::vector<MenuItem*> buttons);
};

// Asks whether a spirit that a dragon carries shall be used up.
class SpiritEquipWarningPopup : public Popup {
public:
    static SpiritEquipWarningPopup* create(const Spirit& spirit, std::function<void()> then) {
        return make<SpiritEquipWarningPopup>(spirit, std::move(then));
    }
    bool init(const Spirit& spirit, std::function<void()> then);
};

// The player looks at a spirit and may give it away for another one's growth. One that a dragon carries needs
// a second question.
void offerToUseUp(const Spirit& spirit, Node* over, std::function<void()> then);
