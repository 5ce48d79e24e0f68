#pragma once

#include "Classes/Model/Player/InAppPurchase.h"
#include "engine/scene/scene.h"
#include "engine/ui/menu.h"

#include <array>

// The shop for diamonds: six packs for real money. It lies over the scene from which the player came, and
// leads back there. Opened for a friend, the friend gets them.
class Cash : public Layer {
public:
    static Scene* createScene(int friendNo = 0);
    static Cash* create(int friendNo) { return make<Cash>(friendNo); }
    bool init(int friendNo);
    void onBackKey() override { goBack(); }

protected:
    void onLeave() override;

private:
    void addPack(Menu* packs, int index);
    void askForEvents();
    void showEventImages();
    void onClickCashItem(int pack);
    void buy(int pack);
    void onSettled(const InAppPurchase::Settled& settled);
    static void goBack();

    int friendNo = 0;
    bool isDouble = false, isAsking = false;
    int eventItem = 0;
    std::array<Ref<Node>, 6> doubled, presents;  // the decorations of each pack
};
