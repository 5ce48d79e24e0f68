#include "Classes/Guild/GuildParts.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Pictures/MonsterSpine.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/World/Monster.h"

Ref<Guild> sampleGuild() {
    Ref<Guild> guild = Guild::create();
    guild->no = 1, guild->level = 4, guild->name = "Skyguard", guild->comment = "We fly at dawn.";
    guild->rank = 3, guild->points = 9100, guild->memberCount = 4;
    return guild;
}

Node* monsterFigure(int monster, float scale) {
    return MonsterSpine::of(*Monster::createWithMonsterNo(monster), scale);
}

static Sprite* emblem(std::string_view frame, std::string_view sign) {
    Sprite* box = Sprite::frame(frame);
    box->add(Sprite::frame(sign), {.at = box->getContentSize().middle()});
    return box;
}

Sprite* guildEmblem() { return emblem("guild/emblem_box", "guild/emblem_none"); }
Sprite* smallEmblem(std::string_view frame) { return emblem(frame, "guild/emblem_none_s"); }

// All that such a label may show: writing it anew can mean a look into the database.
static auto valuesOf(const Guild& guild) {
    return std::tuple(guild.no, guild.level, guild.points, guild.money, guild.memberCount);
}

Label* guildLabel(const TextStyle& style, std::function<std::string(const Guild&)> value) {
    const Guild& guild = *Guild::getInstance();
    Label* label = Label::create(value(guild), style);
    label->eachFrame([=, shown = valuesOf(guild)](double) mutable {
        const Guild& now = *Guild::getInstance();
        if (std::exchange(shown, valuesOf(now)) != valuesOf(now)) label->setText(value(now));
    });
    return label;
}

std::string membersText(const Guild& guild) {
    return std::to_string(guild.memberCount) + "/" + text("raidInfo3_2", Guild::getMemberLimit(guild.level));
}

std::string pointsText(const Guild& guild) {
    int next = Guild::getNextLevelExp(guild.level + 1);
    return Util::withCommas(guild.points) + (next ? "/" + Util::withCommas(next) : "");
}

Node* guildPlate(const Guild& guild, Label* members, Label* points) {
    constexpr Point leftMiddle{0, 0.5f};
    Node* plate = Sprite::frame("guild/guildinfo_box");
    float upper = plate->height() / 2 + 10, lower = 20;
    plate->add(fitted(text("dungeonPosition", guild.rank), {.size = 18, .color = black}, 62),
               {.at = {63, upper}, .anchor = leftMiddle});
    plate->add(members, {.at = {plate->width() - 74, upper}, .anchor = leftMiddle});
    plate->add(Sprite::frame("guild/guild_icon_gp"), {.at = {26, lower}});
    plate->add(points, {.at = {plate->width() / 2, lower}});
    return plate;
}

std::string waitText(std::string_view key, int seconds) {
    return text(key, seconds / 3600, seconds % 3600 / 60, seconds % 60);
}

void openLobby() { Screens::open("GuildMainScene", fade(0.3)); }

Param guildNo() { return {"guild_no", std::to_string(Guild::getInstance()->no)}; }

void learnMoney(const Reply& reply) {
    Guild* guild = Guild::getInstance();
    guild->money = reply.integer("money", guild->money);
}

Node* bufGauge(const std::string& fill, int level) {
    Node* bar = gauge("guild/buff_gauge_bg", fill, level, highestBuf);
    bar->add(Sprite::frame("guild/buff_gauge_front"), {.at = bar->getContentSize().middle()});
    return bar;
}

ScrollView* longText(const std::string& words, TextStyle style, Size room) {
    style.box = {room.width, 0};
    return ScrollView::create(room, Label::create(words, style));
}

SearchBox* guildSearch(SearchBox::Search search) {
    return SearchBox::create(text("guild_register2"), [search = std::move(search)](const std::string& name) {
        if (name.empty()) return notice("guild_register");
        if (name.size() == 1) return notice("guild_search_name");
        search(name);
    });
}

// --- the bar ----------------------------------------------------------------------------------------------

bool GuildStatusBar::init(int membership, int back) {
    if (!Layer::init()) return false;
    Sprite* bar = Sprite::frame("guild/guild_info_bg");
    setContentSize(bar->getContentSize());
    setPosition({0, Director::designSize.height - height()});
    add(bar, {.at = getContentSize().middle()});

    constexpr const char* texts[] = {"guild_join_empty", nullptr, "guild_join_wait", "guild_join_accept",
                                     "guild_join_empty"};
    if (membership == Member) addGuild();
    else if (membership >= 0 && membership < std::ssize(texts))
        add(fitted(text(texts[membership], Guild::getInstance()->name), {.size = 20}, 540),
            {.at = {70, height() / 2 + 3}, .anchor = {0, 0.5f}});

    Node* money = addBox(width() - 30, 100, "guild/guild_icon_cash");
    money->add(guildLabel({.size = 16}, [](const Guild& guild) { return Util::withCommas(guild.money); }),
               {.at = money->getContentSize().middle()});

    auto leave = [=](MenuItem* item) {
        item->setEnabled(false);
        if (back == ToLobby) return openLobby();
        Guild::deleteInstance();
        Screens::open("Worldmap", fade(0.3));
    };
    add(Menu::of(MenuItemCustom::create("guild/guild_info_back", leave)), {.at = {28, height() / 2 + 3}});
    return true;
}

Node* GuildStatusBar::addBox(float right, float width, std::string_view icon) {
    Node* box = add(NineSlice::frame("guild/guild_info_box", {5, 5, 2, 2}, {width, 22}),
                    {.at = {right, height() / 2 + 2}, .anchor = {1, 0.5f}});
    box->add(Sprite::frame(icon), {.at = {0, box->height() / 2}});
    return box;
}

void GuildStatusBar::addGuild() {
    constexpr float left = 60;
    float middle = height() / 2 + 2;
    Node* sign = add(smallEmblem(), {.at = {left, middle}, .anchor = {0, 0.5f}});
    TextStyle small{.size = 16};
    add(guildLabel({.size = 18},
                   [](const Guild& guild) { return "Lv" + std::to_string(guild.level) + " " + guild.name; }),
        {.at = {left + sign->width() + 6, middle}, .anchor = {0, 0.5f}});
    Node* points = addBox(466, 192, "guild/guild_icon_gp");
    points->add(guildLabel(small, pointsText), {.at = {points->width() / 2 + 6, points->height() / 2}});
    Node* members = addBox(602, 100, "guild/guild_icon_people");
    members->add(guildLabel(small, membersText), {.at = {members->width() / 2 + 6, members->height() / 2}});
}
