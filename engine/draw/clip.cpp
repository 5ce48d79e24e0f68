#include "engine/draw/clip.h"

Clip::Clip(Renderer& on, const Affine& toScreen, Rect inside) :
    renderer(on),
    isUpright(toScreen.b == 0 && toScreen.c == 0) {
    if (isUpright) {
        renderer.pushClip(toScreen.bounds(inside));
        return;
    }
    renderer.beginMask();
    renderer.quad(nullptr, toScreen, inside, {}, white);
    renderer.useMask();
}

Clip::~Clip() { isUpright ? renderer.popClip() : renderer.endMask(); }

bool ClipNode::init(Size size) {
    setContentSize(size);
    return true;
}

void ClipNode::visit(Renderer& renderer, const Affine& parentToScreen, Tint tint) {
    if (!isVisible()) return;
    Affine here = parentToScreen * toParent();
    Clip clip(renderer, here, {0, 0, width(), height()});
    drawWithChildren(renderer, here, tint);
}

bool MaskNode::init(Node* first) {
    setShape(first);
    return true;
}

void MaskNode::setShape(Node* to) {
    if (shape && isRunning()) shape->leave();
    if (shape) keepForFrame(shape);  // it may be what asks for another
    shape = to;
    if (shape && isRunning()) shape->enter();
}

void MaskNode::enter() {
    Node::enter();
    if (shape) shape->enter();
}

void MaskNode::leave() {
    if (shape) shape->leave();
    Node::leave();
}

void MaskNode::visit(Renderer& renderer, const Affine& parentToScreen, Tint tint) {
    if (!isVisible()) return;
    Affine here = parentToScreen * toParent();
    renderer.beginMask(false, alphaThreshold);
    if (shape) shape->visit(renderer, here, {});
    renderer.useMask();
    drawWithChildren(renderer, here, tint);
    renderer.endMask();
}
