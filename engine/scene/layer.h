#pragma once

#include "engine/scene/node.h"

// One finger on the screen. Places are in design units from the lower left corner.
struct Touch {
    Point at;      // now
    Point before;  // at the last event
    Point start;   // where it came down
    Point view;    // `at` as the platform told it: pixels from the upper left corner

    Point moved() const { return at - before; }
    bool isDrag() const { return (at - start).length() > 10; }
};

// Takes touches and the back key while switched on. Lower priority numbers are asked first; among equals,
// what is in front. Who claims a touch at its begin gets it to its end, and nobody else does.
class TouchListener {
public:
    virtual ~TouchListener() = default;

    virtual bool onTouchBegan(const Touch&) { return false; }  // true claims it
    virtual void onTouchMoved(const Touch&) {}
    virtual void onTouchEnded(const Touch&) {}
    virtual void onTouchCancelled(const Touch& touch) { onTouchEnded(touch); }
    virtual void onBackKey() {}

    virtual void setTouchEnabled(bool on) { touchEnabled = on; }
    bool isTouchEnabled() const { return touchEnabled; }
    void setBackKeyEnabled(bool on) { backKeyEnabled = on; }
    bool isBackKeyEnabled() const { return backKeyEnabled; }
    void setTouchPriority(int priority) { touchPriority = priority; }
    int getTouchPriority() const { return touchPriority; }

private:
    int touchPriority = 0;
    bool touchEnabled = false;
    bool backKeyEnabled = false;
};

// A node that can take touches and the back key: screens, windows, menus, lists. It has the size of the
// screen unless told otherwise, is placed by its lower left corner and scales about its middle.
class Layer : public Node, public TouchListener {
public:
    static Layer* create() { return make<Layer>(); }
    bool init();

    // A window: while it is open, nothing else in its scene takes touches or the back key, but what comes in
    // front of it later. The switches of the others stay as they are.
    void setModal(bool on);
    bool isModal() const { return modalSince > 0; }

    // A window that is closing: neither it nor anything in it takes touches any more.
    void setDeaf(bool on) { deaf = on; }

    void enter() override;

private:
    friend class Director;
    unsigned entered = 0, modalSince = 0;  // counted together: which came first
    bool deaf = false;
};

// A layer filled with a colour.
class ColorLayer : public Layer {
public:
    static ColorLayer* create(Color color, Size size = {}) { return make<ColorLayer>(color, size); }
    bool init(Color color, Size size = {});  // no size: the whole screen

protected:
    void draw(Renderer& renderer, const Affine& toScreen, Color shade) override;
};

// A layer that runs from one colour to another.
class GradientLayer : public Layer {
public:
    static GradientLayer* create(Color from, Color to, Point direction = {0, -1}, Size size = {}) {
        return make<GradientLayer>(from, to, direction, size);
    }
    bool init(Color from, Color to, Point direction, Size size);

protected:
    void draw(Renderer& renderer, const Affine& toScreen, Color shade) override;

private:
    Color from, to;
    Point direction;
};
