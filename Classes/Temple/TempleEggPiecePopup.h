#pragma once

#include "Classes/Common/Popup.h"
#include "Classes/Model/Dragon/EggPiece.h"

class Label;
class TabGroup;

// The six eggs of the temple and the pieces that the player holds of them. Five pieces make an egg; one can
// be turned into a code and given away.
class TempleEggPiecePopup : public Popup {
public:
    static TempleEggPiecePopup* create() { return make<TempleEggPiecePopup>(); }
    bool init();

private:
    void changeTab(int tab);

    void showEggs();
    void onClickEgg(int egg);
    void addEgg(bool isComplete);
    void addPieces();
    void onDisplayGetPiece(int piece, Point below);  // where there are some
    void onMakePieceCode(int piece);
    void onClickCombineBtn();

    void showCodes();
    void fillCodes();
    void onClickPieceBtn(size_t code);
    void onClickRemoveBtn();

    Ref<Node> page, part;  // of the page, what belongs to one egg
    TabGroup* tabs = nullptr;
    double codesSorted = 0;  // when they can be looked at again
    int egg = 1;

    std::vector<Ref<TempleEgg>> codes;
    std::vector<std::string> used;
    int chosen = 0;  // the tag of a code
    Ref<Label> codeText;
};
