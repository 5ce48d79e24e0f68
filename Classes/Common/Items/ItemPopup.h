#pragma once

#include "Classes/Common/Popup.h"
#include "Classes/Model/Item/Item.h"

// Tells of an item in one of the player's bags, and offers to use it, or what else can be done with it.
//     ItemPopup::create(item, this, [this] { refresh(); }, "동굴 가방")->show(this);
class ItemPopup : public Popup {
public:
    // `then` runs after the item was used, sold or turned into a code. The place goes into the movement log.
    // An accessory goes by its tag.
    static ItemPopup* create(Item* item, Node* owner, std::function<void()> then, const std::string& place,
                             int accessoryTag = 0) {
        return make<ItemPopup>(item, owner, std::move(then), place, accessoryTag);
    }
    bool init(Item* item, Node* owner, std::function<void()> then, const std::string& place,
              int accessoryTag);

    // One at a time on a parent. An accessory that a dragon wears was used at once: then nothing opens.
    void show(Node* parent, bool animated = true) override;
    void hide() override;

private:
    struct Offer;
    struct Subject;
    static Offer offerFor(const Subject& subject);

    void layOut(const Offer& offer);
    void addCodes(float top);
    void addSideButton(std::string_view picture, std::function<void()> onTap);
    void onClickUse();
    void onClickCancel();
    void onClickSell();
    void onClickCode();
    void makeCode();
    void use(Item* what);
    void refreshOwner();

    Ref<Item> item;
    WeakRef<Node> owner;
    std::function<void()> then;
    std::string place;
    int accessoryTag = 0;
    bool isUsedAtOnce = false;
    bool costsDiamonds = false;  // too few of the item are there
};
