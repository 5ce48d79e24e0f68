#pragma once

#include "Classes/Common/Story/Moments.h"
#include "Classes/Tutorial/Controls.h"

// Plays a step of the tutorial on the hub where it begins. Between the lines a hand points at what the player
// is to press next, and nothing else can be pressed.
class TutorialLayer : public StoryPlayer {
public:
    static TutorialLayer* create(Moments moments, bool canSkip) {
        return make<TutorialLayer>(std::move(moments), canSkip);
    }
    bool init(Moments moments, bool canSkip);

protected:
    void skip() override;  // asks first
};

// The hand points at a button as soon as it is there. A tap presses it, or does what is said here in its
// place. When the button never comes, the story goes on without it.
using Press = std::function<void(MenuItem* button)>;
Moment press(
    Control button, Press effect = [](MenuItem* button) { button->fire(); });

// The hand points at a bare place.
Moment touch(Point at, Moment effect);
