#include "Classes/War/StartWarPopup.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/WarRequest.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Model/Player/Honor.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Model/World/WarManager.h"
#include "Classes/Session/LoginManager.h"
#include "engine/base/events.h"
#include "engine/base/text.h"
#include "engine/java/device.h"

static const Window start{"StartWarPopup", [] { return StartWarPopup::create(); }};
static const Window chooseSide{"ChooseWarSidePopup", [] { return ChooseWarSidePopup::create(); }};

bool StartWarPopup::init() {
    constexpr Size around{60, 205};  // the words
    if (!setUp(PopupType::ThickTitle, {450, 400}, red)) return false;
    std::string story = text("warIntroComment2", WarManager::getInstance()->warCost);
    TextStyle style{.size = 18, .color = black, .box = {390, 0}};
    bool isHigh =
        Label::measure(story, style).height + around.height > 0.75f * (style.box.width + around.width);
    if (isHigh) style.box.width += 50;
    Label* words = Label::create(story, style);
    float wide = style.box.width + around.width;
    setContentSize({wide, words->height() + around.height});
    Point middle = getContentSize().middle() + Point{0, 10};
    add(NineSlice::frame("scale9/pop_gray", {20, 20, 4, 4}, {wide - 20, words->height() + 85}),
        {.at = middle});
    add(words, {.at = middle});
    setTitleNode(Label::create(text("warIntroComment1"),
                               {.size = 20, .bold = true, .outline = 2, .outlineColor = night}));
    float bar = titleBar->height() / 2;
    titleBar->add(Sprite::frame("war/icon_light_s"), {.at = {30, bar}});
    titleBar->add(Sprite::frame("war/icon_dark_s"), {.at = {wide - 30, bar}});
    addButtons(button("join", [this] { join(); }), cancelButton(this));
    return true;
}

void StartWarPopup::join() {
    hide();
    int cost = WarManager::getInstance()->warCost;
    if (UserStatus::getCash() >= cost) ChooseWarSidePopup::create()->show(windowHost());
    else ask(text("noWarCost", cost), [] { Screens::push("Cash", fade(0.3)); });
}

static bool isFull(int side) {
    constexpr int mostAhead = 4;
    const WarManager* war = WarManager::getInstance();
    int other = side == WarManager::Light ? WarManager::Dark : WarManager::Light;
    return war->realm(side).users - war->realm(other).users > mostAhead;
}

bool ChooseWarSidePopup::init() {
    if (!setUp(PopupType::None)) return false;
    add(Sprite::frame("language/bg_select_team"), {.at = {width() / 2, height() / 2}});
    const WarManager* war = WarManager::getInstance();
    struct Side {
        int side;
        const char* icon;
        float icons, count;
    };
    for (auto [side, icon, x, countX] : {Side{WarManager::Light, "war/icon_light", 0, 190},
                                         Side{WarManager::Dark, "war/icon_dark", 1, 615}}) {
        MenuItem* choice = MenuItemCustom::create(icon, [this, side = side] { choose(side); });
        float half = choice->width() / 2;
        add(Menu::of(choice), {.at = {x > 0 ? width() - half : half, 270}});
        const WarManager::Realm& realm = war->realm(side);
        if (isFull(side)) add(ColorLayer::create({255, 0, 0, 112}, {202, 47}), {.at = {countX - 100, 76}});
        add(Label::create(format("%d/%d", realm.users, realm.mostUsers),
                          {.size = 30, .bold = true, .outline = 2}),
            {.at = {countX, 100}});
    }
    addExit("common/exit_3", {width() - 30, height() - 30});
    return true;
}

// The server may refuse; only then is it paid for.
void ChooseWarSidePopup::choose(int side) {
    if (isFull(side)) return device::messageBox(text("tooManyUsers"), "");
    auto answered = [this, side](const Reply& reply) {
        constexpr int honor = 6;
        WarManager* war = WarManager::getInstance();
        hide();
        if (reply.has("msg")) {
            war->warCreated = false;
            return events::tell("war_closed");
        }
        if (!war->join(side)) return notice("systemError");
        events::tell("war_joined");
        LoginManager::save();
        Honor::earn(honor);
    };
    updateUserWarData(this, side, answered);
}
