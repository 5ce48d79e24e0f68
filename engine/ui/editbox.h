#pragma once

#include "engine/draw/label.h"
#include "engine/scene/layer.h"
#include "engine/ui/keyboard.h"

struct EditOptions {
    std::string placeholder;  // while the box is empty
    Color placeholderColor{110, 110, 110};
    TextStyle style{.size = 20, .color = black};
    int longest = 0;  // in characters; 0: any length
    KeyboardType keyboard = KeyboardType::Any;
    bool manyLines = false;  // the return key then breaks the line
    bool hidden = false;     // shows dots
    bool sensitive = false;  // the keyboard suggests no words

    // Told of what the player does, not of setText(), which they may call. `changed` comes after each
    // character, `returned` after the keyboard has gone.
    std::function<void()> began, changed, ended, returned;
};

// A field to type in. A tap on it, or takeKeyboard(), brings the keyboard; a touch elsewhere, the return key
// or a window that opens above puts it away. Where several fields lie side by side, the return key (unless it
// is `returned` to the screen) and Tab lead from one to the next.
//     name = add(EditBox::create({400, 40}, NineSlice::frame("intro/login_txtbox"), {.placeholder = "NAME"}),
//                {.at = {220, 140}});
class EditBox : public Layer, private TextTarget {
public:
    // The skin, which may be null, is stretched to the box.
    static EditBox* create(Size size, Node* skin, EditOptions options = {}) {
        return make<EditBox>(size, skin, std::move(options));
    }
    bool init(Size size, Node* skin, EditOptions options);

    void setText(std::string_view to);
    const std::string& getText() const { return text; }

    void takeKeyboard();
    bool hasKeyboard() const { return keyboard::target() == this; }

    bool onTouchBegan(const Touch& touch) override;
    void onTouchEnded(const Touch& touch) override;
    void onTouchCancelled(const Touch&) override {}
    void setTouchEnabled(bool on) override;
    void leave() override;

private:
    void onTyped(std::string_view typed) override;
    void onErased() override;
    void onReturn() override;
    void onKeyboardLost() override;

    bool change(std::string to);
    void show();
    void tell(std::function<void()> callback);
    bool passKeyboardOn();

    EditOptions options;
    std::string text;
    Node* window = nullptr;  // cuts off the part of the text that doesn't fit
    Label* shown = nullptr;
    Label* placeholder = nullptr;
    Node* caret = nullptr;
    bool interrupted = false;  // loses the keyboard while the tree is being changed
};
