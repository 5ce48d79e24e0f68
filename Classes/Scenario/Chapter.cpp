#include "Classes/Scenario/Chapter.h"

#include <algorithm>

StoryPlayer* tellChapter(std::span<const Chapter> story, int number, const Layer& hub) {
    auto chapter = std::ranges::find_if(story, [&](const Chapter& one) {
        return (one.number == number || one.number == Chapter::any) && one.isNow(hub);
    });
    return chapter == story.end() ? nullptr : StoryPlayer::create(chapter->moments);
}
