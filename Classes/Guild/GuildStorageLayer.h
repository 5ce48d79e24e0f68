#pragma once

#include "Classes/Common/GridTable.h"
#include "Classes/Common/TabGroup.h"
#include "Classes/Guild/GuildCommonLayer.h"
#include "Classes/Guild/GuildPagesLayer.h"
#include "Classes/Session/Exchange.h"

#include <vector>

// The guild's storehouse. Members put things on its shelves, and take what others have left there. Each move
// costs the guild a ruby.
class GuildStorageLayer : public GuildCommonLayer {
public:
    static GuildStorageLayer* create() { return make<GuildStorageLayer>(); }
    bool init();

private:
    enum Tab { PutIn, TakeOut };
    struct Good {
        int no = 0, count = 0;  // of an egg, its dragon
        bool isEgg = false;
        int tag = 0;  // on the shelves, the server's mark
        std::string name = {};
    };

    void changeTab(int tab);
    void showGoods(std::vector<Good> goods);
    void loadShelves(std::function<void()> then = {});
    void showShelves(const Reply& reply);
    MenuItem* createGood(int index);
    void changeAmount(int steps);
    void onClickMainBtn();
    void putIn(const Exchange::End& end);
    void takeOut(const Exchange::End& end);
    void showLog();

    static int mostPerMove(const Good& good);

    std::vector<Good> goods;
    TabGroup* tabs = nullptr;
    GridTable* grid = nullptr;
    Label* capacity = nullptr;
    Node* nothing = nullptr;
    int chosen = -1, amount = 1;
};

// Who has put something into the storehouse or taken it.
class GuildStorageLogLayer : public GuildPagesLayer {
public:
    static GuildStorageLogLayer* create() { return make<GuildStorageLogLayer>(); }
    bool init();

private:
    void requestLogData(int page);
};
