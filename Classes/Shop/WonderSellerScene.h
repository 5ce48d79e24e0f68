#pragma once

#include "Classes/Shop/GoodsScreen.h"
#include "engine/scene/scene.h"

class FriendlyRate;

// The wandering merchant, who comes by now and then. The better a friend the player is, the better the goods.
class WonderSellerScene : public GoodsScreen {
public:
    static Scene* createScene() { return Scene::of(make<WonderSellerScene>()); }
    bool init();

private:
    void showBalances();
    void setFrdRateBar(const FriendlyRate& rate);
    void greet();
    void onClickTradeTypeBtn();

    Item::List listGoods() override;
    int64_t priceOf(const Item& good, int count) override;
    Node* coinOf(const Item& good) override;
    Amount amountOf(const Item& good) override;
    void onChosen(const Item& good, bool isPossible) override;
    void trade(const Item& good, int count) override;

    Ref<Node> gauge;
    PictureLabel *gold = nullptr, *diamonds = nullptr;
};
