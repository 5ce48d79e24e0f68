#pragma once

#include "Classes/Common/GridTable.h"
#include "Classes/Common/ListWindow.h"
#include "Classes/Model/Item/Card.h"

// The card album: all cards there are, those not owned face down. A tap on a card brings it near.
class CardPopup : public ListWindow {
public:
    static CardPopup* create(const Card::List* friends = nullptr) { return make<CardPopup>(friends); }
    bool init(const Card::List* friends);

private:
    void changeCardType(int element);  // 0: all
    Node* thing(int index);
    void zoom(MenuItem* card, int index);

    Card::List cards, shown;
    bool isOwn = true;
    GridTable* list = nullptr;
    Label* count = nullptr;
};
