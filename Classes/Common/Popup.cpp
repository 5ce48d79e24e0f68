#include "Classes/Common/Popup.h"

#include "Classes/Manager/CSVManager.h"
#include "engine/base/text.h"

#include <algorithm>
#include <utility>

static constexpr Rect frameCap{16, 16, 12, 12}, titleCap{16, 16, 12, 1};

bool Popup::setUp(PopupType type, Size size, Color titleColor) {
    if (!Layer::init()) return false;
    setBackKeyEnabled(true);
    setPositionIsAnchor(true);
    setCascade(true, true);
    setTouchEnabled(true);
    struct Frames {
        const char *background, *titleBar;
    };
    static constexpr Frames frames[] = {{"scale9/pop_bg", nullptr},
                                        {"scale9/pop_bg", "scale9/pop_head_thin"},
                                        {"scale9/pop_bg", "scale9/pop_head_thick"},
                                        {"scale9/pop", "scale9/pop_main"},
                                        {nullptr, nullptr}};
    const Frames& look = frames[static_cast<size_t>(type)];
    if (look.background) background = add(NineSlice::frame(look.background, frameCap));
    if (look.titleBar) titleBar = add(NineSlice::frame(look.titleBar, titleCap), {.anchor = {0.5f, 1}});
    if (titleBar) titleBar->setColor(titleColor);
    setContentSize(size);
    return true;
}

void Popup::setContentSize(Size to) {
    Layer::setContentSize(to);
    if (background) {
        background->setContentSize(to);
        background->setPosition(to.middle());
    }
    if (titleBar) {
        titleBar->setContentSize({to.width, titleBar->height()});
        titleBar->setPosition({to.width / 2, to.height});
    }
}

void Popup::setVisible(bool on) {
    Layer::setVisible(on);
    if (dimLayer) dimLayer->setVisible(on);
}

void Popup::setTitleNode(Node* title) {
    float y = titleBar ? titleBar->getPosition().y - titleBar->height() / 2 : height();
    title->setPositionIsAnchor(true);
    add(title, {.at = {width() / 2, y}, .anchor = {0.5f, 0.5f}});
}

void Popup::setTitle(std::string_view key, float size) {
    setTitleNode(
        Label::create(text(key), {.size = size, .bold = true, .outline = 2, .outlineColor = {43, 42, 76}}));
}

void Popup::setMakerTitle() {
    titleBar->setCascadeOpacity(true);
    titleBar->add(Label::create("parvolen", {.size = 25}),
                  {.at = {20, titleBar->height() / 2}, .anchor = {0, 0.5f}});
}

Menu* Popup::addRow(std::vector<MenuItem*> items) {
    Menu* row = add(Menu::of(), {.at = {width() / 2, 38}, .z = 1});
    for (MenuItem* item : items) row->add(item);
    row->alignRow();
    if (!closer) closer = items.back();
    return row;
}

MenuItem* Popup::addExit(std::string_view frame, Point at, std::function<void()> onTap) {
    if (!onTap) onTap = [this] { hide(); };
    MenuItem* exit = MenuItemCustom::create(frame, std::move(onTap));
    add(Menu::of(exit), {.at = at, .z = z});
    setCloser(exit);
    return exit;
}

float Popup::addWords(float width, const std::vector<Words>& texts, float below) {
    constexpr float gap = 16, top = 24, buttons = 76, least = 190;
    std::vector<Label*> lines;
    for (auto [text, style] : texts) {
        if (text.empty()) continue;
        TextStyle wrapped = style;
        wrapped.box.width = width - 50;
        lines.push_back(add(Label::create(text, wrapped)));
    }
    float needed = buttons + top + below;
    for (Label* line : lines) needed += line->height() + gap;
    setContentSize({width, std::max(needed, least)});
    float y = height() - top - (height() - needed) / 2;
    for (Label* line : lines) {
        line->setPosition({width / 2, y - line->height() / 2});
        y -= line->height() + gap;
    }
    return y;
}

void Popup::onBackKey() {
    if (closing) return;
    if (closer) closer->fire();
    else hide();
}

// Nothing in a window may stand solid while the window itself comes or goes.
static void fadeTogether(Node* node) {
    if (node->getOpacity() == 255) node->setCascadeOpacity(true);
    for (auto& child : node->children()) fadeTogether(child);
}

void Popup::show(Node* parent, bool animated) {
    isAnimated = animated;
    if (isBlockBg) {
        dimLayer = parent->add(ColorLayer::create(dimColor),
                               {.at = parent->fromScreen({0, 0}), .z = z, .opacity = 0});
        if (animated) dimLayer->run(fadeTo(0.2, 150));
        else dimLayer->setOpacity(150);
    }
    parent->add(this, {.at = parent->fromScreen(Director::designSize.middle()), .z = z});
    setModal(true);
    if (!animated) return;
    fadeTogether(this);
    setScale(0.5f);
    setOpacity(0);
    run(sequence(scaleTo(0.1, 1.1f), scaleTo(0.07, 0.95f), scaleTo(0.05, 1)));
    run(fadeTo(0.15, 255));
}

void Popup::hide() {
    if (closing) return;
    closing = true;
    setModal(false);
    setDeaf(true);  // no button of a closing window can fire again
    if (dimLayer) dimLayer->remove();
    Ref<Popup> self = this;
    if (isAnimated) {
        fadeTogether(this);
        run(easeExponentialOut(fadeTo(0.2, 0)));
        run(sequence(scaleTo(0.2, 2), removeSelf()));
    } else {
        remove();
    }
    if (onClosed) std::exchange(onClosed, {})();
}

bool Popup::hasPopupChild(const Node* node) {
    for (auto& child : node->children())
        if (dynamic_cast<Popup*>(child.get()) || hasPopupChild(child)) return true;
    return false;
}

bool Popup2::setUp(int color) {
    if (!Popup::setUp(PopupType::None)) return false;
    background = add(NineSlice::frame(format("scale9/pop2_%d_bg", color), frameCap));
    closeButton = addExit(format("common/exit_%d", color), {});
    setContentSize({Director::designSize.width - 30, Director::designSize.height - 30});
    return true;
}

void Popup2::setContentSize(Size to) {
    Popup::setContentSize(to);
    if (!closeButton) return;
    Size size = closeButton->getContentSize();
    closeButton->setPosition({to.width - size.width / 2 + 10, to.height - size.height / 2 + 10});
}

MenuItemRounded* cancelButton(Popup* window) {
    return button(
        "cancel", [window] { window->hide(); }, ButtonColor::Cancel);
}
