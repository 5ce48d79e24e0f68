#pragma once

#include "Classes/Fortune/SlotPopup.h"
#include "Classes/Model/Item/Card.h"

#include <array>

// Three cards become a dragon's capsule. Who lays down one card and has its partners finds all three there.
class CardCombFtPopup : public SlotPopup {
public:
    static CardCombFtPopup* create() { return make<CardCombFtPopup>(); }
    bool init();

private:
    std::vector<Thing> thingsFor(int slot) override;
    void choose(int slot, int no) override;
    bool begin() override;
    void finish() override;
    void put(int slot, const Ref<Card>& card);
    Card::List chosen() const;

    std::array<Ref<Card>, 3> cards;  // by slot
};
