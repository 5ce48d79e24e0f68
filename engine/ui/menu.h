#pragma once

#include "engine/scene/layer.h"

#include <concepts>
#include <functional>

class MenuItem;

// What a tap on an item does. May ask for the item: [this](MenuItem* item) { open(item->getTag()); }
class OnTap {
public:
    OnTap() = default;
    OnTap(std::nullptr_t) {}
    template<class F>
    requires(std::invocable<F> || std::invocable<F, MenuItem*>) OnTap(F function) {
        if constexpr (std::invocable<F, MenuItem*>) call = std::move(function);
        else if (std::function<void()> plain = std::move(function)) call = [plain](auto) { plain(); };
    }

    explicit operator bool() const { return static_cast<bool>(call); }
    void operator()(MenuItem* item) const { call(item); }

private:
    std::function<void(MenuItem*)> call;
};

// Something to tap: a picture, a text or a bare area. Lies in a Menu, and takes the size of its picture.
// Subclasses extend the reactions, and call those of this class too.
class MenuItem : public Node {
public:
    static MenuItem* of(Node* picture, OnTap onTap = {}) { return make<MenuItem>(picture, std::move(onTap)); }
    static MenuItem* area(Size size, OnTap onTap = {});  // nothing to see: a hot spot
    bool init(Node* picture, OnTap onTap);

    // Pictures that are missing (null) leave the item with its usual one. What was added to the item stays in
    // front of them.
    void setPicture(Node* picture);
    void setDisabledPicture(Node* picture);
    Node* getPicture() const { return usual; }

    void setOnTap(OnTap to) { onTap = std::move(to); }
    void setEnabled(bool on);
    bool isEnabled() const { return enabled; }
    bool isPressed() const { return pressed; }
    void fire();  // as if tapped, unless it is disabled

    void setContentSize(Size to) override;

protected:
    virtual void onPressed();   // the finger is on it
    virtual void onReleased();  // lifted, or moved off it
    virtual void onFired();     // lifted on it

private:
    friend class Menu;
    bool takesTap(Point onScreen) const;
    void press(bool on);
    void replace(Ref<Node>& picture, Node* by);
    void showPicture();

    Ref<Node> usual, whileDisabled;
    OnTap onTap;
    bool enabled = true;
    bool pressed = false;
};

// An item with two states, each with its picture. Has changed its state before its tap is told.
class MenuToggle : public MenuItem {
public:
    static MenuToggle* of(Node* off, Node* on, OnTap onTap = {}) {
        return make<MenuToggle>(off, on, std::move(onTap));
    }
    bool init(Node* off, Node* on, OnTap onTap);

    void setOn(bool to);
    bool isOn() const { return on; }

protected:
    void onFired() override;

private:
    Ref<Node> pictures[2];
    bool on = false;
};

// Holds items and takes the touches for them: the one in front is pressed, and fires when the finger lifts on
// it. In a list, a finger that moves on drags the list instead.
class Menu : public Layer {
public:
    static constexpr int priority = -128;

    // Items that were given no place stand in a row.
    template<class... Items> static Menu* of(Items*... items) {
        Menu* menu = make<Menu>();
        (menu->add(items), ...);
        if (!menu->hasPlaces()) menu->alignRow();
        return menu;
    }
    bool init();

    // Sets the items side by side, or below each other, with the menu's own place in their middle.
    void alignRow(float gap = 10);
    void alignColumn(float gap = 10);

    void setEnabled(bool on) { enabled = on; }  // apart from the touch switch, which windows use
    bool isEnabled() const { return enabled; }

    bool onTouchBegan(const Touch& touch) override;
    void onTouchMoved(const Touch& touch) override;
    void onTouchEnded(const Touch& touch) override;
    void onTouchCancelled(const Touch& touch) override;
    void leave() override;

private:
    std::vector<MenuItem*> items() const;
    bool hasPlaces() const;

    Ref<MenuItem> touched;  // where the finger came down
    bool enabled = true;
};
