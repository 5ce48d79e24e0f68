#include "Classes/Guild/GuildLevelupPopup.h"

#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Guild/GuildParts.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/SoundManager.h"
#include "engine/base/text.h"

static const Window window{"GuildLevelupPopup", [] { return GuildLevelupPopup::create(sampleGuild()); }};
static const Window trophies{"GuildTrophyLayer", [] { return GuildTrophyLayer::create(); }};

bool GuildLevelupPopup::init(const Guild* guild) {
    if (!setUp(PopupType::Plain, {420, 270})) return false;
    SoundManager::getInstance()->playEffect("guild_lvup.mp3");
    float middle = width() / 2;
    add(Sprite::frame("common/ribbon"), {.at = {middle, height()}});
    add(Sprite::frame("common/txt_lvup"), {.at = {middle, height() + 14}});

    constexpr Point topMiddle{0.5f, 1};
    Node* levels =
        add(Sprite::frame("guild/guild_lv_bg"), {.at = {middle, height() - 26}, .anchor = topMiddle});
    TextStyle style{.size = 20, .bold = true};
    float y = levels->height() / 2;
    levels->add(Label::create(std::to_string(guild->level - 1), style),
                {.at = {levels->width() / 2 - 35, y}});
    levels->add(Label::create(std::to_string(guild->level), style), {.at = {levels->width() - 28, y}});
    Node* light =
        add(Sprite::frame("guild/guild_lv_bg2"), {.at = {middle, height() - 66}, .anchor = topMiddle});
    light->add(guildEmblem(), {.at = light->getContentSize().middle()});
    add(fitted(text("guild_level_up", guild->name), {.size = 20, .color = black}, width() - 40),
        {.at = {middle, 83}});
    addButtons(button("ok", [this, level = guild->level] {
        hide();
        if (!Guild::getBufData(level).empty()) Screens::openWindow({"GuildBufUpgradePopup", level});
    }));
    return true;
}

bool GuildTrophyLayer::init() {
    constexpr int count = 9, columns = 3;
    if (!setUp(PopupType::None)) return false;
    Sprite* board = add(Sprite::frame("guild/guild_trophy_bg"), {.at = getContentSize().middle()});
    for (int i = 0; i < count; ++i) {
        Sprite* trophy = Sprite::frame(format("guild/trophy%02d", i + 1));
        Point at{trophy->width() * static_cast<float>(i % columns) + 238,
                 board->height() - 40 - (trophy->height() + 13) * static_cast<float>(i / columns)};
        board->add(trophy, {.at = at, .anchor = {0.5f, 1}});
    }
    Node* stars = board->add(Sprite::frame("guild/guild_trophy_starbox"),
                             {.at = {board->width() - 20, 10}, .anchor = {1, 0}});
    stars->add(Sprite::frame("guild/mission_star"), {.at = {0, stars->height() / 2}});
    addExit("common/exit_2", {width() - 10, height() - 10})->setAnchor({1, 1});
    return true;
}
