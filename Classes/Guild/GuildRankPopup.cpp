#include "Classes/Guild/GuildRankPopup.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Guild/GuildCreateLayer.h"
#include "Classes/Guild/GuildParts.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Util.h"
#include "Classes/Session/Request.h"

static const Window window{"GuildRankPopup", [] { return GuildRankPopup::create(); }};

static constexpr Size rowSize{720, 52};

// --- a list -----------------------------------------------------------------------------------------------

bool GuildRankList::init(int period) {
    if (!Layer::init()) return false;
    constexpr float middle = 400;
    table = add(TableView::create({rowSize.width, 281},
                                  {.count = [this] { return static_cast<int>(guilds.size()); },
                                   .size = {0, 56},
                                   .cell =
                                       [this](Node* cell, int index) {
                                           cell->add(createRow(guilds[static_cast<size_t>(index)]),
                                                     {.at = cell->getContentSize().middle()});
                                       }}),
                {.at = {middle - rowSize.width / 2, 16}});
    add(guildSearch([this](const std::string& name) { search(name); }), {.at = {430, 381}});

    request(this, "guild/guild_ranking.php", {{"state", std::to_string(period + 1)}},
            [this](const Reply& reply) {
                take(reply["rankings"]);
                suggest(reply);
            });
    return true;
}

GuildRankList::Ranked GuildRankList::read(const Reply& row) {
    Ref<Guild> guild = Guild::create();
    guild->no = row.integer("no");
    guild->rank = row.integer("rank");
    guild->name = row.text("name");
    guild->comment = row.text("comment");
    guild->level = row.integer("level");
    guild->points = row.integer("point2");
    guild->memberCount = row.integer("member");
    return {guild, row.integer("point")};
}

void GuildRankList::take(const Reply& rows) {
    guilds.clear();
    for (Reply row : rows) guilds.push_back(read(row));
    table->reload();
}

void GuildRankList::suggest(const Reply& reply) {
    constexpr Point place{400, 340};
    if (reply.integer("rs", -1) != 0) {
        add(fitted(text("guild_suggest_empty"), {.size = 25}, rowSize.width), {.at = place});
        return;
    }
    Node* row = add(createRow(read(reply)), {.at = place});
    row->add(Sprite::frame("guild/ranking_push"), {.at = {2, row->height()}});
}

Node* GuildRankList::createRow(const Ranked& ranked) {
    const Guild& guild = *ranked.guild;
    constexpr float y = rowSize.height / 2;
    constexpr Point left{0, 0.5f}, right{1, 0.5f};
    TextStyle bold{.size = 20, .bold = true, .color = black};
    Node* row = NineSlice::frame("guild/guild_br_s1", {}, rowSize);
    row->add(fitted(text("dungeonPosition", guild.rank), {.size = 20, .color = black}, 60),
             {.at = {14, y}, .anchor = left});
    row->add(smallEmblem("guild/guild_ranking_box2"), {.at = {102, y}});
    row->add(fitted("Lv." + std::to_string(guild.level) + "  " + guild.name, bold, 170),
             {.at = {134, y}, .anchor = left});
    auto value = [&](float x, float width, const char* icon, const std::string& shown) {
        Node* plate = row->add(NineSlice::frame("guild/guild_ranking_box", {}, {width, 30}),
                               {.at = {x, y}, .anchor = left});
        plate->add(Sprite::frame(icon), {.at = {16, 15}});
        plate->add(Label::create(shown, bold), {.at = {width - 10, 15}, .anchor = right});
    };
    value(315, 180, "guild/guild_icon_gp", Util::withCommas(ranked.points));
    value(520, 90, "guild/guild_icon_people", std::to_string(guild.memberCount));
    auto look = [guild = ranked.guild] { GuildInfoLayer::create(guild)->show(windowHost()); };
    row->add(Menu::of(MenuItemCustom::create("guild/guild_bt_find", look)), {.at = {rowSize.width - 34, y}});
    return row;
}

void GuildRankList::search(const std::string& name) {
    request(this, "guild/search_guild.php", {{"name", name}}, [this](const Reply& reply) {
        if (reply.integer("rs") == 1) take(reply["guildList"]);
        if (reply.integer("rs") == 2) notice("guild_not_exist");
    });
}

// --- the window -------------------------------------------------------------------------------------------

bool GuildRankPopup::init() {
    if (!setUp(PopupType::None)) return false;
    constexpr Size size{785, 430}, inner{760, 365};
    Node* board = add(NineSlice::frame("guild/guild_popup1", {30, 90, 15, 15}, size),
                      {.at = {width() / 2, 0}, .anchor = {0.5f, 0}});
    Node* paper = board->add(NineSlice::frame("guild/guild_ranking_bg", {}, inner),
                             {.at = {size.width / 2, 8}, .anchor = {0.5f, 0}});
    paper->add(Sprite::frame("guild/guild_ranking_line"), {.at = {inner.width / 2, inner.height - 65}});

    std::vector<Tab> looks;
    for (const char* key : {"colosseum_week", "colosseum_all"}) {
        auto look = [&](const char* frame) {
            Sprite* tab = Sprite::frame(frame);
            tab->add(fitted(text(key), {.size = 20, .bold = true}, tab->width() - 20),
                     {.at = tab->getContentSize().middle()});
            return tab;
        };
        looks.push_back({look("guild/guild_ranking_tab2"), look("guild/guild_ranking_tab1")});
    }
    constexpr float left = 28, gap = 8;
    float step = looks[0].usual->width() + gap;
    tabs = add(TabGroup::create(std::move(looks), step, [this](int period) { changeTab(period); }),
               {.at = {left + step - gap / 2, 397}});
    addExit("common/exit_2", {width() - 10, size.height})->setAnchor({1, 1});
    add(GuildStatusBar::create(Guild::getInstance()->status, GuildStatusBar::ToLobby));
    return true;
}

void GuildRankPopup::show(Node* parent, bool animated) {
    Popup::show(parent, animated);
    tabs->choose(0);
}

void GuildRankPopup::changeTab(int period) {
    auto& list = lists[static_cast<size_t>(period)];
    if (!list) list = add(GuildRankList::create(period));
    for (auto* each : lists)
        if (each) each->setVisible(each == list);
}
