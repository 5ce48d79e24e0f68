#pragma once

#include "Classes/Common/Popup.h"
#include "Classes/Model/Item/Card.h"

// Opens a pack: draws that many cards, which are the player's from then on, and shows them. Null when they
// could not be stored; nothing has changed then.
class CardPackAnimation : public Popup {
public:
    static CardPackAnimation* create(int count) { return make<CardPackAnimation>(count); }
    bool init(int count);

private:
    void onSpinAnimation();
    void onCardAnimation();
    void moveUpDownAction(Node* card);
    void onCardPackResult();

    Card::List cards;
};
