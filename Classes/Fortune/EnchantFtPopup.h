#pragma once

#include "Classes/Fortune/SlotPopup.h"
#include "Classes/Model/Item/Item.h"

// A gem or a drink and something to go with it become a better one.
class EnchantFtPopup : public SlotPopup {
public:
    static EnchantFtPopup* create() { return make<EnchantFtPopup>(); }
    bool init();

private:
    std::vector<Thing> thingsFor(int slot) override;
    std::string nothingFor(int slot) const override;
    void choose(int slot, int no) override;
    bool begin() override;
    void finish() override;
    void put(int slot, const Item& item);
    void showPrice();

    Ref<Item> thing, material;
    Node* note = nullptr;  // at first what to do, then the price
};
