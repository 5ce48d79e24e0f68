#pragma once

#include "engine/draw/label.h"

// A text that is typed out character by character: speech, fight texts, greetings.
class AnimatedLabel : public Label {
public:
    static AnimatedLabel* create(std::string_view text, const TextStyle& style, double delay = 0,
                                 double secondsPerChar = 0.08) {
        return make<AnimatedLabel>(text, style, delay, secondsPerChar);
    }
    bool init(std::string_view text, const TextStyle& style, double delay, double secondsPerChar);

    void setString(std::string_view text, double delay);  // types the new text from its beginning
    void showAllText();                                   // at once
    bool isAnimating() const { return typing; }
    void setTwiceSpeed() { secondsPerChar /= 2; }                          // from the next text on
    void setCallback(std::function<void()> to) { onEnd = std::move(to); }  // when the whole text is there

private:
    void showNextChar();
    void end();

    std::vector<size_t> steps;  // how many characters are shown after each step
    size_t step = 0;
    bool typing = false;
    double secondsPerChar = 0;
    std::function<void()> onEnd;
};
