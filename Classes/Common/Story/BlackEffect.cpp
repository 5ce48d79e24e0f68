#include "Classes/Common/Story/Moments.h"

#include "engine/base/text.h"
#include "engine/draw/sprite.h"

void blackEffect(StoryPlayer& story) {
    Node* hub = story.getParent();
    auto flash = [hub, above = story.getZ() + 1](Node* picture, Point at) {
        if (!picture) return;
        hub->add(picture, {.at = at, .z = above, .opacity = 0});
        picture->run(sequence(fadeIn(0.4), wait(0.3), fadeOut(0.4), removeSelf()));
    };
    flash(ColorLayer::create(black), {0, 0});
    constexpr int lastStage = 4;
    auto fights = dynamic_cast<StoryFights*>(hub);
    int stage = fights ? fights->chapter.stage : 0;
    if (stage == lastStage) {
        flash(Sprite::frame("adventure_Scenario/stage_boss"), {400, 240});
    } else if (stage > 0 && stage < lastStage) {
        flash(Sprite::frame("adventure_Scenario/stage"), {350, 240});
        flash(Sprite::frame(format("adventure_Scenario/stage_%d", stage)), {500, 240});
    }
    story.run(sequence(wait(0.5), removeSelf()));
}
