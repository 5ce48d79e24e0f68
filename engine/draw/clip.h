#pragma once

#include "engine/draw/renderer.h"
#include "engine/scene/node.h"

// While it lives, what is drawn is cut to a rectangle of the node with the transform `toScreen`, however that
// is scaled or turned.
class Clip {
public:
    Clip(Renderer& renderer, const Affine& toScreen, Rect inside);
    ~Clip();
    Clip(const Clip&) = delete;

private:
    Renderer& renderer;
    bool isUpright;
};

// Cuts its children to its own rectangle.
class ClipNode : public Node {
public:
    static ClipNode* create(Size size = {}) { return make<ClipNode>(size); }
    bool init(Size size);

    void visit(Renderer& renderer, const Affine& parentToScreen, Tint tint) override;
};

// Shows its children only where another node would be seen. That shape lies in this node as a child would,
// and may move by its own actions.
class MaskNode : public Node {
public:
    static MaskNode* create(Node* shape = nullptr) { return make<MaskNode>(shape); }
    bool init(Node* shape);

    void setShape(Node* to);
    Node* getShape() const { return shape; }
    void setAlphaThreshold(float to) { alphaThreshold = to; }  // 0: a picture masks with its whole rectangle

    void visit(Renderer& renderer, const Affine& parentToScreen, Tint tint) override;
    void enter() override;
    void leave() override;

private:
    Ref<Node> shape;
    float alphaThreshold = 0;
};
