#include "engine/ui/keyboard.h"

#include <utility>

namespace keyboard {

std::function<void(KeyboardType, bool)> onOpen;
std::function<void()> onClose;

static TextTarget* holder = nullptr;

void open(TextTarget* target, KeyboardType type, bool suggestWords) {
    TextTarget* before = std::exchange(holder, target);
    if (before && before != target) before->onKeyboardLost();
    if (holder == target && onOpen) onOpen(type, suggestWords);  // who lost it may have given it on
}

void close(TextTarget* target) {
    if (!target || holder != target) return;
    holder = nullptr;
    target->onKeyboardLost();
    if (!holder && onClose) onClose();
}

TextTarget* target() { return holder; }

void typed(std::string_view text) {
    if (holder) holder->onTyped(text);
}
void erased() {
    if (holder) holder->onErased();
}
void returned() {
    if (holder) holder->onReturn();
}

}  // namespace keyboard
