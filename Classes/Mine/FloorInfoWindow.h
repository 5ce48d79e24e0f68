#pragma once

#include "Classes/Mine/MineFloor.h"
#include "engine/draw/label.h"
#include "engine/draw/sprite.h"

#include <functional>

// The panel beside a floor: how it stands, what the player has done for it, and a button to do more. What it
// shows fits what goes on on the floor, which must outlive it.
class FloorInfoWindow : public Sprite {
public:
    static FloorInfoWindow* create(mine::FloorDetail& floor, std::function<void()> onTap);

    virtual void reflesh() {}  // the floor has changed, but not what goes on there

protected:
    struct Look {
        std::string title;
        const char *button, *caption;
    };
    bool setUp(mine::FloorDetail& of, const Look& look, std::function<void()> onTap);
    Label* addValue(const char* picture, const char* caption, float y, Color color);

    mine::FloorDetail* floor = nullptr;

    static constexpr Color brown{112, 19, 12}, cyan{0, 255, 255};
};
