#include "Classes/Common/MissionRow.h"

#include "Classes/Common/Widgets.h"
#include "engine/base/text.h"

static void darken(Node* box) {
    box->setCascade(true, true);
    box->setColor({200, 200, 200});
}

void addMission(Node* cell, const MissionView& mission, Node* prize, bool isDark) {
    constexpr float left = 100, right = 710, middle = 55;
    Node* box = cell->add(Sprite::frame("mission/txt_box"), {.at = {left, middle}, .anchor = {0, 0.5f}});
    float center = box->width() / 2, room = box->width() - 40;
    box->add(fitted(mission.title, {.size = 26, .bold = true, .color = {100, 160, 170}}, room),
             {.at = {center, 80}});
    box->add(fitted(mission.comment, {.size = 16, .bold = true}, room), {.at = {center, 45}});
    box->add(gauge("mission/bar", mission.current, mission.total), {.at = {center, 20}});
    // Beside the box, not in it: the number stays bright when the box is darkened.
    cell->add(Label::create(format("%d/%d", mission.current, mission.total),
                            {.size = 16, .bold = true, .outline = 1}),
              {.at = {left + center, middle - box->height() / 2 + 20}, .z = 1});
    cell->add(prize, {.at = {right, middle}, .anchor = {1, 0.5f}});
    if (isDark) darken(box);
    cell->add(Sprite::frame(mission.isCleared ? "mission/txt_clear" : "added/seal_place"),
              {.at = {10, 100}, .anchor = {0, 1}, .z = 2});
    if (mission.isCleared) darken(prize);
}

Node* missionPrize(Node* picture, int count, const char* frame) {
    Node* box = Sprite::frame(frame);
    box->add(picture, {.at = box->getContentSize().middle(), .scale = 0.8f});
    Node* plate =
        box->add(Sprite::frame("common/item_number"),
                 {.at = {box->width() - 2, 2}, .anchor = {1, 0}, .tag = prizeCountTag, .scale = 0.8f});
    plate->add(Label::create(format("x%d", count), {.size = 18, .bold = true}),
               {.at = {plate->width() - 12, plate->height() / 2}, .anchor = {1, 0.5f}});
    return box;
}
