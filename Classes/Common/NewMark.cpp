#include "Classes/Common/NewMark.h"

#include "engine/draw/sprite.h"
#include "engine/files/settings.h"

static constexpr int markTag = 1000;

void addNewMark(Node* on, const std::string& key, Point at) {
    if (settings::get(key, 0))
        on->add(Sprite::frame("cave/new"), {.at = at, .z = 5, .tag = markTag, .scale = 1 / on->getScale()});
}

void clearNewMark(Node* on, const std::string& key) {
    if (settings::get(key, 0)) settings::set(key, 0);
    if (Node* mark = on->child(markTag)) mark->remove();
}
