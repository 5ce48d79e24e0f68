#pragma once

#include "Classes/Common/Popup.h"
#include "Classes/Model/Dragon/Breed.h"
#include "Classes/Model/Dragon/Dragon.h"

class TableView;

// Where two dragons are brought together. The player chooses one parent after the other from the strip below
// the window. While two are in the nest already, it shows them, and for diamonds the egg comes at once.
class BreedPopup : public Popup {
public:
    static BreedPopup* create() { return make<BreedPopup>(); }
    bool init();

private:
    void addFrame();
    void addSlot(int slot);
    void createScrollMenu(int slot);
    void addTips();
    void setParent(int slot, Dragon* parent);
    void onClickDragoBtn(int slot);
    void onClickBreed();
    void ResponseTime(const Reply& reply);
    void BreedTime();
    void onClickBreedDirect();
    void ResponseTimeCheck(const Reply& reply);

    struct Slot {
        MenuItem* button = nullptr;
        Node *name = nullptr, *figure = nullptr;
        Ref<Dragon> parent;
    };
    std::array<Slot, 2> slots;
    Ref<Breed> breed;  // the one that is running
    Scrambled price;   // 0 until it is known
    Label *countdown = nullptr, *priceLabel = nullptr;
    Menu* menu = nullptr;
    Node* strip = nullptr;  // of candidates
    TableView* list = nullptr;
    int stripSlot = 0;
    int tip = 0;
};
