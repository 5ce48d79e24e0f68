#pragma once

#include "Classes/Common/Buttons.h"
#include "Classes/Model/Dragon/Spirit.h"

// Where spirits grow: what is chosen lies on it, and below stand the price in spirit coins and the button.
class SpiritBench : public Node {
public:
    static SpiritBench* create(std::string_view ground, std::string_view buttonKey,
                               std::function<void()> act) {
        return make<SpiritBench>(ground, buttonKey, std::move(act));
    }
    bool init(std::string_view ground, std::string_view buttonKey, std::function<void()> act);

    void clear(int price, bool isReady);  // of what lies on it
    // A card, or an empty place for one, which blinks where the next one goes.
    void addCard(const std::optional<Spirit>& spirit, const char* emptyKey, Point at,
                 std::function<void()> tapped, bool isNext = true);
    Node* things() const { return chosen; }
    MenuItem* getButton() const { return button; }

private:
    Node* chosen = nullptr;
    Label* price = nullptr;
    MenuItemRounded* button = nullptr;
};
