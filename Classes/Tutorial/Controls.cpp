#include "Classes/Tutorial/Controls.h"

#include "Classes/Common/Pictures/DragonPictures.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/World/Hub.h"
#include "engine/draw/label.h"
#include "engine/draw/sprite.h"
#include "engine/scene/scene.h"

namespace {

using Test = std::function<bool(const Node& node)>;

// The button in front on which there is something of the kind.
void search(Node& node, const Test& test, MenuItem* around, MenuItem*& found) {
    if (!node.isVisible()) return;
    if (auto item = dynamic_cast<MenuItem*>(&node)) around = item;
    if (around && test(node)) found = around;
    for (auto& kid : node.children()) search(*kid, test, around, found);
}

MenuItem* find(const Test& test) {
    MenuItem* found = nullptr;
    search(*Director::get().running(), test, nullptr, found);
    return found;
}

bool shows(const Node& node, const Frame& frame) {
    auto sprite = dynamic_cast<const Sprite*>(&node);
    return sprite && sprite->getTexture() == frame.texture && sprite->getFrame().rect == frame.rect;
}

MenuItem* findPicture(const std::string& name) {
    const Frame* frame = sheets::find(name);
    return frame ? find([frame](const Node& node) { return shows(node, *frame); }) : nullptr;
}

}  // namespace

bool isCovered(const MenuItem* button, const Layer* story) {
    const Layer* window = Director::get().frontWindow();
    const Node* around = button;
    while (around && around != window) around = around->getParent();
    return window && window != story && !around;
}

Control pictured(std::string frame) {
    return [frame = std::move(frame)] { return findPicture(frame); };
}

Control written(std::string key) {
    return [key = std::move(key)] {
        return find([words = text(key)](const Node& node) {
            auto label = dynamic_cast<const Label*>(&node);
            return label && label->getText() == words;
        });
    };
}

Control hotSpot(int tag) {
    return [tag] {
        return find([tag](const Node& node) {
            return node.getTag() == tag && node.getParent()->getTag() == Hub::hotSpotsTag;
        });
    };
}

static std::string pictureOf(const Item& item) {
    bool isDragonEgg = item.getItemType() == ItemType::Egg && Dragon::getDragon(item.getNo());
    return isDragonEgg ? getEggPicture(item.getNo()) : "item/medium/" + item.getPhotoUrl();
}

Control inBag(int no) {
    return [no] {
        Item* item = Item::getItemByNo(no);
        return item ? findPicture(pictureOf(*item)) : nullptr;
    };
}

Control firstInBag(ItemType kind) {
    return [kind] {
        Item::List held = Item::getUserItem(kind);
        return held.empty() ? nullptr : findPicture(pictureOf(*held.front()));
    };
}
