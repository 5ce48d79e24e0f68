#include "Classes/Common/Popup.h"
#include "Classes/Common/Screens.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "desktop/look.h"
#include "desktop/script.h"
#include "engine/base/text.h"
#include "engine/ui/editbox.h"
#include "engine/ui/keyboard.h"
#include "engine/ui/menu.h"
#include "tests/Proof/apart.h"
#include "tests/Proof/rounds.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <random>

namespace {

// Makes up what somebody does who taps whatever there is, and notes each step before it is done.
class RestlessPlayer {
public:
    // Sees many screens and windows for a moment, or stays long on a few screens.
    enum Kind { Visitor, Resident };

    RestlessPlayer(Kind kind, int round, Notes& notes) :
        stepsOnEach(kind == Visitor ? 8 : 150),
        dice(static_cast<unsigned>(round)),
        notes(notes) {
        std::vector<std::string> all = Screens::names(), windows = Screens::windowNames();
        if (kind == Visitor) all.insert(all.end(), windows.begin(), windows.end());
        // The gallery shows the kit, and the calculator wants a right answer.
        std::erase_if(
            all, [](auto& name) { return name.starts_with("Gallery") || name == "ColosseumCalculator"; });
        std::shuffle(all.begin(), all.end(), std::mt19937(1));
        const int rounds = 8;  // in which a visitor sees them all
        int screens = kind == Visitor ? (static_cast<int>(all.size()) + rounds - 1) / rounds : 3;
        for (int i = 0; i < screens; ++i)
            toOpen.push_back(all[static_cast<size_t>(round * screens + i) % all.size()]);
        trouble = format("trouble %d %d", round, round % 4 * 15);
        next = {format("luck %d", round), "experienced", trouble};
        if (round % 2) return;  // the others play during a feast and a war
        std::string news[] = {R"(event war {"announced":1,"lasts":36000})",
                              "event event 1",
                              "event xmasEvent 1",
                              "event raid 50",
                              "open Intro",
                              "wait 3"};
        next.insert(next.begin() + 1, std::begin(news), std::end(news));
    }

    std::string operator()() {
        std::string step = choose();
        notes.add(step);
        return step;
    }

private:
    static constexpr int mostToLeave = 250;

    int below(size_t limit) { return static_cast<int>(dice() % limit); }

    std::string choose() {
        if (!next.empty()) {
            std::string step = next.front();
            next.erase(next.begin());
            return step;
        }
        if (isOpening) {
            isOpening = false;
            opened = newest();
        }
        ++steps;
        if (steps <= stepsOnEach) return anything();
        if (opened && !hasLeft()) {
            if (steps < stepsOnEach + mostToLeave) return wayOut();
            return "see \"a way out of " + name + "\"";  // fails, and tells what is there
        }
        if (toOpen.empty()) return {};
        if (!Dragon::getVisibleDragon()) {  // signed out, or began anew
            next = {"open Intro", "wait 12", "dragon 3", trouble};
            return "trouble 0 0";
        }
        name = toOpen.back();
        toOpen.pop_back();
        steps = 0;
        isOpening = true;
        ends = exits();
        next = {"visit \"" + name + format("\" %d", Screens::has(name) ? below(4) : 0)};
        return "setting eggNo 3";  // one of the windows shows it
    }

    // The screen that was just opened, or the window in front; nothing when that has gone again already.
    WeakRef<Node> newest() const {
        Node* screen = Director::get().running();
        return Screens::has(name) ? screen : frontWindow(screen);
    }
    static Node* frontWindow(Node* node) {
        auto& kids = node->children();
        for (auto kid = kids.rbegin(); kid != kids.rend(); ++kid)
            if (Node* window = frontWindow(*kid)) return window;
        return dynamic_cast<Popup*>(node);
    }
    bool hasLeft() const {
        const Node* top = opened.get();
        while (top && top->getParent()) top = top->getParent();
        return top != Director::get().running() || exits() > ends;
    }
    static long exits() {
        auto asked = phone::asked();
        return std::count(asked.begin(), asked.end(), "exit");
    }

    std::string anything() {
        if (!phone::messageBox().empty()) return "back";
        if (!phone::webPage().empty()) return "page \"\"";
        if (!phone::openPurchase().empty()) {
            constexpr const char* answers[] = {"paid", "cancelled", "failed"};
            return std::string("store ") + answers[below(3)];
        }
        if (keyboard::target() && below(2)) {
            constexpr const char* texts[] = {"Mina", "7", "100000", "%s'\\\"--", "용 용\\n", "\\b\\b", "\\n"};
            return std::string("type \"") + texts[below(std::size(texts))] + "\"";
        }
        int kind = below(100);
        if (kind < 6) return "back";
        if (kind < 16) return format("wait 0.%d", 1 + below(9));
        if (kind < 20) return format("wait %d", 1 + below(5));
        if (kind < 27) return format("drag %d %d %d %d", below(800), below(480), below(800), below(480));
        if (kind < 28) {
            next = {"comeback"};
            return "leave";
        }
        std::vector<Point> places = buttons();
        if (kind < 36 || places.empty()) return format("tap %d %d", below(800), below(480));
        return tap(places[static_cast<size_t>(below(places.size()))]);
    }
    std::string tap(Point at) { return format("tap %.0f %.0f", at.x + below(5) - 2, at.y + below(5) - 2); }

    // As somebody looks for it: the back key, then one button after the other, first those in the upper right
    // corner.
    std::string wayOut() {
        std::vector<Point> places = buttons();
        int tries = steps - stepsOnEach;
        if (tries % 4 == 1 || tries % 24 > 20) return "back";  // now and then three times in a row
        if (tries % 4 == 2) return "wait 0.5";
        if (tries % 4 == 3 || places.empty()) return anything();
        std::ranges::sort(places, std::greater(), [](Point at) { return at.x + at.y; });
        return tap(places[static_cast<size_t>(tries / 4 - 1) % places.size()]);
    }

    static std::vector<Point> buttons() {
        std::vector<Point> found;
        auto order = Director::get().touchOrder();
        look::each([&](const Node& node, Rect window) {
            const Layer* taker = dynamic_cast<const EditBox*>(&node);
            if (dynamic_cast<const MenuItem*>(&node)) taker = look::above<Menu>(node);
            if (!taker || !std::count(order.begin(), order.end(), taker)) return;
            Rect seen = window.common(look::place(node));
            if (seen.width > 0 && seen.height > 0) found.push_back(seen.middle());
        });
        return found;
    }

    const int stepsOnEach;
    std::mt19937 dice;
    Notes& notes;
    std::vector<std::string> toOpen, next;
    std::string trouble, name;
    WeakRef<Node> opened;
    bool isOpening = false;
    int steps = 0;
    long ends = 0;
};

// What it says on failure can be played again: its notes are steps for `./play --script`.
void play(RestlessPlayer::Kind kind, int few, int after = 0) {
    Rounds rounds(few);
    for (int round = rounds.from; rounds.goOn(round); ++round)
        apart(format("round %d", round + after), [=](Notes& notes) {
            playSteps(RestlessPlayer(kind, round + after, notes), {.folder = notes.folder, .drawing = false});
        });
}

TEST(RandomPlay, ComesOutOfHalfOfAllScreens) { play(RestlessPlayer::Visitor, 4); }
TEST(RandomPlay, ComesOutOfTheOthers) { play(RestlessPlayer::Visitor, 4, 4); }
TEST(RandomPlay, GoesOnForLong) { play(RestlessPlayer::Resident, 2); }

}  // namespace
