#pragma once

#include "Classes/Common/Amount.h"
#include "Classes/Common/Buttons.h"
#include "Classes/Common/Pictures/ItemPictures.h"
#include "Classes/Common/Screens.h"
#include "Classes/Model/Item/Item.h"
#include "engine/draw/sprite.h"
#include "engine/scene/layer.h"

class AnimatedLabel;
class GridTable;
class PictureLabel;

// The screen of a shop: its keeper talks, and its goods stand in a grid. A tap on one offers it in any
// number. Each shop says what there is, what it costs, and what buying or selling does.
class GoodsScreen : public Layer {
public:
    void onBackKey() override { exit->fire(); }

protected:
    virtual Item::List listGoods() = 0;
    virtual int64_t priceOf(const Item& good, int count) = 0;
    virtual Node* coinOf(const Item& good) = 0;  // stands before its price
    // How many can be had now, from the least that can be had at once. None when `most` is below it.
    virtual Amount amountOf(const Item& good) = 0;
    virtual bool isOffered(const Item& good) { return true; }  // false: only shown
    virtual Node* pictureOf(const Item& good) { return getItemSpriteWithBox(good, false); }
    virtual void decorate(Node* cell, const Item& good) {}
    virtual void onChosen(const Item& good, bool isPossible) { say(good.getComment()); }
    virtual void trade(const Item& good, int count) = 0;

    // A shop of one room, with a name over its goods. Its exit leads to `next`.
    bool setUp(const char* ground, const char* name, ScreenName next);
    PictureLabel* addBalanceBox(const char* frame, float left);  // at the top

    void addKeeper();
    void say(std::string_view text, Color color = white);
    // A number at the right end of a box.
    PictureLabel* addBalance(Node* box, Point at);
    static void showBalance(PictureLabel* balance, int amount);  // however long, beside the box's coin
    void addGrid();
    void showItems(bool keepOffset);
    void scrollTo(int no);  // a good, if it is there

    Ref<MenuItem> exit;  // which the back key presses

    bool isSelling = false;  // and not buying: so it is for the player

private:
    Node* makeCell(int index);
    void onClickItem(int index);
    void offerAgain();
    void onClickAddcntBtn(int step);
    void onClickDealBtn();

    Item::List items;  // as they are shown
    int chosen = -1;
    Scrambled chosenCount;  // 0: there can't be any
    AnimatedLabel* npcLabel = nullptr;
    GridTable* grid = nullptr;
    Node* nothing = nullptr;  // in an empty grid
};
