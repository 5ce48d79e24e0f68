#pragma once

#include "Classes/Colosseum/CapsuleWarField.h"
#include "Classes/Common/Popup.h"

struct CapsuleWarEnd {
    int room = 0;
    bool won = false;                         // by the player's team
    std::vector<CapsuleWarPlayer> winners{};  // the best first, once the layer has them
};

// How a capsule war has ended. Who has won picks one of three capsules; then the way leads back to the hall.
class CapsuleWarResultLayer : public Popup {
public:
    static CapsuleWarResultLayer* create(CapsuleWarEnd end) {
        return make<CapsuleWarResultLayer>(std::move(end));
    }
    bool init(CapsuleWarEnd end);

private:
    void showResultPopup();
    void addRanking(Node* box);
    void addBest(Node* box, const CapsuleWarPlayer& best);
    void selectRewardItem();
    void onClickCapsuleBtn(int picked);
    void showItems(int picked);
    void saveResult();
    void goBack();

    CapsuleWarEnd end;
    int points = 0;
    bool isBest = false;  // the player is the only one left standing
    Ref<Node> panel;
    Ref<Label> words;
    Ref<Menu> buttons;
    std::vector<Ref<Skeleton>> capsules;
};
