#pragma once

#include "engine/base/geometry.h"
#include "engine/base/object.h"
#include "engine/scene/action.h"

#include <string>

class Renderer;
class Scene;

// Where and how a child is added; what is not named stays as the child has it.
struct Place {
    static constexpr float keep = NAN;

    Point at{keep, keep};
    Point anchor{keep, keep};
    int z = 0;
    int tag = -1;
    float scale = keep;
    float rotation = keep;
    int opacity = -1;
};

// Colour and opacity that a node takes over from those above it.
struct Tint {
    Color color = white;  // its alpha is the opacity

    Color over(Color own) const;
};

// Anything that has a place in the picture. Holds its children, carries out actions and timers while its
// scene runs, and draws itself before its children with z 0 and more, after those below 0.
class Node : public Object {
public:
    static Node* create() { return make<Node>(); }
    bool init() { return true; }
    Node();
    ~Node() override;

    // --- children -----------------------------------------------------------------------------------
    // Returns the child with its own type. Adding "no picture" does nothing and returns null.
    template<class T> T* add(T* child, const Place& place = {}) {
        if (child) attach(child, place);
        return child;
    }
    void remove();  // from its parent, with all it runs
    void removeChildren();
    Node* child(int tag) const;  // the earliest with that tag, or null
    template<class T> T* child(int tag) const { return dynamic_cast<T*>(child(tag)); }
    const std::vector<Ref<Node>>& children() const { return kids; }  // by z, then by age
    Node* getParent() const { return parent; }
    Scene* getScene() const;
    void setZ(int value);  // comes in front of the others with the same z
    int getZ() const { return z; }
    void setTag(int value) { tag = value; }
    int getTag() const { return tag; }

    // --- place and form -----------------------------------------------------------------------------
    virtual void setPosition(Point to);
    Point getPosition() const { return position; }
    void setX(float x) { setPosition({x, position.y}); }
    void setY(float y) { setPosition({position.x, y}); }
    virtual void setScale(float x, float y);
    void setScale(float both) { setScale(both, both); }
    void setScaleX(float x) { setScale(x, scaleY); }
    void setScaleY(float y) { setScale(scaleX, y); }
    float getScale() const { return scaleX; }
    float getScaleX() const { return scaleX; }
    float getScaleY() const { return scaleY; }
    void setRotation(float degrees);  // clockwise
    float getRotation() const { return rotation; }
    void setSkew(float x, float y);  // degrees
    void setTurn(float degrees);     // about the vertical axis, seen flat: at 90 nothing is left to see
    void setAnchor(Point fraction);  // of the size; (0.5, 0.5) is the middle
    Point getAnchor() const { return anchor; }
    // The anchor is always what scaling and turning leave in place. Only where this is on (as it is but
    // for layers) the position tells where the anchor lies; otherwise, where the lower left corner lies.
    void setPositionIsAnchor(bool on);
    bool isPositionAnchor() const { return positionIsAnchor; }
    virtual void setContentSize(Size to);
    Size getContentSize() const { return size; }
    float width() const { return size.width; }
    float height() const { return size.height; }
    Rect getBoundingBox() const;  // in the parent

    const Affine& toParent() const;
    Affine toScreen() const;  // to design units of the screen
    Point toScreen(Point inside) const { return toScreen() * inside; }
    Point fromScreen(Point onScreen) const { return toScreen().inverse() * onScreen; }
    bool covers(Point onScreen) const;  // with its rectangle; nothing when it is flattened

    // --- look ---------------------------------------------------------------------------------------
    virtual void setVisible(bool on) { visible = on; }
    bool isVisible() const { return visible; }
    bool isShown() const;  // with everything above it
    virtual void setColor(Color to) { color = {to.r, to.g, to.b, color.a}; }
    Color getColor() const { return color; }
    virtual void setOpacity(int to);  // 0 to 255
    int getOpacity() const { return color.a; }
    void setCascade(bool colorToo, bool opacityToo) { cascadeColor = colorToo, cascadeOpacity = opacityToo; }
    void setCascadeOpacity(bool on) { cascadeOpacity = on; }
    bool isCascadingOpacity() const { return cascadeOpacity; }

    // --- actions and timers: wait until the node's scene runs ---------------------------------------
    // Returns the action, for stop(); it is gone once it has ended.
    const Action* run(ActionPtr action, int actionTag = -1);
    void stop(const Action* action);
    void stopActions();
    void stopActions(int actionTag);
    bool isRunningActions() const;
    bool isComingToAnEnd() const;  // an action or timer of its own will end by itself

    using Timer = int;
    static constexpr int forEver = -1;
    Timer every(double seconds, std::function<void()> callback, double delay = -1, int times = forEver);
    Timer once(double seconds, std::function<void()> callback) {
        return every(seconds, std::move(callback), seconds, 1);
    }
    Timer eachFrame(std::function<void(double)> callback);
    void cancel(Timer timer);
    void cancelTimers();

    void pause();  // its own actions and timers, not those of its children
    void resume();

    bool isRunning() const { return running; }

protected:
    virtual void onEnter() {}  // its scene runs: also again after a scene above was popped
    virtual void onLeave() {}
    virtual void draw(Renderer& renderer, const Affine& toScreen, Color shade);

public:
    // --- for the engine -----------------------------------------------------------------------------
    virtual void visit(Renderer& renderer, const Affine& parentToScreen, Tint tint);
    virtual void enter();
    virtual void leave();
    void step(double seconds);

protected:
    void drawWithChildren(Renderer& renderer, const Affine& toScreen, Tint tint);

private:
    struct Work;

    void attach(Node* child, const Place& place);
    void insert(Ref<Node> child);
    void detach(Node* child);
    Work& work();
    Timer startTimer(ActionPtr timer);
    void changed() { transformOld = true; }

    std::vector<Ref<Node>> kids;
    Node* parent = nullptr;
    std::unique_ptr<Work> jobs;  // actions and timers; most nodes have none
    mutable Affine transform;
    Point position;
    Point anchor;
    Size size;
    float scaleX = 1, scaleY = 1, rotation = 0, skewX = 0, skewY = 0, turn = 0;
    int z = 0;
    int tag = -1;
    Color color = white;
    mutable bool transformOld = false;
    bool positionIsAnchor = true;
    bool visible = true;
    bool cascadeColor = false, cascadeOpacity = false;
    bool running = false;
    bool paused = false;
};
