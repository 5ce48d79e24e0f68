#pragma once

#include "Classes/Common/TabGroup.h"
#include "Classes/Market/CardTrades.h"
#include "Classes/Model/Item/Card.h"
#include "engine/scene/scene.h"

#include <map>
#include <set>

class GridTable;

// The market where players swap cards: one that somebody offers for one that they want. What is chosen on the
// left is shown large on the right, and one button leads from step to step.
class CardtradeScene : public Layer {
public:
    static Scene* createScene() { return Scene::of(create()); }
    static CardtradeScene* create() { return make<CardtradeScene>(); }
    bool init();
    void onBackKey() override { exit->fire(); }

private:
    enum Step { Buy, Offers, Sell, Wanted, Sales };

    void addFrame();
    void open(Step to);
    void explain(const char* why);  // when the list is empty
    void addFilter();
    void filter(int element);
    int count() const;
    Node* thing(int index);
    MenuItem* cardAt(int index);
    MenuItem* offerAt(int index);
    MenuItem* saleAt(int index);
    void mark(MenuItem* item, const char* frame);
    void choose(int index);
    void showNext();
    void showPreview(const std::vector<int>& cards);

    void onclickTradeBtn();
    void getCanBuyCards();
    void findOffers();
    void buy(const trades::Offer& offer);
    void sell();
    void showSales();
    void loadSales();
    void finish(const trades::Sale& sale);

    Step step = Buy;
    Ref<Node> page;  // what a step shows
    Node* preview = nullptr;
    GridTable* list = nullptr;
    TabGroup* tabs = nullptr;
    MenuItemRounded* next = nullptr;
    MenuItem* exit = nullptr;
    Label *title = nullptr, *guide = nullptr;
    std::map<Step, Point> offsets;  // where each list was left

    Card::List cards;  // in the list
    std::vector<trades::Offer> offers;
    std::vector<trades::Sale> sales;
    std::set<int> onSale, owned;
    int chosen = none;         // of the list
    int wanted = 0;            // the card that the player looks for
    std::vector<int> offered;  // cards that the player wants to give
    static constexpr int none = -1;
};
