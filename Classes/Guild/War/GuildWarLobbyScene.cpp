#include "Classes/Guild/War/GuildWarLobbyScene.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Pictures/DragonPictures.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Guild/GuildParts.h"
#include "Classes/Guild/War/GuardianPopups.h"
#include "Classes/Guild/War/GuildWarScene.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Session/Request.h"
#include "engine/base/clock.h"

static const Screen screen{"GuildWarLobbyScene", GuildWarLobbyScene::createScene};

static constexpr float pointsRight = 252;  // in a row
static constexpr Color brown{96, 57, 19}, gold{255, 214, 70};

bool GuildWarLobbyScene::init() {
    if (!Layer::init()) return false;
    setBackKeyEnabled(true);
    add(Sprite::file("wh1_guild_raid.jpg"), {.at = getContentSize().middle()});
    constexpr Size size{785, 430};
    panel = add(NineSlice::frame("guild/guild_popup1", {30, 90, 15, 15}, size),
                {.at = {width() / 2, 0}, .anchor = {0.5f, 0}});
    add(guildSearch([this](const std::string& name) { search(name); }), {.at = {20, 380}});
    panel->add(fitted(text("guild_main_fight"), {.size = 24, .bold = true, .color = gold, .outline = 2}, 280),
               {.at = {470, 400}});
    Node* purse =
        panel->add(NineSlice::frame("guild/guild_info_box", {}, {120, 25}), {.at = {size.width - 90, 400}});
    purse->add(Sprite::frame("guild/guild_stone_2"), {.at = {purse->width() - 6, 13}});
    pieces = purse->add(Label::create("", {.size = 17, .bold = true, .color = yellow}),
                        {.at = {purse->width() - 26, 13}, .anchor = {1, 0.5f}});

    Node* enemies = panel->add(Sprite::frame("guild/guild_popup_box8"), {.at = {16, 18}, .anchor = {0, 0}});
    TextStyle head{.size = 20, .bold = true};
    float top = enemies->height() - 20;
    enemies->add(fitted(text("mine_rank"), head, 60), {.at = {14, top}, .anchor = {0, 0.5f}});
    enemies->add(fitted(text("guild_popup_name"), head, 100), {.at = {100, top}, .anchor = {0, 0.5f}});
    enemies->add(fitted(text("guild_war_point"), head, 80),
                 {.at = {pointsRight + 8, top}, .anchor = {1, 0.5f}});
    table = enemies->add(TableView::create({enemies->width() - 8, enemies->height() - 44},
                                           {.count = [this] { return static_cast<int>(guilds.size()); },
                                            .size = {0, 52},
                                            .cell = [this](Node* row, int index) { fillRow(row, index); }}),
                         {.at = {4, 6}});
    ownBox =
        panel->add(Sprite::frame("guild/guild_popup_box6"), {.at = {size.width - 16, 18}, .anchor = {1, 0}});
    add(GuildStatusBar::create(Member, GuildStatusBar::ToLobby));
    requestList();
    GuildWarScene::resumeFight(this, [] {});
    return true;
}

void GuildWarLobbyScene::onBackKey() { openLobby(); }

static void openAnew() { Screens::open("GuildWarLobbyScene", fade(0.3)); }

void GuildWarLobbyScene::requestList() {
    request(this, "guild/get_guardians_data.php", {guildNo()},
            [this](const Reply& reply) { parseList(reply); });
}

void GuildWarLobbyScene::parseList(const Reply& reply) {
    int64_t now = reply.big("curTime");
    guilds.clear();
    own.reset();
    for (Reply row : reply["guildList"]) guilds.push_back(WarGuild::read(row, now));
    if (reply["myData"].size()) {
        own = WarGuild::read(reply["myData"][size_t{0}], now);
        if (own->guild->level) {
            Guild::getInstance()->level = own->guild->level;
            Guild::getInstance()->points = own->guild->points;
        }
    }
    // The war has worn its guardian down since the list was made.
    for (Reply row : reply["enemyData"]) enemy = WarGuild::read(row, now);
    for (Reply row : reply["myData"])
        if (enemy) {
            enemy->warEnd = own->warEnd;
            enemy->hp = row.integer("enemy_hp");
            enemy->att = row.integer("enemy_att");
            enemy->def = row.integer("enemy_def");
        }
    std::vector<Event> log;
    for (Reply row : reply["logList"])
        log.push_back({WarGuild::read(row, now), row.text("type") == "att", row.integer("success") == 1});
    if (reply.has("piece")) pieces->setText(Util::withCommas(reply.integer("piece")));
    for (Event& event : log) event.other.isOpen = !obstacleTo(event.other);
    table->reload();
    ownBox->removeChildren();
    showOwn();
    showLog(log);
}

void GuildWarLobbyScene::search(const std::string& name) {
    request(this, "guild/get_search_info.php", {{"name", name}}, [this](const Reply& reply) {
        if (reply.integer("rs") == 2) notice("guild_not_exist");
        if (reply.integer("rs") != 1) return;
        guilds.clear();
        for (Reply row : reply["myData"]) guilds.push_back(WarGuild::read(row, 0));
        table->reload();
        table->toStart();
    });
}

// --- the others -------------------------------------------------------------------------------------------

void GuildWarLobbyScene::fillRow(Node* row, int index) {
    const WarGuild& one = guilds[static_cast<size_t>(index)];
    constexpr Point left{0, 0.5f};
    float y = row->height() / 2;
    Node* plate = row->add(NineSlice::frame("guild/guild_br_s1", {12, 12, 2, 2}, {row->width() - 4, 48}),
                           {.at = {row->width() / 2, y}});
    y = plate->height() / 2;
    plate->add(fitted(text("dungeonPosition", index + 1), {.size = 18, .color = black}, 40),
               {.at = {8, y}, .anchor = left});
    plate->add(smallEmblem("guild/guild_ranking_box2"), {.at = {70, y}, .scale = 0.75f});
    plate->add(fitted("Lv." + std::to_string(one.guild->level) + "  " + one.guild->name,
                      {.size = 18, .bold = true, .color = black}, 104),
               {.at = {92, y}, .anchor = left});
    plate->add(fitted(Util::withCommas(one.guild->points), {.size = 15, .color = brown}, 48),
               {.at = {pointsRight, y}, .anchor = {1, 0.5f}});
    MenuItem* attack = MenuItemCustom::create("guild/guild_bt_07", [this, one] { onClickCell(one); });
    attack->add(
        fitted(text("war_mission_title_8"), {.size = 17, .bold = true, .outline = 1}, attack->width() - 16),
        {.at = attack->getContentSize().middle()});
    attack->setScale(0.88f);
    plate->add(Menu::of(attack), {.at = {plate->width() - 53, y}});
}

const char* GuildWarLobbyScene::obstacleTo(const WarGuild& other) const {
    if (!own) return "guild_raid_att_guardian";
    if (other.isOwn()) return "guild_rain_my_guild";
    if (enemy) return other.guild->no == enemy->guild->no ? nullptr : "guild_rain_in_war";
    return other.isOpen ? nullptr : "guild_rain_fight_ready";
}

void GuildWarLobbyScene::onClickCell(const WarGuild& other) {
    const char* obstacle = obstacleTo(other);
    if (obstacle && !isWarOver()) return notice(obstacle);
    showGuardian(other);
}

bool GuildWarLobbyScene::isWarOver() const {
    return enemy && enemy->warEnd && enemy->warEnd <= Clock::seconds();
}

// That of the enemy is as weak as the war has left it, and strong again when the time is over.
void GuildWarLobbyScene::showGuardian(const WarGuild& other) {
    if (isWarOver()) return openAnew();
    bool isEnemy = enemy && other.guild->no == enemy->guild->no;
    GuildWarGuardianInfoPopup::create(isEnemy ? *enemy : other)->show(this);
}

// --- the own guild ----------------------------------------------------------------------------------------

// Some worlds have each guardian among their dragons, too.
static Node* portraitOf(int guardian) {
    constexpr int toDragon = 140, grown = 40;
    Dragon* dragon = Dragon::getDragon(guardian + toDragon);
    if (!dragon) return monsterFigure(guardian, 0.17f);
    dragon->setLevel(grown);
    return getThumbnailSprite(*dragon);
}

void GuildWarLobbyScene::showOwn() {
    Size size{ownBox->width() - 20, 88};
    Node* box = ownBox->add(NineSlice::frame("guild/txt_box", {10, 10, 5, 5}, size),
                            {.at = {ownBox->width() / 2, 8}, .anchor = {0.5f, 0}});
    TextStyle style{.bold = true, .color = yellow};
    auto refresh = whileAlive(this, [this] { requestList(); });
    if (!own) {
        box->add(fitted(text("guild_raid_guardian_select"), style, size.width - 20),
                 {.at = {size.width / 2, 67}});
        bool isMaster = Guild::getInstance()->grade < 2;
        auto choose = [=, this] {
            if (!isMaster) return notice("guild_raid_select_master");
            GuildWarSelectGuardianPopup::create(refresh)->show(this);
        };
        MenuItemRounded* item =
            button("guild_raid_guardian_select2", choose, isMaster ? ButtonColor::Go : ButtonColor::Cancel);
        item->setContentSize({150, 40});
        box->add(Menu::of(item), {.at = {size.width / 2, 30}});
        return;
    }
    constexpr Point left{0, 0.5f};
    constexpr float x = 96;
    box->add(portraitOf(own->monster), {.at = {48, size.height / 2}});
    box->add(fitted(text("guild_raid_guardian", own->guild->name), style, size.width - x - 10),
             {.at = {x, 68}, .anchor = left});
    style.size = 17;
    box->add(Label::create(text("guild_raid_level", own->level), style), {.at = {x, 43}, .anchor = left});
    box->add(Label::create(text("guild_raid_grade", own->grade), style), {.at = {x, 20}, .anchor = left});
    auto open = [=, this] { GuildWarGuardianInfoPopup::create(*own, refresh)->show(this); };
    MenuItemRounded* info = button("guild_raid_info", open);
    info->setContentSize({90, 40});
    box->add(Menu::of(info), {.at = {size.width - 55, 30}});
}

void GuildWarLobbyScene::showLog(const std::vector<Event>& log) {
    Size size{ownBox->width() - 20, ownBox->height() - 118};
    Node* box = ownBox->add(NineSlice::frame("guild/guild_mainbox_2", {}, size),
                            {.at = {ownBox->width() / 2, ownBox->height() - 8}, .anchor = {0.5f, 1}});
    box->add(fitted("<" + text("guild_raid_log") + ">", {.size = 20, .bold = true, .color = brown},
                    size.width - 20),
             {.at = {size.width / 2, size.height - 20}});
    if (log.empty()) {
        box->add(Label::create(text("guild_raid_war_empty"), {.size = 21, .bold = true, .color = brown}),
                 {.at = size.middle()});
        return;
    }
    auto fill = [log, this](Node* row, int index) {
        static constexpr const char* keys[2][2] = {{"guild_raid_war_def_fail", "guild_raid_war_def_success"},
                                                   {"guild_raid_war_att_fail", "guild_raid_war_att_success"}};
        const Event& event = log[static_cast<size_t>(index)];
        Size plateSize{row->width() - 56, 32};
        Node* plate = row->add(NineSlice::frame("guild/guild_mainbox_txtbox", {10, 10, 5, 5}, plateSize),
                               {.at = {4, row->height() / 2}, .anchor = {0, 0.5f}});
        plate->add(fitted(text(keys[event.isAttack][event.isWon], event.other.guild->name),
                          {.size = 16, .color = black}, plateSize.width - 20),
                   {.at = {10, plateSize.height / 2}, .anchor = {0, 0.5f}});
        auto look = [other = event.other, this] { showGuardian(other); };
        MenuItem* item = MenuItemCustom::create("guild/guild_bt_find", look);
        item->setScale(0.75f);
        row->add(Menu::of(item), {.at = {row->width() - 26, row->height() / 2}});
    };
    box->add(TableView::create({size.width - 10, size.height - 46},
                               {.count = [count = std::ssize(log)] { return static_cast<int>(count); },
                                .size = {0, 38},
                                .cell = fill}),
             {.at = {5, 6}});
}
