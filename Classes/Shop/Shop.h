#pragma once

#include "Classes/Common/Buttons.h"
#include "Classes/Common/Items/ItemShop.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Shop/GoodsScreen.h"
#include "Classes/Shop/Trade.h"

class TabGroup;

// The item shop: five departments with their goods, of which three also buy from the player. A tap on a good
// offers it in any number, and the shopkeeper tells about it.
class Shop : public GoodsScreen {
public:
    static Scene* createScene(PlaceAtSeeStatus from, UserNeeds needs);
    static Shop* create(PlaceAtSeeStatus from, UserNeeds needs) { return make<Shop>(from, needs); }
    bool init(PlaceAtSeeStatus from, UserNeeds needs);

protected:
    void onEnter() override { isGemShopOpen = false; }
    void onLeave() override;

private:
    // --- what stands around the goods
    void addBoxes();
    void addButtons(Rect panel);
    void showBalances();
    void onClickTradeBtn();
    void onClickCashBtn();
    void onClickExitBtn();
    void showShop(const Department& department);

    // --- the goods
    Item::List listGoods() override;
    int getSaleProb(const Item& item) const;  // percent off
    int64_t unitPrice(const Item& item) const;
    int64_t priceOf(const Item& item, int count) override;
    Amount amountOf(const Item& item) override;
    Node* pictureOf(const Item& item) override;
    Node* coinOf(const Item& item) override;
    void decorate(Node* cell, const Item& item) override;
    void trade(const Item& item, int count) override;
    void buy(const Item& good, int count);
    void sell(const Item& owned, int count);

    PlaceAtSeeStatus place = PlaceAtSeeStatus::Worldmap;
    const Department* current = nullptr;
    std::optional<Reason> reason;  // the department's
    Item::FoodSale sale{};
    int needed = 0;  // the good that the player came for, if it is a certain one
    bool hasBought = false;
    bool isGemShopOpen = false;  // above this scene

    Sprite* mallPicture = nullptr;
    TabGroup* tabs = nullptr;
    MenuToggle* tradeButton = nullptr;
    MenuItem* cashButton = nullptr;
    Node *goldBox = nullptr, *stoneBox = nullptr, *diamondBox = nullptr, *ballBox = nullptr;
    PictureLabel *gold = nullptr, *diamonds = nullptr, *balls = nullptr;
    std::vector<PictureLabel*> stones;
};
