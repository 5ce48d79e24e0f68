/*
 * Drives edit boxes as a player would, with taps and keyboard calls, and checks the text they keep
 * and what they tell. The fixture notes the opening and closing of the keyboard in a log, and the
 * callbacks made by `saying` write into the same log, so a test can check the order between the
 * two. Where order doesn't matter, tests read the text of the box or search its node tree for the
 * label and the caret.
 */
#include "engine/ui/editbox.h"

#include "engine/ui/menu.h"
#include "tests/Ui/player.h"

namespace {

using Log = std::vector<std::string>;

class EditBoxTest : public Player {
protected:
    // The keyboard's hooks don't belong to a box or a screen, so each test points them at its own
    // log here.
    void SetUp() override {
        Player::SetUp();
        keyboard::onOpen = [this](KeyboardType type, bool suggests) {
            // The number is the value of the keyboard type. " words" is added only when
            // suggestions are on.
            log.push_back("open " + std::to_string(static_cast<int>(type)) + (suggests ? " words" : ""));
        };
        keyboard::onClose = [this] { log.push_back("close"); };
    }
    // A box of 200 by 40 whose middle is at a place.
    EditBox* box(Point at, EditOptions options = {}) {
        return screen->add(EditBox::create({200, 40}, nullptr, std::move(options)), {.at = at});
    }
    EditOptions saying(std::string name) {
        // The inner closure takes its own copy of `name`, because it runs long after `saying` has
        // returned.
        auto say = [&](const char* what) { return [this, name, what] { log.push_back(name + " " + what); }; };
        return {.began = say("began"),
                .changed = say("changed"),
                .ended = say("ended"),
                .returned = say("returned")};
    }
    Log log;
};

TEST_F(EditBoxTest, TellsWhatThePlayerDoes) {
    EditBox* name = box({200, 300}, saying("name"));
    EditBox* code = box({200, 200}, saying("code"));
    code->setText("12");  // tells nobody
    tap({200, 300});
    EXPECT_TRUE(name->hasKeyboard());
    keyboard::typed("Ada");
    keyboard::erased();
    EXPECT_EQ(name->getText(), "Ad");
    // "Ada" arrives in one call and counts as one change; the erased letter is the second.
    EXPECT_EQ(log, (Log{"open 0 words", "name began", "name changed", "name changed"}));

    log.clear();
    tap({200, 200});
    keyboard::typed("3");
    EXPECT_EQ(code->getText(), "123");
    // The tap ends the old box and closes the keyboard before the new box opens it again.
    EXPECT_EQ(log, (Log{"name ended", "close", "open 0 words", "code began", "code changed"}));

    log.clear();
    keyboard::returned();
    keyboard::typed("lost");
    // `returned` comes last, once the keyboard has closed. The key typed after it finds no box to
    // go to.
    EXPECT_EQ(log, (Log{"code ended", "close", "code returned"}));
    EXPECT_EQ(code->getText(), "123");
}

TEST_F(EditBoxTest, KeyboardGoesFromFieldToField) {
    EditBox* id = box({200, 300});
    EditBox* words = box({200, 200}, {.manyLines = true});
    EditBox* last = box({200, 100});
    id->takeKeyboard();
    keyboard::returned();
    EXPECT_TRUE(words->hasKeyboard());
    // Return would break the line in this box, so a tab is what leaves it.
    keyboard::typed("\t");
    EXPECT_TRUE(last->hasKeyboard());
    // No box follows the last one: a tab leaves the keyboard there, and return closes it.
    keyboard::typed("\t");
    EXPECT_TRUE(last->hasKeyboard());
    keyboard::returned();
    EXPECT_EQ(keyboard::target(), nullptr);
    EXPECT_EQ(id->getText() + words->getText() + last->getText(), "");
}

TEST_F(EditBoxTest, KeepsWhatFitsCharacterByCharacter) {
    struct {
        const char* what;
        std::string typed;
        int longest;
        std::string kept, erased;
    } cases[] = {
        {"letters", "Zażółć", 3, "Zaż", "Za"},
        {"Korean", "드래곤", 2, "드래", "드"},
        {"with marks", "e\u0301\u0323o", 0, "e\u0301\u0323o", "e\u0301\u0323"},
        {"a mark last", "oe\u0301", 2, "oe\u0301", "o"},
        {"one picture of many", "a👩🏽\u200D🚀", 2, "a👩🏽\u200D🚀", "a"},
        {"lines and control characters", "a\nb\x7F\tc", 0, "abc", "ab"},
        {"broken bytes", "a\xFF\xE3\x81z", 0, "az", "a"},
        {"nothing", "", 0, "", ""},
    };
    for (auto& [what, typed, longest, kept, erased] : cases) {
        EditBox* edit = box({200, 300}, {.longest = longest});
        edit->takeKeyboard();
        keyboard::typed(typed);
        EXPECT_EQ(edit->getText(), kept) << what;
        keyboard::erased();
        EXPECT_EQ(edit->getText(), erased) << what;
        // Text set by code goes through the same filter and limit as typed text.
        edit->setText(typed);
        EXPECT_EQ(edit->getText(), kept) << what;
        edit->remove();
    }
}

TEST_F(EditBoxTest, CallbacksMaySetTheTextAndMoveOn) {
    // Only digits, four to a box; the keyboard then goes to the next.
    EditBox* boxes[2];
    Log joined;
    for (int i = 0; i < 2; ++i)
        boxes[i] = box({200, 300.0f - 100 * i},
                       {.longest = 4,
                        .changed =
                            [&, i] {
                                std::string digits = boxes[i]->getText();
                                std::erase_if(digits, [](char c) { return c < '0' || c > '9'; });
                                // This doesn't call `changed` again, or the callback would call
                                // itself without end.
                                boxes[i]->setText(digits);
                                if (digits.size() == 4 && i == 0) boxes[1]->takeKeyboard();
                            },
                        .ended = [&] { joined.push_back(boxes[0]->getText() + boxes[1]->getText()); }});
    boxes[0]->takeKeyboard();
    for (const char* key : {"1", "x", "2", "3", "4", "5"}) keyboard::typed(key);
    EXPECT_TRUE(boxes[1]->hasKeyboard());
    keyboard::returned();
    // The fourth digit moves the keyboard on, which ends the first box with "1234" while the
    // second is still empty. Return then ends the second, which holds "5".
    EXPECT_EQ(joined, (Log{"1234", "12345"}));
}

TEST_F(EditBoxTest, TouchElsewhereEndsTypingBeforeItActs) {
    MenuItem* ok = nullptr;
    // The button is disabled until this runs, so "ok" is logged only if typing ends before the
    // touch looks for something to hit.
    EditBox* edit = box({200, 300}, {.ended = [&] { ok->setEnabled(true); }});
    ok = MenuItem::area({100, 50}, [&] { log.push_back("ok"); });
    screen->add(Menu::of(ok), {.at = {500, 100}});
    ok->setEnabled(false);
    edit->takeKeyboard();
    tap({500, 100});
    EXPECT_EQ(log, (Log{"open 0 words", "close", "ok"}));
}

TEST_F(EditBoxTest, LosesTheKeyboardWithItsTouchesItsSceneOrItsLife) {
    EditBox* edit = box({200, 300}, saying("name"));
    edit->takeKeyboard();
    log.clear();
    edit->setTouchEnabled(false);  // by a window that opens above
    EXPECT_EQ(log, Log{"close"});
    // The keyboard closes at once, but `ended` waits for the next frame.
    frame();
    EXPECT_EQ(log, (Log{"close", "name ended"}));
    tap({200, 300});
    EXPECT_FALSE(edit->hasKeyboard());

    edit->setTouchEnabled(true);
    edit->takeKeyboard();
    log.clear();
    edit->remove();
    // A removed box closes the keyboard too, but never tells `ended`, not even a frame later.
    frame();
    keyboard::typed("x");
    EXPECT_EQ(log, Log{"close"});

    // What it tells may take it away.
    EditBox* last = nullptr;
    // The box goes away inside its own `ended`, so whoever called that must stop there and not go
    // on to `returned`.
    last = box({200, 300}, {.ended = [&] { last->remove(), endFrameObjects(); }, .returned = [] { FAIL(); }});
    last->takeKeyboard();
    keyboard::returned();
    EXPECT_EQ(keyboard::target(), nullptr);
}

// The first of its kind in a tree that shows.
template<class T> T* find(Node* node) {
    if (!node->isVisible()) return nullptr;
    if (auto found = dynamic_cast<T*>(node)) return found;
    for (auto& child : node->children())
        if (T* found = find<T>(child)) return found;
    return nullptr;
}

TEST_F(EditBoxTest, ItsEndIsInViewWhileTyping) {
    for (bool manyLines : {false, true}) {
        EditBox* edit = box({200, 300}, {.placeholder = "NAME", .manyLines = manyLines});
        EXPECT_EQ(find<Label>(edit)->getText(), "NAME");
        edit->takeKeyboard();
        // Looks for the caret anew at each call and gives its place on the screen.
        auto caret = [&] {
            auto line = find<ColorLayer>(edit);
            return line->toScreen().bounds({0, 0, line->width(), line->height()});
        };
        float height = caret().y;
        Label* text = nullptr;
        Point before;
        for (int i = 0; i < 50; ++i) {
            // A space comes at 0, 7, 14 and so on, so the very first character is one too.
            keyboard::typed(i % 7 ? "m" : " ");
            text = find<Label>(edit);
            Rect at = caret();
            if (i == 0) EXPECT_EQ(at.y, height) << "the first character doesn't move it up or down";
            ASSERT_TRUE(edit->covers({at.x, at.y}) && edit->covers({at.right(), at.top()})) << i;
            // On the screen the caret may stand still while the text scrolls under it, so its
            // progress is measured within the text.
            Point inText = text->fromScreen({at.x, at.y});
            ASSERT_NE(inText, before) << i;  // moves on for a space too
            before = inText;
        }
        // The top left corner of the text has scrolled out of the box by now. Closing the keyboard
        // further down brings it back.
        Point start = text->toScreen({0, text->height()});
        EXPECT_FALSE(edit->covers(start));
        wait(0.6);
        EXPECT_EQ(find<ColorLayer>(edit), nullptr);  // blinks
        wait(0.5);
        EXPECT_NE(find<ColorLayer>(edit), nullptr);
        keyboard::close(keyboard::target());
        EXPECT_EQ(find<ColorLayer>(edit), nullptr);
        EXPECT_TRUE(edit->covers(text->toScreen({0, text->height()})));
        edit->remove();
    }
}

TEST_F(EditBoxTest, HiddenTextShowsAsDots) {
    EditBox* edit = box({200, 300}, {.hidden = true});
    edit->setText("paß1");
    // One dot for each character: "paß1" has 4, though it is 5 bytes long.
    EXPECT_EQ(find<Label>(edit)->getText(), "••••");
    EXPECT_EQ(edit->getText(), "paß1");
}

TEST_F(EditBoxTest, AsksForTheRightKeyboard) {
    box({200, 300}, {.keyboard = KeyboardType::Email, .sensitive = true})->takeKeyboard();
    box({200, 200}, {.keyboard = KeyboardType::Phone})->takeKeyboard();
    box({200, 100}, {.hidden = true})->takeKeyboard();
    // No "close" stands between them: `takeKeyboard` hands the keyboard straight on. Sensitive and
    // hidden boxes ask for no suggestions.
    EXPECT_EQ(log, (Log{"open 2", "open 3 words", "open 0"}));
}

TEST_F(EditBoxTest, ReturnBreaksTheLineWhereThereAreMany) {
    EditBox* edit = box({200, 300}, {.manyLines = true});
    edit->takeKeyboard();
    keyboard::typed("a");
    keyboard::returned();
    keyboard::typed("b");
    EXPECT_EQ(edit->getText(), "a\nb");
    EXPECT_TRUE(edit->hasKeyboard());
}

}  // namespace
