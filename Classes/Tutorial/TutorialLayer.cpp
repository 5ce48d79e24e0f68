#include "Classes/Tutorial/TutorialLayer.h"

#include "Classes/Common/Alert.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Model/Player/TutorialManager.h"
#include "engine/base/events.h"
#include "engine/base/post.h"

#include <algorithm>

bool TutorialLayer::init(Moments moments, bool canSkip) {
    setSkippable(canSkip);
    return StoryPlayer::init(std::move(moments));
}

void TutorialLayer::skip() {
    Alert* alert = Alert::create("", text("tutorialSkip"));
    auto end = [this] {
        remove();
        TutorialManager::skipTutorial();
    };
    alert->setMenuItems(button("ok", end), cancelButton(alert));
    alert->show(stage);
}

// --- the hand ---------------------------------------------------------------------------------------------

// It points at the edge of what is there, so that its caption can be read: from below, or where there is no
// room from a side.
static void point(StoryPlayer& story, Rect target, std::function<void()> onTap) {
    constexpr float reach = 38, length = 76;
    constexpr Size finger{90, 90};
    Point at = target.middle();
    bool isBeside = target.y < length;
    Layer* stage = story.openStage();
    Sprite* ring = stage->add(Sprite::frame("added/ring"), {.at = at});
    ring->run(
        forever(together(sequence(scaleTo(0, 0.4f), scaleTo(1, 1)), sequence(fadeTo(0, 255), fadeOut(1)))));
    float side = target.x < length ? 1 : -1;
    Point away = isBeside ? Point{side, 0} : Point{0, -1};
    Point edge = isBeside ? Point{at.x + side * target.width / 2, at.y} : Point{at.x, target.y};
    Sprite* hand = stage->add(Sprite::frame("tutorial/hand"),
                              {.at = edge + away * reach, .rotation = isBeside ? -90 * side : 0});
    hand->run(forever(moveBy(1, away * 5), moveBy(1, away * -5)));
    stage->add(Menu::of(MenuItem::area(finger, std::move(onTap))), {.at = at});
}

namespace {

// Waits until a button lies still on the screen, and no other window is open. It won't come any more once
// nothing has been under way for a while.
class Search : public Node {
public:
    using Found = std::function<void(MenuItem* button, Point at)>;

    bool init(StoryPlayer* story, Control control, Found onFound) {
        eachFrame([=, this](double seconds) {
            constexpr double patience = 2, longestFrame = 0.1;  // a phone that halts isn't out of patience
            Ref<MenuItem> button = control();
            if (button && isCovered(button, story)) return;
            Point at = button ? button->toScreen(button->getContentSize().middle()) : nowhere;
            bool isSeen = Rect{{}, {}, story->width(), story->height()}.contains(at);
            if (button && !isSeen && at == before) events::tell("tutorial_out_of_sight");
            bool isStill = at == before && isSeen;
            before = at;
            waited = Errand::count() > 0 ? 0 : waited + std::min(seconds, longestFrame);
            if (isStill) {
                remove();
                onFound(button, at);
            } else if (waited > patience) {
                remove();
                story->goOn();
            }
        });
        return true;
    }

private:
    static constexpr Point nowhere{-1, -1};
    Point before = nowhere;
    double waited = 0;
};

}  // namespace

Moment press(Control control, Press effect) {
    return [control = std::move(control), effect = std::move(effect)](StoryPlayer& story) {
        story.add(make<Search>(&story, control, [&story, effect](MenuItem* button, Point at) {
            Size size = button->getContentSize();
            Rect target{at.x - size.width / 2, at.y - size.height / 2, size.width, size.height};
            point(story, target, [&story, effect, button = Ref<MenuItem>(button)] {
                if (button->isRunning()) effect(button);  // its window may have closed
                story.goOn();
            });
        }));
    };
}

Moment touch(Point at, Moment effect) {
    return [at, effect = std::move(effect)](StoryPlayer& story) {
        point(story, {at.x - 45, at.y - 30, 90, 60}, [&story, effect] {
            effect(story);
            story.goOn();
        });
    };
}
