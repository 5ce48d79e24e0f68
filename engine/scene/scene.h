#pragma once

#include "engine/draw/texture.h"
#include "engine/scene/layer.h"

// The root of what is on the screen. Windows raised by managers are shown on its first child.
class Scene : public Node {
public:
    static Scene* create() { return make<Scene>(); }
    template<class... Layers> static Scene* of(Layers*... layers) {
        Scene* scene = create();
        (scene->add(layers), ...);
        return scene;
    }
    bool init();
    Node* firstChild() const { return children().empty() ? nullptr : children().front().get(); }
};

// How one scene gives way to the next.
struct Transition {
    enum Kind { Cut, Fade, Sweep };  // Sweep goes round clockwise

    Kind kind = Cut;
    double seconds = 0;
    Color through = black;
};
inline Transition fade(double seconds, Color through = black) { return {Transition::Fade, seconds, through}; }
inline Transition sweep(double seconds) { return {Transition::Sweep, seconds}; }

// Runs the scenes: carries out the frame, hands on touches and keys, and fits the design to the screen.
class Director {
public:
    static constexpr Size designSize{800, 480};
    static Director& get();

    // --- scenes: the running scene is the new one from the call on; no touch is taken until the transition
    // has ended
    // Also those that the running one was pushed over.
    void replace(Scene* scene, Transition transition = {});
    void push(Scene* scene, Transition transition = {});
    void pop(Transition transition = {});
    Scene* running() const { return stack.empty() ? nullptr : stack.back().get(); }
    bool isChanging() const { return changing != Still; }
    int sceneCount() const { return static_cast<int>(stack.size()); }

    // --- the screen
    void setFrameSize(Size pixels) { frameSize = pixels; }
    Size getFrameSize() const { return frameSize; }
    void setStretched(bool on) { stretched = on; }  // off: the design keeps its form, with borders
    bool isStretched() const { return stretched; }
    Rect viewport() const;              // of the design, in pixels from the lower left corner
    Point toDesign(Point pixel) const;  // of a pixel counted from the upper left corner

    // --- called by the platform
    void frame(double seconds);     // moves the game on
    void draw(Renderer& renderer);  // the picture as it is now
    void touchBegan(Point pixel);
    void touchMoved(Point pixel);
    void touchEnded(Point pixel);
    void touchCancelled();
    void backKey();
    void pause() { paused = true; }
    void resume() { paused = false; }

    // Takes touches without being part of a scene. The listener takes itself out before it goes.
    void listen(TouchListener* listener) { listeners.push_back(listener); }
    void unlisten(TouchListener* listener);

    // Gives the touch that is under way to another layer: a list takes over what began on its button.
    void handTouchTo(Layer* layer);

    // Everything that takes touches now, first the one that is asked first.
    std::vector<TouchListener*> touchOrder() const;

    const Layer* frontWindow() const;  // that keeps them from what is behind it; null when none is open

    unsigned frameNumber() const { return frames; }

    // Nodes with actions or timers say so while they run; `place` is theirs to keep.
    void join(Node* node, int& place);
    void part(int& place);

private:
    void change(Ref<Scene> before, Transition how);
    void startChange();
    void endChange();
    void drawChange(Renderer& renderer);
    void moveTouch(Point pixel);
    bool claimerIsThere();
    static void gather(Node* node, std::vector<Layer*>& found);
    std::vector<TouchListener*> inDrawingOrder() const;

    std::vector<Ref<Scene>> stack;
    Ref<Scene> leaving;  // runs on while the transition shows it
    Transition transition;
    double transitionTime = 0;
    enum { Still, Asked, Running } changing = Still;
    std::vector<std::pair<Node*, int*>> busy;  // by age; null where one has left
    std::vector<TouchListener*> listeners;
    Touch touch;
    TouchListener* claimer = nullptr;
    WeakRef<Node> claimerNode;  // null for a listener outside the scene
    unsigned frames = 1;
    bool paused = false;
    bool stretched = true;
    Size frameSize = designSize;
};
