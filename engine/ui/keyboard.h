#pragma once

#include <functional>
#include <string_view>

enum class KeyboardType { Any, Number, Email, Phone, Address };

// The device's keyboard. One text field at a time has it; what the platform types arrives here.
class TextTarget {
public:
    virtual ~TextTarget() = default;
    virtual void onTyped(std::string_view text) = 0;
    virtual void onErased() = 0;  // the character before the end
    virtual void onReturn() = 0;
    virtual void onKeyboardLost() {}  // closed, or taken by another
};

namespace keyboard {

void open(TextTarget* target, KeyboardType type, bool suggestWords = true);  // takes it from who had it
void close(TextTarget* target);  // does nothing when another has it
TextTarget* target();

// Called by the platform, on the engine thread. When the player puts the keyboard away: close(target()).
void typed(std::string_view text);
void erased();
void returned();

// Set by the platform: show the device's keyboard, in place of one that is shown already, and hide it.
extern std::function<void(KeyboardType type, bool suggestWords)> onOpen;
extern std::function<void()> onClose;

}  // namespace keyboard
