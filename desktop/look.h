#pragma once

#include "engine/scene/node.h"

#include <functional>
#include <string>
#include <vector>

// What a person sees of the running scene, read from the scene itself.
namespace look {

struct Text {
    std::string text;
    Rect letters;  // on the screen, in design units
    Rect seen;     // what lists and the screen's edges leave of them
    const Node* node;
};

std::vector<Text> texts();  // from the back to the front
std::string describe();     // each text with its place, a line each

// Calls back for every node that is to be seen, from the back to the front, with the part of the screen that
// its lists leave to it.
void each(const std::function<void(const Node& node, Rect window)>& callback);

Rect place(const Node& node);  // on the screen

// The nearest of a kind that a node lies in, or null.
template<class T> const T* above(const Node& node) {
    for (const Node* up = node.getParent(); up; up = up->getParent())
        if (auto found = dynamic_cast<const T*>(up)) return found;
    return nullptr;
}

// Texts that leave the screen, their button or their own box; and those that lie over each other. Moving ones
// and those that a window covers are left out. Each is a line that says which and where.
std::vector<std::string> outside();
std::vector<std::string> overlaps();

}  // namespace look
