#include "engine/ui/menu.h"

#include "engine/scene/scene.h"
#include "engine/ui/scrollview.h"

#include <algorithm>

// --- items ------------------------------------------------------------------------------------------------

MenuItem* MenuItem::area(Size size, OnTap onTap) {
    MenuItem* item = of(nullptr, std::move(onTap));
    item->setContentSize(size);
    return item;
}

bool MenuItem::init(Node* picture, OnTap tap) {
    onTap = std::move(tap);
    setAnchor({0.5f, 0.5f});
    setCascade(true, true);
    setPicture(picture);
    return true;
}

void MenuItem::setPicture(Node* picture) {
    constexpr Size missing{60, 60};  // can be tapped all the same
    replace(usual, picture);
    if (!picture) return;
    Size size{picture->width() * std::abs(picture->getScaleX()),
              picture->height() * std::abs(picture->getScaleY())};
    setContentSize(size == Size{} ? missing : size);
}
void MenuItem::setDisabledPicture(Node* picture) { replace(whileDisabled, picture); }

void MenuItem::replace(Ref<Node>& picture, Node* by) {
    Ref<Node> before = std::exchange(picture, by);
    if (before && before != usual && before != whileDisabled) before->remove();
    if (by && by->getParent() != this) {
        by->setAnchor({0.5f, 0.5f});
        by->setPositionIsAnchor(true);
        by->setPosition(getContentSize().middle());
        by->setCascade(true, true);
        std::vector<Ref<Node>> onIt = children();
        add(by);
        for (auto& node : onIt)
            if (node->getZ() == 0) node->setZ(0);  // stays in front
    }
    showPicture();
}

void MenuItem::showPicture() {
    Node* shown = usual;
    if (!enabled && whileDisabled) shown = whileDisabled;
    for (Node* picture : {usual.get(), whileDisabled.get()})
        if (picture) picture->setVisible(picture == shown);
}

void MenuItem::setContentSize(Size to) {
    Node::setContentSize(to);
    for (Node* picture : {usual.get(), whileDisabled.get()})
        if (picture) picture->setPosition(to.middle());
}

void MenuItem::setEnabled(bool on) {
    enabled = on;
    showPicture();
}

void MenuItem::press(bool on) {
    if (pressed == on) return;
    pressed = on;
    if (on) onPressed();
    else onReleased();
}

void MenuItem::fire() {
    Ref<MenuItem> self(this);  // its tap may close the window
    if (enabled && onTap) onFired();
}

void MenuItem::onPressed() {}
void MenuItem::onReleased() {}
void MenuItem::onFired() {
    if (OnTap now = onTap) now(this);
}

bool MenuItem::takesTap(Point onScreen) const { return enabled && onTap && isTouchable(*this, onScreen); }

bool MenuToggle::init(Node* off, Node* whenOn, OnTap tap) {
    pictures[0] = off;
    pictures[1] = whenOn;
    return MenuItem::init(off, std::move(tap));
}

void MenuToggle::setOn(bool to) {
    on = to;
    setPicture(pictures[on]);
}

void MenuToggle::onFired() {
    setOn(!on);
    MenuItem::onFired();
}

// --- the menu ---------------------------------------------------------------------------------------------

bool Menu::init() {
    if (!Layer::init()) return false;
    setCascade(true, true);
    setTouchPriority(priority);
    setTouchEnabled(true);
    return true;
}

std::vector<MenuItem*> Menu::items() const {
    std::vector<MenuItem*> found;
    for (auto& child : children())
        if (auto item = dynamic_cast<MenuItem*>(child.get())) found.push_back(item);
    return found;
}

bool Menu::hasPlaces() const {
    auto all = items();
    return all.size() < 2 ||
           std::any_of(all.begin(), all.end(), [](MenuItem* item) { return item->getPosition() != Point{}; });
}

void Menu::alignRow(float gap) {
    float length = -gap;
    for (MenuItem* item : items()) length += item->getBoundingBox().width + gap;
    float x = -length / 2;
    for (MenuItem* item : items()) {
        Rect box = item->getBoundingBox();
        item->setPosition(item->getPosition() + Point{x - box.x, -box.middle().y});
        x += box.width + gap;
    }
}

void Menu::alignColumn(float gap) {
    float length = -gap;
    for (MenuItem* item : items()) length += item->getBoundingBox().height + gap;
    float y = length / 2;
    for (MenuItem* item : items()) {
        Rect box = item->getBoundingBox();
        item->setPosition(item->getPosition() + Point{-box.middle().x, y - box.top()});
        y -= box.height + gap;
    }
}

bool Menu::onTouchBegan(const Touch& touch) {
    auto all = items();
    auto hit =
        std::find_if(all.rbegin(), all.rend(), [&](MenuItem* item) { return item->takesTap(touch.at); });
    if (!enabled || hit == all.rend()) return false;
    if (auto list = ScrollView::around(*this)) list->stopThrow();
    touched = *hit;
    touched->press(true);
    return true;
}

void Menu::onTouchMoved(const Touch& touch) {
    auto list = ScrollView::around(*this);
    if (list && touch.isDrag()) return Director::get().handTouchTo(list);
    if (Ref<MenuItem> item = touched) item->press(item->takesTap(touch.at));
}

void Menu::onTouchEnded(const Touch& touch) {
    Ref<MenuItem> item = std::exchange(touched, nullptr);
    if (!item) return;
    bool dragged = touch.isDrag() && ScrollView::around(*this);
    bool fires = !dragged && enabled && item->takesTap(touch.at);
    item->press(false);
    if (fires) item->fire();
}

void Menu::onTouchCancelled(const Touch&) {
    if (Ref<MenuItem> item = std::exchange(touched, nullptr)) item->press(false);
}

void Menu::leave() {
    Layer::leave();
    onTouchCancelled({});
}
