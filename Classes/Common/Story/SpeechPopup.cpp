#include "Classes/Common/Story/SpeechPopup.h"

#include "Classes/Common/AnimatedLabel.h"
#include "Classes/Common/TapMark.h"
#include "Classes/Manager/CSVManager.h"
#include "engine/base/text.h"
#include "engine/draw/clip.h"
#include "engine/draw/sprite.h"

namespace {

enum Pose {
    Speaks,    // and waits when the line is complete
    SpeaksOn,  // also then
    Waits,     // from the start
};
constexpr const char* unknown = nullptr;  // shown as "???"

struct Speaker {
    const char *figure, *nameKey, *mood;
    Pose pose;
};
constexpr Speaker speakers[] = {
    {nullptr, "", "", Waits},       // the teller
    {nullptr, unknown, "", Waits},  // a voice
    {"nuri", "zezadScenario_noori", "normal", Speaks},
    {"nuri", "zezadScenario_noori", "happy", Speaks},
    {"nuri", "zezadScenario_noori", "angry", Speaks},
    {"nuri", "zezadScenario_noori", "sad", Speaks},
    {"zumon", "zezadScenario_zumun", "normal", Speaks},
    {"zumon", "zezadScenario_zumun", "happy", Speaks},
    {"zumon", "zezadScenario_zumun", "angry", Speaks},
    {"zumon", "zezadScenario_zumun", "sad", Speaks},
    {"nelson", "zezadScenario_nelsen", "normal", Speaks},
    {"nelson", "zezadScenario_nelsen", "happy", Speaks},
    {"nelson", "zezadScenario_nelsen", "angry", Speaks},
    {"nelson", "zezadScenario_nelsen", "sad", Speaks},
    {"aria", unknown, "happy", Speaks},
    {"aria", "zezadScenario_aria", "normal", Speaks},
    {"aria", "zezadScenario_aria", "happy", Speaks},
    {"aria", "zezadScenario_aria", "sad", Speaks},
    {"ruzevi", "zezadSCENARIO_RUZEVIFIGHT", "normal", Waits},
    {"ruzevi", "zezadSCENARIO_RUZEVIFIGHT", "sad", Waits},
    {"darov", "zezadScenario_zezad", "normal", Speaks},
    {"darov", "zezadScenario_zezad", "happy", Speaks},
    {"darov", "zezadScenario_zezad", "angry", Speaks},
    {"darov", "zezadScenario_zezad", "sad", Speaks},
    {"darov", "zezadScenario_zezad", "happy", SpeaksOn},
    {"darov", unknown, "sad", SpeaksOn},
    {"luna", "sky_scenario_luna", "normal", Speaks},
    {"luna", "sky_scenario_luna", "happy", Speaks},
    {"luna", "sky_scenario_luna", "angry", Speaks},
    {"luna", "sky_scenario_luna", "sad", Speaks},
    {"hector", "sky_scenario_hector", "normal", Speaks},
    {"hector", "sky_scenario_hector", "happy", Speaks},
    {"hector", "sky_scenario_hector", "angry", Speaks},
    {"hector", "sky_scenario_hector", "sad", Speaks},
    {"chief", "sky_scenario_chief", "normal", Speaks},
    {"chief", "sky_scenario_chief", "angry", Speaks},
    {"guardian", "sky_scenario_guardian", "normal", Waits},
    {"astaroth", "sky_scenario_astaroth", "normal", Speaks},
    {"astaroth", "sky_scenario_astaroth", "happy", Speaks},
    {"astaroth", "sky_scenario_astaroth", "angry", Speaks},
};

}  // namespace

bool SpeechPopup::init(const SpeechLine& line) {
    if (!Layer::init()) return false;
    bool known = line.speaker >= 0 && line.speaker < static_cast<int>(std::size(speakers));
    const Speaker& speaker = speakers[known ? line.speaker : 0];
    std::string pose = format("%s_%s_", speaker.figure ? speaker.figure : "", speaker.mood);
    if (speaker.figure) {
        std::string files = std::string("npc/") + speaker.figure;
        constexpr float feet = 20;  // behind the text
        ClipNode* view = add(ClipNode::create({width(), height() - feet}), {.at = {0, feet}, .z = 9});
        figure = view->add(Skeleton::create(files + ".json", files + ".atlas"), {.at = {400, 0}});
    }
    if (figure) {
        figure->setTimeScale(0.8);
        figure->play(0, pose + (speaker.pose == Waits ? "wait" : "speak"), true);
    }
    add(NineSlice::frame("scale9/text_cell", {8, 8, 11, 11}, {770, 110}),
        {.at = {400, 10}, .anchor = {0.5f, 0}, .z = 10});
    std::string name = speaker.nameKey == unknown ? "???" : text(speaker.nameKey);
    add(Label::create(name, {.size = 22, .bold = true}), {.at = {40, 95}, .anchor = {0, 0.5f}, .z = 11});
    auto words = AnimatedLabel::create(line.text, {.size = 22, .box = {700, 0}, .align = Align::Left});
    add(words, {.at = {390, name.empty() ? 65.0f : 50.0f}, .z = 11, .tag = textTag});
    add(TapMark::create([words] { return !words->isAnimating(); }), {.at = {755, 30}, .z = 11});
    words->setCallback([this, pose, speaks = speaker.pose == Speaks] {
        if (figure && speaks) figure->play(0, pose + "wait", true);
    });
    return true;
}

bool SpeechPopup::isTyping() const {
    auto words = child<AnimatedLabel>(textTag);
    return words && words->isAnimating();
}

void SpeechPopup::showAllText() {
    if (auto words = child<AnimatedLabel>(textTag)) words->showAllText();
}
