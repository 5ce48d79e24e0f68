#pragma once

#include "Classes/Common/Story/SpeechPopup.h"

#include <concepts>
#include <deque>
#include <functional>
#include <map>
#include <string>
#include <vector>

// Tells a story over a hub, moment after moment: what people say, which the player taps through, and what
// happens in between. Nothing else takes touches until it is over; then it goes by itself.
//
//     hub->add(StoryPlayer::create({ground("beach1.jpg"), says("zezadScenario5_", 1, {4, 6, 17}),
//                                   shakes(2, 20), says("zezadScenario5_", 4, {0, 0, 2}), leaveForSea}),
//              {.z = StoryPlayer::z});
//
// Moments.h has what moments there are.
class StoryPlayer : public Layer {
public:
    static constexpr int z = 1000;  // windows that open later lie in front of it

    // Does something, and calls goOn() at once or when it is over. The last one may open another screen
    // instead.
    struct Moment {
        template<class F>
        requires std::invocable<F&, StoryPlayer&> Moment(F action, int mark = 0) :
            tell(std::move(action)),
            mark(mark) {}
        void operator()(StoryPlayer& story) const { tell(story); }

        std::function<void(StoryPlayer&)> tell;
        int mark;  // a story that was left here begins after it
    };
    using Moments = std::vector<Moment>;

    static StoryPlayer* create(Moments moments, int fromMark = 0) {
        return make<StoryPlayer>(std::move(moments), fromMark);
    }
    bool init(Moments moments, int fromMark = 0);

    void goOn();
    void insert(Moments moments);  // they come before all others
    int nextMark() const { return moments.empty() ? 0 : moments.front().mark; }
    void say(std::vector<SpeechLine> lines);  // and goes on
    void rest(double seconds);  // and goes on, when nothing lies in front that the player has yet to read
    void setSkippable(bool on) { isSkippable = on; }  // a button leads to the last moment

    // A layer of the moment's own, in front of all that was opened before it.
    Layer* openStage();

    // --- the scene: pictures by name, behind the lines
    Node* show(const std::string& name, Node* picture, const Place& place);  // in place of the one before
    Node* find(const std::string& name) const;                               // null when there is none
    void hide(const std::string& name, double seconds = 0);
    void clear();
    Node* whole() const;  // all of it; the hub as long as there is nothing

protected:
    void onEnter() override;
    void onLeave() override;
    virtual void skip();

    Ref<Layer> stage;  // null between moments

private:
    void closeStage();
    void showLine();
    void onClickScreen();

    std::deque<Moment> moments;
    bool isWaiting = true;  // for its scene to run
    bool isSkippable = false;

    Ref<Node> scene;
    std::map<std::string, Ref<Node>> pictures;

    std::vector<SpeechLine> lines;
    size_t line = 0;
    Ref<SpeechPopup> speech;
    bool isTapLocked = false;  // for a while after each tap, so that nobody skips a line by tapping twice
};

// Lays a story that its area has registered over a hub. False when there is none.
bool tellOver(Layer* hub, std::string_view story);
