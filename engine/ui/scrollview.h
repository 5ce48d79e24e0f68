#pragma once

#include "engine/scene/layer.h"

#include <functional>

enum class Scroll { Vertical, Horizontal, Both };

// A window onto something larger, which the player drags: a long text, a grid of goods, a picture.
//     add(ScrollView::create({450, 125}, Label::create(story, {.box = {450, 0}})), {.at = {20, 90}});
//
// The offset tells where the lower left corner of what scrolls lies in the view. So a vertical list that
// shows its first row has its lowest offset; a horizontal one that shows its first column, its highest.
class ScrollView : public Layer {
public:
    // What scrolls may be any node: its size is what can be scrolled over. None: an empty one.
    static ScrollView* create(Size view, Node* content = nullptr, Scroll direction = Scroll::Vertical) {
        return make<ScrollView>(view, content, direction);
    }
    bool init(Size view, Node* content, Scroll direction);

    Node* content() const { return inner; }  // what is added to it scrolls
    void setInnerSize(Size size);            // of the content; what is in view stays there
    void setInset(float space);              // free space before the content's start and after its end
    Scroll getDirection() const { return direction; }

    Point getOffset() const { return inner->getPosition(); }
    void setOffset(Point to, double seconds = 0);  // no further than the ends
    Point lowestOffset() const;
    Point highestOffset() const;
    void toStart(double seconds = 0) { setOffset(start(), seconds); }
    void toEnd(double seconds = 0) { setOffset({lowestOffset().x, highestOffset().y}, seconds); }
    void reveal(Rect part, double seconds = 0);  // of the content: brings it into full view
    void stopThrow() { speed = {}; }

    std::function<void()> onScroll;  // the offset has changed

    // The list that a node lies in, or null.
    static ScrollView* around(const Node& node);

    bool onTouchBegan(const Touch& touch) override;
    void onTouchMoved(const Touch& touch) override;
    void onTouchEnded(const Touch& touch) override;
    void onTouchCancelled(const Touch& touch) override;
    void setContentSize(Size view) override;
    void visit(Renderer& renderer, const Affine& parentToScreen, Tint tint) override;
    void leave() override;

protected:
    virtual void onScrolled();       // extend to follow
    virtual void onTapped(Point) {}  // a place in the content

private:
    template<class Change> void resize(Change change);
    Point start() const { return {highestOffset().x, lowestOffset().y}; }
    Point nearest(Point offset) const;
    void place(Point offset);
    void drag(Point by);
    void glide(double seconds);

    Ref<Node> inner;
    Scroll direction = Scroll::Vertical;
    float inset = 0;
    bool held = false;     // by a finger
    bool dragged = false;  // by the finger that is on it, or was last
    Point moved;           // by the finger since the last frame
    Point speed;           // of the throw, in units a second
    Timer gliding = 0;
};

// Whether a touch at a place on the screen can reach the node: it is to be seen there, and each list that it
// lies in takes touches and shows the place.
bool isTouchable(const Node& node, Point onScreen);
