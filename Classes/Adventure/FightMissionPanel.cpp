#include "Classes/Adventure/FightMissionPanel.h"

#include "Classes/Manager/CSVManager.h"
#include "engine/base/text.h"
#include "engine/draw/sprite.h"

bool FightMissionPanel::init() {
    constexpr Size size{220, 210};
    constexpr float border = 5;
    setContentSize(size);
    setAnchor({0, 1});
    add(NineSlice::frame("scale9/mission_cell", {10, 35, 10, 85}, size),
        {.at = size.middle(), .opacity = 200});
    float top = size.height - border;
    for (size_t i = 0; i < texts.size(); ++i) {
        Sprite* slot = add(Sprite::frame("adventure/mission_off"), {.at = {border, top}, .anchor = {0, 1}});
        Point centre = slot->getContentSize().middle();
        marks[i] = slot->add(Sprite::frame("adventure/mission_on"), {.at = centre});
        float left = slot->width() + border;
        TextStyle style{.size = 16, .box = {size.width - left - 2 * border, 0}, .align = Align::Left};
        texts[i] = slot->add(Label::create("", style), {.at = {left, centre.y}, .anchor = {0, 0.5f}});
        top -= slot->height() + border;
    }
    update();
    return true;
}

void FightMissionPanel::count(const Blow& blow) {
    mission.count(blow);
    update();
}

void FightMissionPanel::update() {
    for (size_t i = 0; i < texts.size(); ++i) {
        const FightMission::Goal& goal = mission.getGoals()[i];
        marks[i]->setVisible(goal.reached);
        texts[i]->setText(text(format("fightM%d", goal.no), goal.progress));
    }
}
