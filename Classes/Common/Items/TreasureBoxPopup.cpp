#include "Classes/Common/Items/TreasureBoxPopup.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/ScreenHooks.h"
#include "engine/base/text.h"

static const Window window{"TreasureBoxPopup", [] { return TreasureBoxPopup::create(TreasureBox::Beach); }};

bool TreasureBoxPopup::init(TreasureBox::Kind kind, const TreasureBox& box) {
    bool hasLock = kind == TreasureBox::Secret || kind == TreasureBox::Dark;
    return showPrizes(box, Sprite::frame(hasLock ? "language/txt_secretbox" : "language/txt_treasurebox"),
                      hasLock                      ? text("secretBoxComment")
                      : kind == TreasureBox::Beach ? text("infoMessage")
                                                   : "");
}

bool GetPresentPopup::init(int item, const TreasureBox& box, const std::string& code) {
    struct Look {
        int item, title;
    };
    constexpr Look looks[] = {{416, 1}, {417, 2}, {418, 3}, {419, 1}, {420, 2}, {421, 3}, {428, 5}, {429, 6}};
    int title = 4;
    for (const Look& look : looks)
        if (look.item == item) title = look.title;
    Label* name = Label::create(text(format("open_present%d", title)),
                                {.size = 22, .bold = true, .outline = 2, .outlineColor = {43, 42, 76}});
    if (!showPrizes(box, name, code.empty() ? "" : text("cardCodeGet"))) return false;
    add(Label::create(code, {.size = 24, .bold = true, .color = black}), {.at = {250, 118}});
    return true;
}

bool TreasureBoxPopup::showPrizes(const TreasureBox& box, Node* title, const std::string& comment) {
    if (box.prizes.empty()) {
        notice("systemError");
        return false;
    }
    if (!setUp(PopupType::Plain, {500, 350})) return false;
    add(Sprite::frame("common/ribbon"), {.at = {250, 345}});
    add(title, {.at = {250, 355}});
    add(Label::create(comment, {.size = 18, .color = black, .box = {460, 0}}), {.at = {250, 285}});

    constexpr float step = 145;
    float x = 250 - step * static_cast<float>(box.prizes.size() - 1) / 2;
    for (const BoxPrize& prize : box.prizes) {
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
    addButtons(button("ok", close));
    return true;
}
