#pragma once

#include "Classes/Common/Buttons.h"
#include "Classes/Common/ItemShop.h"
#include "Classes/Shop/Trade.h"

class AnimatedLabel;
class ScrollView;

// The item shop: five departments with their goods, of which three also buy from the player. A tap on a good
// offers it in any number, and the shopkeeper tells about it.
class Shop : public Layer {
public:
    static Scene* createScene(PlaceAtSeeStatus from, UserNeeds needs);
    static Shop* create(PlaceAtSeeStatus from, UserNeeds needs) { return make<Shop>(from, needs); }
    bool init(PlaceAtSeeStatus from, UserNeeds needs);

protected:
    void onEnter() override { isGemShopOpen = false; }
    void onLeave() override;

private:
    enum Tag { ChoiceTag = 999, PriceTag = 11 };

    // --- what stands around the goods
    void addBoxes();
    void addButtons();
    PictureLabel* addBalance(Node* box, Point at);
    void showBalances();
    void say(std::string_view text, Color color = white);
    void onClickTopBtn(MenuItem* tab);
    void onClickTradeBtn();
    void onClickCashBtn();
    void onClickExitBtn();
    void showShop(const Department& department);

    // --- the goods
    void showItems(bool keepOffset);
    MenuItem* makeCell(int index);
    int getSaleProb(const Item& item) const;  // percent off
    int unitPrice(const Item& item) const;

    // --- a deal
    void onClickItem(int index);
    void endChoice();
    void onClickAddcntBtn(int step);
    int mostPossible() const;
    void showCount();
    void onClickDealBtn();
    void buy(const Item& good);
    void sell(const Item& owned);

    PlaceAtSeeStatus place = PlaceAtSeeStatus::Worldmap;
    const Department* current = nullptr;
    Item::FoodSale sale{};
    Item::List items;  // as they are shown
    bool isSelling = false;
    bool hasBought = false;
    bool isGemShopOpen = false;  // above this scene

    int chosen = -1;
    Scrambled dealCount;  // 0: too dear
    PictureLabel* countLabel = nullptr;

    AnimatedLabel* npcLabel = nullptr;
    Sprite* mallPicture = nullptr;
    Menu* menu = nullptr;
    MenuToggle* tradeButton = nullptr;
    MenuItem* cashButton = nullptr;
    Node *goldBox = nullptr, *stoneBox = nullptr, *diamondBox = nullptr, *ballBox = nullptr;
    PictureLabel *gold = nullptr, *diamonds = nullptr, *balls = nullptr;
    std::vector<PictureLabel*> stones;
    ScrollView* grid = nullptr;
    Menu* cells = nullptr;
};
