#include "Classes/Common/Buttons.h"

#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/SoundManager.h"

#include <algorithm>

// Drawn larger about its middle: what the owner set, and what moves it meanwhile, isn't touched.
void MenuItemCustom::visit(Renderer& renderer, const Affine& parentToScreen, Tint tint) {
    if (!isPressed() || !isVisible()) return MenuItem::visit(renderer, parentToScreen, tint);
    float longer = std::max({width(), height(), 1.0f}), grown = (longer + 10) / longer;
    Point middle = getContentSize().middle();
    Affine larger{grown, 0, 0, grown, middle.x * (1 - grown), middle.y * (1 - grown)};
    drawWithChildren(renderer, parentToScreen * toParent() * larger, tint);
}

void MenuItemCustom::onPressed() {
    SoundManager::getInstance()->playEffect("click1.mp3");
    MenuItem::onPressed();
}

void MenuItemCustom::onFired() {
    SoundManager::getInstance()->playEffect("click2.mp3");
    MenuItem::onFired();
}

struct ButtonLook {
    const char* frame;
    Rect cap;
};
static const ButtonLook& look(ButtonColor color) {
    static const ButtonLook looks[] = {
        {"scale9/bt_1", {12, 17, 2, 2}},       {"scale9/bt_blue", {12, 17, 2, 2}},
        {"scale9/bt_blue2", {12, 17, 2, 2}},   {"scale9/bt_2", {12, 17, 2, 2}},
        {"scale9/bt_3", {12, 17, 2, 2}},       {"scale9/bt_4", {12, 17, 2, 2}},
        {"scale9/bt_red", {12, 17, 2, 2}},     {"scale9/bt_red2", {12, 17, 2, 2}},
        {"scale9/bt_5", {12, 17, 2, 2}},       {"guild/guild_bt_03", {12, 34, 2, 2}},
        {"guild/guild_br_s1", {12, 12, 2, 2}}, {"guild/guild_bt_08", {12, 12, 2, 2}},
        {"guild/guild_bt_06", {12, 12, 2, 2}},
    };
    return looks[static_cast<size_t>(color)];
}

bool MenuItemRounded::init(std::string_view text, ButtonColor color, OnTap onTap, float outline,
                           Color outlineColor) {
    label = Label::create(text, {.size = 20, .bold = true, .outline = outline, .outlineColor = outlineColor});
    if (!MenuItemCustom::init(nullptr, std::move(onTap))) return false;
    setCascade(true, true);
    add(label.get(), {.z = 10});
    setColor(color);
    setLabelText(text);
    return true;
}

void MenuItemRounded::setColor(ButtonColor to) {
    background = NineSlice::frame(look(to).frame, look(to).cap, getContentSize());
    setPicture(background);
}

void MenuItemRounded::setLabelText(std::string_view text) {
    label->setText(text);
    setContentSize(
        {std::max(smallest.width, label->width() + 24), std::max(smallest.height, label->height() + 15)});
}

void MenuItemRounded::setContentSize(Size to) {
    if (background) background->setContentSize(to);
    MenuItemCustom::setContentSize(to);
    label->setPosition({to.width / 2, to.height / 2 + 2});
}

MenuItemRounded* button(std::string_view key, OnTap onTap, ButtonColor color) {
    return MenuItemRounded::create(text(key), color, std::move(onTap));
}
