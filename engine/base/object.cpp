#include "engine/base/object.h"

static std::vector<Ref<Object>>& kept() {
    static auto& objects = *new std::vector<Ref<Object>>;
    return objects;
}

void keepForFrame(Object* object) { kept().emplace_back(object); }

void endFrameObjects() {
    // What goes may keep others: those live one frame longer.
    std::vector<Ref<Object>> done;
    done.swap(kept());
}
