#pragma once

#include "Classes/Common/Buttons.h"
#include "Classes/Common/Items/ItemShop.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Shop/Trade.h"

class AnimatedLabel;
class GridTable;
class TabGroup;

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
    // --- what stands around the goods
    void addBoxes();
    void addButtons();
    PictureLabel* addBalance(Node* box, Point at);
    void showBalances();
    void say(std::string_view text, Color color = white);
    void onClickTradeBtn();
    void onClickCashBtn();
    void onClickExitBtn();
    void showShop(const Department& department);

    // --- the goods
    void addGrid();
    void showItems(bool keepOffset);
    Node* makeCell(int index);
    int getSaleProb(const Item& item) const;  // percent off
    int64_t unitPrice(const Item& item) const;

    // --- a deal
    void onClickItem(int index);
    void onClickAddcntBtn(int step);
    int mostPossible() const;
    void onClickDealBtn();
    void buy(const Item& good);
    void sell(const Item& owned);

    PlaceAtSeeStatus place = PlaceAtSeeStatus::Worldmap;
    const Department* current = nullptr;
    std::optional<Reason> reason;  // the department's
    Item::FoodSale sale{};
    Item::List items;  // as they are shown
    bool isSelling = false;
    bool hasBought = false;
    bool isGemShopOpen = false;  // above this scene

    int chosen = -1;
    Scrambled dealCount;  // 0: too dear

    AnimatedLabel* npcLabel = nullptr;
    Sprite* mallPicture = nullptr;
    TabGroup* tabs = nullptr;
    MenuToggle* tradeButton = nullptr;
    MenuItem* cashButton = nullptr;
    Node *goldBox = nullptr, *stoneBox = nullptr, *diamondBox = nullptr, *ballBox = nullptr;
    PictureLabel *gold = nullptr, *diamonds = nullptr, *balls = nullptr;
    std::vector<PictureLabel*> stones;
    GridTable* grid = nullptr;
    Node* nothing = nullptr;  // in an empty grid
};
