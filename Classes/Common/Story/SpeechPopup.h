#pragma once

#include "engine/draw/skeleton.h"
#include "engine/scene/layer.h"

// One line of a story: who says it (see the table of speakers), and what.
struct SpeechLine {
    int speaker = 0;
    std::string text;
};

// Shows one line: the speaker, and the text as it is said. Takes no touches; the story that shows it does.
class SpeechPopup : public Layer {
public:
    static constexpr int textTag = 22;

    static SpeechPopup* create(const SpeechLine& line) { return make<SpeechPopup>(line); }
    bool init(const SpeechLine& line);

    bool isTyping() const;
    void showAllText();

private:
    Ref<Skeleton> figure;
};
