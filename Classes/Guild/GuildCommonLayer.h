#pragma once

#include "Classes/Common/AnimatedLabel.h"
#include "Classes/Common/Popup.h"

// What the windows of the guild's hall stand on: the ground at the right, with a title and a way out, the
// guild's bar above, and at the left somebody who speaks.
class GuildCommonLayer : public Popup {
protected:
    // A title's picture; null: none. And the key of what is said at first.
    bool setUp(const char* title, const char* comment);
    void say(std::string_view text);
    // Opens another of the hall's windows. While it speaks, this one is silent.
    void openAbove(Popup* window, std::function<void()> closed = {});
    void addCorner(const char* frame, std::function<void()> onTap);  // a button at the upper left

    Ref<Sprite> ground;

private:
    Ref<AnimatedLabel> speech;
    const char* comment = nullptr;
};

// The guild's hall.
class GuildMenuLayer : public GuildCommonLayer {
public:
    static GuildMenuLayer* create() { return make<GuildMenuLayer>(); }
    bool init();
};
