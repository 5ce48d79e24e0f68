#pragma once

#include "Classes/Common/Popup.h"

class TableView;

// Before the temple's quiz: who is best at it, and things that help.
class TempleMinigameLayer : public Popup {
public:
    static TempleMinigameLayer* create() { return make<TempleMinigameLayer>(); }
    bool init();

private:
    struct Rank {
        int userNo, points;
        std::string name;
    };
    void refreshWidget();
    void setRankList(Node* row, int place) const;
    void addShop();
    void onClickItemBtn(int item);
    void onClickBuyItem(int item);
    void onClickStartBtn();

    std::vector<Rank> ranks;
    Ref<TableView> table;
    Ref<Node> shop;
    float shopTop = 0;
};
