#include "Classes/Common/Items/LevelPopup.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Pictures/DragonPictures.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/SoundManager.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Player/TutorialManager.h"
#include "engine/base/text.h"

#include <utility>

static const Window window{"LevelPopup", [] {
                               return LevelPopup::create({1, 2, {110, 32, 22}, {119, 34, 23}, {12, 2, 2}});
                           }};

static constexpr Point dragonAt{113, 168}, levelsAt{207, 236};

bool LevelPopup::init(const LevelChange& change, std::function<void()> afterwards) {
    const Dragon* dragon = Dragon::getVisibleDragon();
    if (!dragon || !setUp(PopupType::Plain, {476, 296})) return false;
    then = std::move(afterwards);
    bool isUp = change.to >= change.from;

    add(Sprite::frame(isUp ? "common/ribbon" : "common/ribbon_2"), {.at = {238, 286}});
    add(Sprite::frame(isUp ? "common/txt_lvup" : "common/txt_lvdown"), {.at = {238, 300}});
    addDragon(*dragon);
    addValues(change, isUp);
    add(Label::create(text(isUp ? "congrats" : "statBackDown"), {.size = 18, .color = black}),
        {.at = {238, 65}});
    addButtons(button("ok", [this] { onClickOk(); }))->setPosition({238, 30});
    return true;
}

void LevelPopup::addDragon(const Dragon& dragon) {
    Sprite* frame = add(Sprite::frame("common/dragon_bg"), {.at = dragonAt});
    add(getDragonSpine(dragon), {.at = dragonAt + Point{0, 10}, .scale = 0.6f});
    Rect box = frame->getBoundingBox();
    add(getClassBadge(dragon), {.at = {box.x + 6, box.y + 6}, .anchor = {0, 0}});
}

// What the dragon had, what it has, and how much of what was possible it has gained.
void LevelPopup::addValues(const LevelChange& change, bool isUp) {
    constexpr Point left{0, 0.5f};
    add(Sprite::frame("common/lv_bar"), {.at = levelsAt, .anchor = left});
    for (auto [level, x] : {std::pair{change.from, 57.0f}, {change.to, 144.0f}})
        add(PictureLabel::create(std::to_string(level), "fonts/dragon_rate.fnt"),
            {.at = levelsAt + Point{x, 2}, .anchor = left, .scale = 0.83f});

    struct Row {
        const char* name;
        Color color;
        int Dragon::Stats::*value;
    };
    constexpr Row rows[] = {{"hp", {205, 50, 46}, &Dragon::Stats::hp},
                            {"atk", {140, 112, 0}, &Dragon::Stats::att},
                            {"def", {36, 96, 200}, &Dragon::Stats::def}};
    int full = 0;
    Point at = levelsAt - Point{0, 33};
    for (const Row& row : rows) {
        int before = change.before.*row.value, after = change.after.*row.value, best = change.best.*row.value;
        TextStyle style{.size = 18, .bold = true, .color = row.color};
        auto write = [&](const std::string& words, Point from, float width) {
            add(fitted(words, style, width), {.at = at + from, .anchor = left});
        };
        add(Sprite::frame(format("common/lv_%s", row.name)), {.at = at, .anchor = left});
        write(std::to_string(before), {105, 2}, 37);
        add(Sprite::frame(format("common/statup_%s", row.name)), {.at = at + Point{143, 2}, .anchor = left});
        write(std::to_string(after), {170, 2}, 60);
        style.size = 14;
        write(isUp ? format("(%+d / %d)", after - before, best) : format("(%+d)", after - before), {110, -17},
              80);
        if (isUp && after - before == best) {
            add(Sprite::frame("common/statup_max"), {.at = at + Point{222, -18}, .scale = 0.9f});
            ++full;
        }
        at.y -= 44;
    }
    SoundManager::getInstance()->playEffect(full == 3 ? "levelup.mp3" : full ? "lvup1.mp3" : "cure.mp3");
}

void LevelPopup::onClickOk() {
    hide();
    if (then) then();
    TutorialManager* tutorial = TutorialManager::getInstance();
    if (!tutorial->getIsAdventure()) return;
    tutorial->setIsAdventure(false);  // its first fight is over
    TutorialManager::saveTutorial();
    Screens::open("Worldmap", fade(1));
}
