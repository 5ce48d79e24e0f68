#include "Classes/Guild/GuildCommonLayer.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Screens.h"
#include "Classes/Guild/GuildParts.h"
#include "Classes/Manager/CSVManager.h"
#include "engine/base/text.h"

static const Window window{"GuildMenuLayer", [] { return GuildMenuLayer::create(); }};

bool GuildCommonLayer::setUp(const char* title, const char* saidFirst) {
    if (!Popup::setUp(PopupType::None)) return false;
    comment = saidFirst;
    setIsBlockBg(false);
    add(Sprite::file("guild_bg.jpg"), {.at = getContentSize().middle()});  // with somebody who speaks
    ground = add(Sprite::frame("guild/guildmenu_bg"), {.at = {width() - 3, 3}, .anchor = {1, 0}});
    ground->setCascadeOpacity(true);
    if (title) {
        Sprite* plate = ground->add(Sprite::frame("guild/guild_subject_box"),
                                    {.at = {ground->width() / 2, ground->height()}, .anchor = {0.5f, 1}});
        plate->add(Sprite::frame(title), {.at = plate->getContentSize().middle()});
    }
    addExit("common/exit_2", {width() - 3, ground->height() + 3})->setAnchor({1, 1});

    TextStyle style{.size = 16, .bold = true, .box = {300, 77}, .vertical = VerticalAlign::Center};
    speech = add(AnimatedLabel::create(text(comment), style, 0, 0.03), {.at = {14, 14}, .anchor = {0, 0}});
    add(GuildStatusBar::create(Guild::getInstance()->status, GuildStatusBar::ToLobby));
    return true;
}

void GuildCommonLayer::say(std::string_view text) { speech->setString(text, 0); }

void GuildCommonLayer::openAbove(Popup* window, std::function<void()> closed) {
    say("");
    window->setOnClosed(whileAlive(this, [this, closed = std::move(closed)] {
        say(text(comment));
        if (closed) closed();
    }));
    window->show(this, false);
}

void GuildCommonLayer::addCorner(const char* frame, std::function<void()> onTap) {
    ground->add(Menu::of(), {.at = {0, 0}})
        ->add(MenuItemCustom::create(frame, std::move(onTap)),
              {.at = {40, ground->height() - 25}, .anchor = {0, 1}});
}

bool GuildMenuLayer::init() {
    constexpr int columns = 3, shopLevel = 5;
    if (!setUp(nullptr, "guild_comment_menu")) return false;
    constexpr const char* windows[] = {"GuildMissionLayer", "GuildShopLayer",   "GuildBoardLayer",
                                       "GuildStorageLayer", "GuildInvitePopup", "GuildBufLayer"};
    Menu* menu = ground->add(Menu::of(), {.at = {0, 0}});
    for (int i = 0; i < std::ssize(windows); ++i) {
        bool locked = i == 1 && Guild::getInstance()->level < shopLevel;
        auto open = [=, this] {
            if (locked) return notice("guild_menu_shop");
            openAbove(Screens::createWindow(windows[i]));
        };
        MenuItem* item = menu->add(MenuItemCustom::create(format("guild/menu_%02d", i + 1), open));
        item->setPosition({95 + (item->width() + 3) * static_cast<float>(i % columns),
                           ground->height() - 130 - (item->height() + 10) * static_cast<float>(i / columns)});
        if (locked)
            item->add(Sprite::frame("guild/guild_main_lock"), {.at = item->getContentSize().middle()});
    }
    return true;
}
