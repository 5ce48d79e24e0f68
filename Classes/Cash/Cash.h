#pragma once

#include "Classes/Manager/Reply.h"
#include "Classes/Session/InAppPurchase.h"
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
    // What another edition sells its own way.
    virtual void addPacks(Menu* packs);
    virtual void readEvents(const Reply& reply);
    virtual std::string questionFor(int pack) const;
    virtual bool pay(int pack);  // false: there is no store
    virtual std::string wordFor(const char* key) const;
    virtual bool tellsOfRefunds() const { return true; }
    void onClickCashItem(int pack);
    static Node* goldMark(int gold);

    int friendNo = 0;

private:
    void addPack(Menu* packs, int index);
    void askForEvents();
    void showEventImages();
    void buy(int pack);
    void onSettled(const InAppPurchase::Settled& settled);
    void tell(std::string_view message, std::function<void()> then = {});
    static void goBack();

    bool isDouble = false, isAsking = false;
    int eventItem = 0;
    std::array<Ref<Node>, 6> doubled, presents;  // the decorations of each pack
};
