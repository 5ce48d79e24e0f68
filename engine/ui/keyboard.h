#pragma once

#include <string>
#include <string_view>

enum class KeyboardType { Any, Number, Email, Phone, Address };

// The device's keyboard. One text field at a time has it; what the platform types arrives here.
class TextTarget {
public:
    virtual ~TextTarget() = default;
    virtual void onTyped(std::string_view text) = 0;
    virtual void onErased() = 0;  // the character before the end
    virtual void onReturn() = 0;
};

namespace keyboard {

void open(TextTarget* target, KeyboardType type);  // takes it from who had it
void close(TextTarget* target);                    // does nothing when another has it
TextTarget* target();

// Called by the platform, on the engine thread.
void typed(std::string_view text);
void erased();
void returned();

}  // namespace keyboard
