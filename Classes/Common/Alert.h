#pragma once

#include "Classes/Common/Popup.h"
#include "engine/ui/scrollview.h"

// The game's message box: a title, a text and a row of buttons, at first one "ok" that closes it. Texts are
// shown as they are: who has a key resolves it.
class Alert : public Popup {
public:
    static Alert* create(std::string_view title, std::string_view message) {
        return make<Alert>(title, message);
    }
    bool init(std::string_view title, std::string_view message) { return setUp(title, message); }

    // The box is as wide as the message needs, up to `widest`: by default the screen.
    void setTitleText(std::string_view title, std::string_view message, float widest = 780);
    // The last one is what the back key presses.
    template<class... Items> void setMenuItems(Items*... items) { setButtons({items...}); }
    void setContentSize(Size to) override;
    // Its screen gives way before anybody has closed it.
    void setOnLeft(std::function<void()> to) { onLeft = std::move(to); }

protected:
    void onLeave() override;
    using Popup::setUp;
    virtual bool setUp(std::string_view title, std::string_view message, PopupType type = PopupType::Plain);

    Ref<Label> titleLabel, textLabel;
    Ref<Menu> buttonMenu;

private:
    void setButtons(std::vector<MenuItem*> items);
    void placeText(Size room);

    Ref<ScrollView> list;  // around a long text
    std::function<void()> onLeft;
};

// Asks whether to leave the game. The title and the hubs show it for the back key.
class ExitPopup : public Popup {
public:
    static ExitPopup* create() { return make<ExitPopup>(); }
    bool init();
};

// --- message boxes over whatever runs ---------------------------------------------------------------------

struct NoticeOptions {
    const char* button = "ok";
    const char* title = "";  // of itself, no key
    bool stays = false;      // nothing closes it: the button leads away from the game
    bool follows = false;    // to the next screen, until the player has read it
};

// Says something, by its key in the text table. `then` runs when the player has closed it.
void notice(std::string_view key, std::function<void()> then = {}, NoticeOptions options = {});
// The same with a text that is shown as it is.
void noticeText(std::string_view message, std::function<void()> then = {}, NoticeOptions options = {});

// Asks something: "ok" and "cancel".
void ask(std::string_view message, std::function<void()> ifOk, std::function<void()> otherwise = {});

// After a lost answer: whether to ask the server again. Nothing follows once the owner is gone.
void askAgain(Node* owner, std::function<void()> again, std::function<void()> givenUp);

// Goes on once the player has closed all that lies in front of this window; without one, all windows.
void onceInFront(Node* owner, const Layer* window, std::function<void()> then);

// Where windows that managers raise are shown: the running scene's first child.
Node* windowHost();
