#include "Classes/Common/TreasureBoxPopup.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/ScreenHooks.h"

static const Window window{"TreasureBoxPopup", [] { return TreasureBoxPopup::create(TreasureBox::Beach); }};

bool TreasureBoxPopup::init(TreasureBox::Kind kind, const TreasureBox& box) {
    if (box.prizes.empty()) {
        notice("systemError");
        return false;
    }
    if (!setUp(PopupType::Plain, orange)) return false;
    setIsBlockBg(true);
    setContentSize({500, 350});
    bool hasLock = kind == TreasureBox::Secret || kind == TreasureBox::Dark;
    add(Sprite::frame("common/ribbon"), {.at = {250, 345}});
    add(Sprite::frame(hasLock ? "language/txt_secretbox" : "language/txt_treasurebox"), {.at = {250, 355}});
    if (hasLock || kind == TreasureBox::Beach)
        add(Label::create(text(hasLock ? "secretBoxComment" : "infoMessage"),
                          {.size = 18, .color = black, .box = {460, 0}}),
            {.at = {250, 285}});

    constexpr float step = 145;
    float x = 250 - step * static_cast<float>(box.prizes.size() - 1) / 2;
    for (const Prize& prize : box.prizes) {
        Node* frame = add(NineSlice::frame("scale9/pop_gray", {20, 20, 4, 4}, {120, 110}), {.at = {x, 205}});
        frame->add(prize.picture(), {.at = {60, 55}});
        add(Label::create(prize.name(), {.size = 17, .bold = true, .color = black, .box = {140, 0}}),
            {.at = {x, 145}, .anchor = {0.5f, 1}});
        x += step;
    }
    auto close = [this, raised = box.raisedHonor] {
        hide();
        if (raised) screenHooks.honorReached(21);
    };
    add(Menu::of(button("ok", close)), {.at = {250, 38}});
    return true;
}
