#pragma once

#include "Classes/Common/ListWindow.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Temple/RuneMagic.h"

// Accessories get a bonus of runes. A result that the player hasn't taken yet is shown again.
class TempleItemEnchantLayer : public Popup {
public:
    static TempleItemEnchantLayer* create() { return make<TempleItemEnchantLayer>(); }
    bool init();

private:
    void showSlots();
    void onClickMyItemBtn(int kind);
    void onInitItem(int kind, int number);
    void showPrediction();
    void onClickEnchantBtn();

    void watch(std::function<void()> then);
    void save(const RuneMagic& drawn);
    void showResult(const RuneMagic& drawn);
    void onClickRetrybtn();

    std::optional<RuneMagic> magic;
    int accessory = 0, stone = 0;  // a tag and a number
    Ref<Node> page;
    Ref<MenuItem> slots[2];
    struct Column {
        Ref<Label> own, runes, grade;
    } now, next;
    Ref<Label> price;
};

// What the player has to lay into a slot: accessories, or the stones that go with one.
class TempleEnchantListPopup : public GridWindow {
public:
    enum Kind { Accessories = 1, Stones };
    static TempleEnchantListPopup* create(Kind kind, int accessory, std::function<void(int number)> chosen) {
        return make<TempleEnchantListPopup>(kind, accessory, std::move(chosen));
    }
    bool init(Kind kind, int accessory, std::function<void(int number)> chosen);

private:
    int countThings() const override { return static_cast<int>(items.size()); }
    Node* thing(int index) override;
    void onClickItem(const Item& item);

    Kind kind{};
    int accessory = 0;
    std::function<void(int)> chosen;
    Item::List items;
};
