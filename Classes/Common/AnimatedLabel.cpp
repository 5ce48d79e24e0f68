#include "Classes/Common/AnimatedLabel.h"

#include "engine/base/text.h"

bool AnimatedLabel::init(std::string_view text, const TextStyle& style, double delay, double perCharacter) {
    if (!Label::init("", style)) return false;
    secondsPerChar = perCharacter;
    setString(text, delay);
    return true;
}

void AnimatedLabel::setString(std::string_view text, double delay) {
    setText(text);
    setShownCharacters(0);
    // One character a step; a backslash comes with the one behind it.
    steps.clear();
    for (size_t count = 0; !text.empty();) {
        bool pair = nextCharacter(text) == '\\' && !text.empty();
        if (pair) nextCharacter(text);
        steps.push_back(count += pair ? 2 : 1);
    }
    step = 0;
    typing = true;
    cancelTimers();
    every(
        secondsPerChar, [this] { showNextChar(); }, delay + secondsPerChar);
}

// Ends one step after the last character.
void AnimatedLabel::showNextChar() {
    if (step < steps.size()) setShownCharacters(steps[step++]);
    else end();
}

void AnimatedLabel::showAllText() {
    if (typing) end();
}

void AnimatedLabel::end() {
    setShownCharacters(SIZE_MAX);
    cancelTimers();
    typing = false;
    if (onEnd) onEnd();
}
