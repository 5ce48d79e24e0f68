#include "Classes/Common/Alert.h"

#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "engine/base/post.h"
#include "engine/java/device.h"
#include "engine/scene/scene.h"

#include <algorithm>

static const Window windows[] = {{"ExitPopup", [] { return ExitPopup::create(); }},
                                 {"Alert", [] { return Alert::create("Title", "Text"); }}};

static constexpr float buttonBand = 60, topBand = 20;

static void wrap(Label* label, float width) {  // 0: not at all
    TextStyle style = label->getStyle();
    style.box.width = width;
    label->setStyle(style);
}

bool Alert::setUp(std::string_view title, std::string_view message, PopupType type) {
    if (!Popup::setUp(type, Director::designSize, night)) return false;
    titleLabel = add(Label::create("", {.size = 22, .bold = true, .color = black}), {.anchor = {0.5f, 1}});
    textLabel = add(Label::create("", {.size = 20, .color = black}));
    buttonMenu = add(Menu::of());
    setTitleText(title, message);
    setMenuItems(button("ok", [this] { hide(); }));
    return true;
}

void Alert::setTitleText(std::string_view title, std::string_view message, float widest) {
    titleLabel->setText(title);
    Size screen{widest, Director::designSize.height - 20};
    wrap(textLabel, 0);
    textLabel->setText(message);
    float wide = textLabel->width() + 60;
    if (wide > screen.width) wrap(textLabel, screen.width - 60);
    float titleBand = title.empty() ? 0 : titleLabel->height() + 10, bar = titleBar ? titleBar->height() : 0;
    setContentSize({std::clamp(wide, titleBar ? 559.0f : 430.0f, screen.width),
                    std::min(std::max(textLabel->height(), 100.0f) + titleBand + buttonBand + topBand + bar,
                             screen.height)});
}

void Alert::setContentSize(Size to) {
    Popup::setContentSize(to);
    if (!textLabel) return;
    if (textLabel->width() > to.width - 60) wrap(textLabel, to.width - 60);
    float titleBand = titleLabel->getText().empty() ? 0 : titleLabel->height() + 10;
    float top = to.height - (titleBar ? titleBar->height() : 0);
    Size room{to.width - 40, top - buttonBand - titleBand - topBand};
    float words = buttonBand + (room.height + textLabel->height()) / 2;  // their upper edge
    titleLabel->setPosition(
        {to.width / 2, std::clamp(words + titleLabel->height(), top - std::max(titleBand, 18.0f), top - 18)});
    placeText(room);
    buttonMenu->setPosition({to.width / 2, 35});
}

// What is higher than its room scrolls.
void Alert::placeText(Size room) {
    if (list) list->remove();
    list = nullptr;
    textLabel->remove();
    if (textLabel->height() <= room.height + 1) {
        add(textLabel.get(), {.at = {20 + room.width / 2, buttonBand + room.height / 2}});
        return;
    }
    wrap(textLabel, room.width);
    list = add(ScrollView::create(room, textLabel), {.at = {20, buttonBand}});
}

void Alert::setButtons(std::vector<MenuItem*> items) {
    buttonMenu->removeChildren();
    for (MenuItem* item : items) buttonMenu->add(item);
    setCloser(items.back());
    buttonMenu->alignRow(10);
}

// A screen that was only pushed over comes back: there it is closed.
void Alert::onLeave() {
    if (isClosing() || !onLeft) return;
    post([self = Ref(this)] {
        if (self->isClosing()) return;
        self->hide();
        self->onLeft();
    });
}

bool ExitPopup::init() {
    if (!setUp(PopupType::ThickTitle, {432, 203}, {207, 58, 0})) return false;
    setTitle("quitGame", 22);
    add(Label::create(text("wouldYouQuit"), {.size = 20, .color = black, .box = {370, 0}}),
        {.at = {216, 103}});
    addButtons(button("ok", [] { device::exit(); }), cancelButton(this));
    return true;
}

void onceInFront(Node* owner, const Layer* window, std::function<void()> then) {
    Director& director = Director::get();
    if (owner->getScene() == director.running() && director.frontWindow() == window) return then();
    owner->once(0.1, [=] { onceInFront(owner, window, then); });
}

Node* windowHost() {
    Scene* scene = Director::get().running();
    return scene && scene->firstChild() ? scene->firstChild() : scene;
}

static Alert* box(std::string_view message, std::string_view title = "") {
    constexpr float atAGlance = 540;
    Alert* alert = Alert::create(title, message);
    alert->setTitleText(title, message, atAGlance);
    if (Node* host = windowHost()) alert->show(host);
    return alert;
}

// A button that closes the box and then goes on.
static MenuItemRounded* closing(Alert* alert, std::string_view key, std::function<void()> then,
                                ButtonColor color = ButtonColor::Go) {
    auto close = [alert, then = std::move(then)] {
        alert->hide();
        if (then) then();
    };
    return button(key, close, color);
}

void noticeText(std::string_view message, std::function<void()> then, NoticeOptions options) {
    Alert* alert = box(message, options.title);
    alert->setBackKeyEnabled(!options.stays);
    alert->setMenuItems(options.stays ? button(options.button, then) : closing(alert, options.button, then));
    if (!options.follows) return;
    static WeakRef<Alert> last;  // a second upload that is refused says the same
    if (last) last->hide();
    last = alert;
    alert->setOnLeft([=, message = std::string(message)] { noticeText(message, then, options); });
}

void notice(std::string_view key, std::function<void()> then, NoticeOptions options) {
    noticeText(text(key), std::move(then), options);
}

void ask(std::string_view message, std::function<void()> ifOk, std::function<void()> otherwise) {
    Alert* alert = box(message);
    alert->setMenuItems(closing(alert, "ok", std::move(ifOk)),
                        closing(alert, "cancel", std::move(otherwise), ButtonColor::Cancel));
}

void askAgain(Node* owner, std::function<void()> again, std::function<void()> givenUp) {
    ask(text("networkError"), whileAlive(owner, std::move(again)), whileAlive(owner, std::move(givenUp)));
}
