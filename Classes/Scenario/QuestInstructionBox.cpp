#include "Classes/Scenario/QuestInstructionBox.h"

#include "Classes/Manager/SystemApp.h"
#include "engine/files/settings.h"

#include <algorithm>

static constexpr float stripHeight = 40, gap = 20;

bool QuestInstructionBox::init() {
    if (!Layer::init()) return false;
    isOpen = settings::get("rollOpen", false);
    bool hasChat = SystemApp::hasSkyUpdate();  // its button is above
    auto button = MenuItemCustom::create("worldmap/mission", [this] { pressRoll(); });
    if (!button) return false;
    button->setAnchor({0, 1});
    Point corner{0, height() - (hasChat ? 50 : 0)};
    window = add(ClipNode::create(),
                 {.at = corner + Point{button->width(), -button->height()} * 0.5f, .anchor = {0, 0.5f}});
    strip = window->add(NineSlice::frame("scale9/bt_2", {12, 17, 2, 2}), {.anchor = {1, 0.5f}});
    add(Menu::of(button), {.at = corner});
    return strip;
}

void QuestInstructionBox::changeLabel(const std::vector<std::string>& texts) {
    bool isFirst = strip->children().empty();
    if (!isFirst && (isOpen || isRolling())) return;
    strip->removeChildren();
    float right = gap + 5;
    for (const std::string& text : texts) {
        auto label = strip->add(Label::create(text, {.size = 15, .bold = true}),
                                {.at = {right, stripHeight / 2}, .anchor = {0, 0.5f}});
        right += label->width() + gap;
    }
    strip->setContentSize({right, stripHeight});
    strip->setScaleX(std::min(1.0f, (width() - 250) / strip->width()));
    window->setContentSize({strip->width() * strip->getScaleX(), stripHeight});
    strip->setPosition({0, stripHeight / 2});
    if (isOpen) roll();
}

void QuestInstructionBox::pressRoll() {
    if (isRolling()) return;
    isOpen = !isOpen;
    roll();
    settings::set("rollOpen", isOpen);
    settings::flush();
}

void QuestInstructionBox::roll() {
    strip->run(easeSineOut(moveTo(0.5, {isOpen ? window->width() : 0, stripHeight / 2})));
}
