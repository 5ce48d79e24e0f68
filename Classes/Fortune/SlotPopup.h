#pragma once

#include "Classes/Common/Popup.h"

#include <functional>
#include <vector>

// The fortune teller's large button. Grey until there is something to do; then it pulses.
class FortuneButton : public MenuItemCustom {
public:
    static FortuneButton* create(std::string_view key, OnTap onTap, bool ready = true) {
        return make<FortuneButton>(key, std::move(onTap), ready);
    }
    bool init(std::string_view key, OnTap onTap, bool ready);
    void setReady(bool on);

private:
    Label* label = nullptr;
};

// A window in which the player lays things into slots, and the fortune teller makes something else of them. A
// tap on a slot lists what fits there.
class SlotPopup : public Popup2 {
public:
    // Something that the player has.
    struct Thing {
        int no;
        int count;                       // beside those that lie in slots already
        std::function<Node*()> picture;  // in the list
        bool fits = true;                // else it can't be chosen now
    };

protected:
    struct Look {
        const char* board;
        Point boardAt;
        const char* slot;
        std::vector<Point> slots;
        const char* action;  // on the button
        int columns;         // of the lists
    };
    bool setUp(const Look& look);

    virtual std::vector<Thing> thingsFor(int slot) = 0;
    virtual std::string nothingFor(int slot) const;  // what the player reads when there are none
    virtual void choose(int slot, int no) = 0;
    virtual bool begin() { return true; }  // false: the player was told why not
    // Makes what comes of it, and shows it.
    virtual void finish() = 0;

    void lay(int slot, Node* picture, const std::string& name = "");  // null empties the slot
    void setSlotEnabled(int slot, bool on);
    void setReady(bool on) { action->setReady(on); }
    void showResult(Node* picture, std::string_view words);
    void showFailure();  // nothing has changed

    Node* table = nullptr;  // all that goes when the result is shown

private:
    void openList(int slot);
    void onClickAction();

    struct Slot {
        MenuItem* button;
        Node* picture = nullptr;
    };
    std::vector<Slot> slots;
    Menu* menu = nullptr;
    FortuneButton *action = nullptr, *okButton = nullptr;
    int columns = 0;
};

// How the fortune teller shows what has become of something: the picture in a shining box, in a window of
// 600 units.
void addResult(Node* window, Node* picture, std::string_view words);
