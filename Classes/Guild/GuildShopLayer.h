#pragma once

#include "Classes/Common/Amount.h"
#include "Classes/Common/GridTable.h"
#include "Classes/Guild/GuildCommonLayer.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Session/Exchange.h"

// The guild's shop. Its goods cost the guild's rubies, and rubies cost diamonds.
class GuildShopLayer : public GuildCommonLayer {
public:
    static GuildShopLayer* create() { return make<GuildShopLayer>(); }
    bool init();

private:
    MenuItem* createGood(int index);
    void onClickItemBtn(int index);
    void onClickBuyBtn();
    void parseBuyItem(const Item& good, int price, const Exchange::End& end);

    Item::List goods;
    GridTable* grid = nullptr;
    int chosen = -1;
    Amount amount;
};
