#include "Classes/Common/Items/PrizePopup.h"

#include "Classes/Common/Screens.h"

static const Window window{"PrizePopup", [] {
                               return PrizePopup::create(PrizePopup::title("Well done"),
                                                         {{Reward::Gold, 0, 500}, {Reward::Item, 17, 2}},
                                                         "For you");
                           }};

Label* PrizePopup::title(std::string_view text) {
    return Label::create(text, {.size = 22, .bold = true, .outline = 2, .outlineColor = {43, 42, 76}});
}

bool PrizePopup::init(Node* title, const std::vector<Reward>& prizes, const std::string& words) {
    if (!setUp(PopupType::Plain, {500, 350})) return false;
    add(Sprite::frame("common/ribbon"), {.at = {250, 345}});
    add(title, {.at = {250, 355}});
    add(Label::create(words, {.size = 18, .color = black, .box = {460, 0}}), {.at = {250, 285}});

    constexpr float step = 145;
    float x = 250 - step * static_cast<float>(prizes.size() - 1) / 2;
    for (const Reward& prize : prizes) {
        Node* frame = add(NineSlice::frame("scale9/pop_gray", {20, 20, 4, 4}, {120, 110}), {.at = {x, 205}});
        frame->add(prize.picture(), {.at = {60, 55}});
        add(Label::create(prize.name(), {.size = 17, .bold = true, .color = black, .box = {140, 0}}),
            {.at = {x, 145}, .anchor = {0.5f, 1}});
        x += step;
    }
    addButtons(button("ok", [this] { hide(); }));
    return true;
}
