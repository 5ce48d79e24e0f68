#pragma once

#include "Classes/Common/Story/Moments.h"

#include <span>

// A chapter, or what is told of it in one place and at one time. Of several the first that fits is told.
struct Chapter {
    static constexpr int any = -100;

    int number;
    bool (*isNow)(const Layer& hub);
    Moments moments;
};

// Null when there is nothing to tell.
StoryPlayer* tellChapter(std::span<const Chapter> story, int number, const Layer& hub);
