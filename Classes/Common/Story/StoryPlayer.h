#pragma once

#include "Classes/Common/Story/SpeechPopup.h"

#include <functional>
#include <string>
#include <vector>

// Tells a story over a hub, moment after moment: what people say, which the player taps through, and what
// happens in between. Nothing else takes touches until it is over; then it goes by itself.
//
//     hub->add(StoryPlayer::create({says("zezadScenario5_", 1, {4, 6, 17}), thunder,
//                                   says("zezadScenario5_", 4, {0, 0, 2}), leaveForSea}),
//              {.z = StoryPlayer::z});
class StoryPlayer : public Layer {
public:
    static constexpr int z = 1000;  // windows that open later lie in front of it

    // Does something, and calls goOn() when it is over. The last one may open another screen instead.
    using Moment = std::function<void(StoryPlayer& story)>;
    using Moments = std::vector<Moment>;

    static StoryPlayer* create(Moments moments) { return make<StoryPlayer>(std::move(moments)); }
    bool init(Moments moments);

    void goOn();
    void say(std::vector<SpeechLine> lines);  // and goes on

    // A layer of the moment's own, in front of all that was opened before it.
    virtual Layer* openStage();

protected:
    void onEnter() override;
    void onLeave() override;

private:
    void closeStage();
    void showLine();
    void onClickScreen();

    Moments moments;
    size_t next = 0;
    bool isWaiting = true;  // for its scene to run

    std::vector<SpeechLine> lines;
    size_t line = 0;
    Ref<Layer> stage;
    Ref<SpeechPopup> speech;
    bool isTapLocked = false;  // for a while after each tap, so that nobody skips a line by tapping twice
};

// What is said: texts with consecutive numbers, each by the speaker in its place, or numbered one by one. A
// text may have a place for the player's name.
StoryPlayer::Moment says(std::string keys, int first, std::vector<int> speakers);
struct Saying {
    int speaker, text;
};
StoryPlayer::Moment says(std::string keys, std::vector<Saying> lines);

StoryPlayer::Moment then(std::function<void()> action);  // takes no time
