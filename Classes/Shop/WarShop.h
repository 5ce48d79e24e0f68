#pragma once

#include "Classes/Shop/GoodsScreen.h"
#include "Classes/Shop/Trade.h"
#include "engine/scene/scene.h"

// The shop of the realm war: for its own money, and a few things for diamonds. Some are only for the best.
class WarShop : public GoodsScreen {
public:
    static Scene* createScene(int realm) { return Scene::of(make<WarShop>(realm)); }
    bool init(int realm);  // that the war's map showed

private:
    static Purse payingFor(const Item& good);

    Item::List listGoods() override { return Item::getShopItem(ItemType::War); }
    int64_t priceOf(const Item& good, int count) override { return int64_t{good.getPrice()} * count; }
    Node* coinOf(const Item& good) override;
    Amount amountOf(const Item& good) override;
    bool isOffered(const Item& good) override;
    void trade(const Item& good, int count) override;
};
