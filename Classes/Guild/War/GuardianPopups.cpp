#include "Classes/Guild/War/GuardianPopups.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Countdown.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Guild/GuildCreateLayer.h"
#include "Classes/Guild/GuildParts.h"
#include "Classes/Guild/War/GuildWarScene.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/World/Monster.h"
#include "Classes/Session/Exchange.h"
#include "Classes/Session/Request.h"
#include "engine/base/clock.h"
#include "engine/base/text.h"

static WarGuild sample() {
    WarGuild one;
    one.guild = Guild::create();
    one.guild->name = "Ember";
    one.monster = WarGuild::firstMonster + 1;
    one.level = 5, one.grade = 3, one.hp = 24000, one.att = 460, one.def = 230, one.pieces = 120;
    one.warEnd = Clock::seconds() + WarGuild::warSeconds;
    return one;
}
static const Window choice{"GuildWarSelectGuardianPopup",
                           [] { return GuildWarSelectGuardianPopup::create([] {}); }};
static const Window info{"GuildWarGuardianInfoPopup",
                         [] { return GuildWarGuardianInfoPopup::create(sample()); }};
static const Window raised{"GuildWarUpgradePopup", [] {
                               return GuildWarUpgradePopup::create(
                                   Reply::parse(R"({"state":2,"dNo":161,"lv":5,"grade":4,"hp":24000,)"
                                                R"("hp2":27000,"att":460,"att2":500,"def":230,"def2":250})"),
                                   [] {});
                           }};

static constexpr Color brown{96, 57, 19}, crimson{184, 32, 36}, green = TextColor::att;
static constexpr Size panelSize{550, 380}, buttonSize{150, 40};

static Node* addStars(Node* to, Point at, int grade) {
    Node* stars = to->add(Node::create(), {.at = at});
    for (int i = 0; i < WarGuild::highest; ++i)
        stars->add(Sprite::frame(i < grade ? "guild/class1_1" : "guild/class1_2"),
                   {.at = {24.0f * static_cast<float>(i), 0}});
    return stars;
}

// --- choosing one -----------------------------------------------------------------------------------------

bool GuildWarSelectGuardianPopup::init(std::function<void()> then) {
    if (!setUp(PopupType::None)) return false;
    chosen = std::move(then);
    Node* title = add(NineSlice::frame("guild/guild_popup2", {16, 16, 12, 12}, {400, 56}),
                      {.at = {width() / 2, height() - 36}});
    title->add(fitted(text("guild_raid_guardian_select3"), {.size = 20, .bold = true, .color = black}, 380),
               {.at = title->getContentSize().middle()});
    for (int i = 0; i < WarGuild::choices; ++i) addGuardian(i);
    addExit("common/exit_1", {width() - 10, height() - 10})->setAnchor({1, 1});
    return true;
}

void GuildWarSelectGuardianPopup::addGuardian(int choice) {
    static constexpr std::pair<const char*, const char*> kinds[] = {
        {"adventure/hp_stat", "changeDragontype1"},
        {"adventure/atk_stat", "changeDragontype3"},
        {"adventure/def_stat", "changeDragontype2"}};
    constexpr Size size{200, 350};
    constexpr float middle = size.width / 2;
    int no = WarGuild::firstMonster + choice;
    Ref<Monster> monster = Monster::createWithMonsterNo(no);
    Node* panel = add(NineSlice::frame("scale9/pop_bg", {16, 16, 12, 12}, size),
                      {.at = {width() / 2 + size.width * static_cast<float>(choice - 1), 220}});
    panel->add(fitted(monster->getName(), {.size = 25, .bold = true, .color = black}, size.width - 36),
               {.at = {middle, size.height - 28}});
    auto [icon, kind] = kinds[choice];
    Label* words = panel->add(Label::create(text(kind), {.size = 22, .bold = true, .color = black}),
                              {.at = {middle + 14, size.height - 62}});
    panel->add(Sprite::frame(icon), {.at = {middle - words->width() / 2 - 10, size.height - 62}});

    Node* values =
        panel->add(NineSlice::frame("guild/text_cell", {10, 10, 2, 2}, {150, 80}), {.at = {middle, 226}});
    std::string lines[] = {text("guild_raid_hp_num", monster->getHp()),
                           text("guild_raid_att_num", monster->getAtt()),
                           text("guild_raid_def_num", monster->getDef())};
    for (int i = 0; i < 3; ++i)
        values->add(fitted(lines[i], {.bold = true}, 126), {.at = {75, 62 - 22.0f * static_cast<float>(i)}});
    panel->add(monsterFigure(no, 0.2f), {.at = {middle, 122}});
    MenuItem* item = button("selectDragon", [=, this] { choose(choice); });
    item->setContentSize({90, 40});
    panel->add(Menu::of(item), {.at = {middle, 36}});
}

void GuildWarSelectGuardianPopup::choose(int choice) {
    auto send = [=, this] {
        request(this, "guild/set_guardian.php", {guildNo(), {"select_no", std::to_string(choice)}},
                [this](const Reply&) {
                    hide();
                    chosen();
                },
                {.wanted = Wanted::AnyReply});
    };
    ask(text("guild_raid_select_guardian"), whileAlive(this, send));
}

// --- one guardian -----------------------------------------------------------------------------------------

bool GuildWarGuardianInfoPopup::init(const WarGuild& of, std::function<void()> then) {
    if (!setUp(PopupType::None)) return false;
    guild = of;
    raised = std::move(then);
    Node* panel = add(NineSlice::frame("guild/guild_popup1", {30, 90, 15, 15}, panelSize),
                      {.at = getContentSize().middle()});
    panel->add(fitted(text("guild_raid_guardian", "<" + guild.guild->name + ">"), {.size = 23, .bold = true},
                      panelSize.width - 120),
               {.at = {panelSize.width / 2, panelSize.height - 34}});
    addExit("common/exit_2", getContentSize().middle() + Point{panelSize.width / 2, panelSize.height / 2})
        ->setAnchor({1, 1});

    constexpr float left = 135;
    Node* plate =
        panel->add(NineSlice::frame("guild/txt_box", {10, 10, 2, 2}, {200, 60}), {.at = {left, 270}});
    plate->add(
        fitted(Monster::createWithMonsterNo(guild.monster)->getName(), {.size = 23, .bold = true}, 180),
        {.at = plate->getContentSize().middle()});
    panel->add(monsterFigure(guild.monster, 0.4f), {.at = {left, 150}});
    auto look = [this] { GuildInfoLayer::create(guild.guild)->show(this); };
    panel->add(Menu::of(MenuItemCustom::create("guild/guild_bt_find", look)), {.at = {40, 40}});
    addClock(panel);

    Node* stats = panel->add(NineSlice::frame("guild/guild_popup_box7", {}, {264, 290}),
                             {.at = {panelSize.width - 16, 14}, .anchor = {1, 0}});
    float middle = stats->width() / 2;
    stats->add(Label::create(text("guild_raid_guardian_lv", guild.level),
                             {.size = 20, .bold = true, .color = yellow}),
               {.at = {middle, 268}});
    stats->add(fitted(text("guild_raid_upgrade"), {.bold = true}, 100), {.at = {68, 240}});
    addStars(stats, {134, 240}, guild.grade);
    struct {
        const char* icon;
        int value;
        Color color;
    } const values[] = {{"common/lv_hp", guild.hp, crimson},
                        {"common/lv_atk", guild.att, TextColor::att},
                        {"common/lv_def", guild.def, TextColor::def}};
    float y = 200;
    for (auto& [icon, value, color] : values) {
        stats->add(Sprite::frame(icon), {.at = {74, y}});
        stats->add(Label::create(Util::withCommas(value), {.size = 18, .bold = true, .color = color}),
                   {.at = {126, y}, .anchor = {0, 0.5f}});
        y -= 32;
    }
    if (guild.isOwn()) return addUpgrades(stats), true;
    MenuItemRounded* attack = button(
        "war_mission_title_8", [this] { onClickAttackBtn(); },
        guild.isOpen ? ButtonColor::Guild6 : ButtonColor::Cancel);
    attack->setEnabled(guild.isOpen);
    attack->setContentSize(buttonSize);
    stats->add(Menu::of(attack), {.at = {middle, 46}});
    return true;
}

// When the war's time runs out, its guardian is as it was, and the lobby has to ask anew.
void GuildWarGuardianInfoPopup::addClock(Node* panel) {
    if (guild.isOwn() || guild.warEnd <= Clock::seconds()) return;
    Label* clock =
        panel->add(Label::create("", {.size = 20, .bold = true, .color = black}), {.at = {150, 40}});
    countDown(
        clock, [end = guild.warEnd] { return end - Clock::seconds(); }, Util::clockLeft,
        [] { Screens::open("GuildWarLobbyScene", fade(0.3)); });
}

void GuildWarGuardianInfoPopup::onClickAttackBtn() {
    ask(text("guild_rain_enter"), whileAlive(this, [this] {
            if (GuildWarScene::resumeFight(this, [] { notice("networkError"); })) return;
            if (Guild::getInstance()->money < GuildWarScene::price) return notice("guild_no_cash");
            Director::get().replace(GuildWarScene::createScene(guild), fade(1));
        }));
}

void GuildWarGuardianInfoPopup::addUpgrades(Node* stats) {
    auto add = [&](const char* key, Upgrade what, bool isOpen, ButtonColor color, float y) {
        MenuItemRounded* item = button(
            key, [=, this] { onClickUpgradeBtn(what); }, isOpen ? color : ButtonColor::Cancel);
        item->setEnabled(isOpen);
        item->setContentSize(buttonSize);
        stats->add(Menu::of(item), {.at = {stats->width() / 2, y}});
    };
    bool isGrown = guild.level >= WarGuild::highest;
    add("guild_raid_levelUp", Level, !isGrown, ButtonColor::Guild8, 92);
    add("guild_raid_upgrade", Grade, isGrown && guild.grade < WarGuild::highest, ButtonColor::Guild6, 44);
}

void GuildWarGuardianInfoPopup::onClickUpgradeBtn(Upgrade what) {
    int price = what == Level ? Guild::getInstance()->getMatrix(guild.level, guild.grade) : guild.grade * 10;
    const char* question = what == Level ? "guild_raid_level_up" : "guild_raid_grade_up";
    ask(text(question, guild.pieces, price), whileAlive(this, [=, this] { upgrade(what); }));
}

// The guild pays, with its pieces.
static const Exchange raising{"guardian raised",
                              {.path = "guild/upgrade_guardians_grade.php", .judge = [](const Reply& reply) {
                                   if (!reply.has("result")) return Exchange::Waits;
                                   int result = reply.integer("result");
                                   return result == 1 || result == 2 ? Exchange::Done : Exchange::Refused;
                               }}};

void GuildWarGuardianInfoPopup::upgrade(Upgrade what) {
    auto answered = [this](const Exchange::End& end) {
        if (end.answer == Exchange::Refused)
            return notice(end.reply.integer("result") < 0 ? "guild_raid_piece_short" : "networkError4");
        if (end.answer != Exchange::Done) return;
        GuildWarUpgradePopup::create(end.reply, raised)->show(getParent());
        hide();
    };
    // After a lost answer the next step up is another one.
    std::string from = format("%d %d", guild.level, guild.grade);
    raising.begin(this, {.form = {{"status", std::to_string(what)}, guildNo(), {"_from", from}}}, answered);
}

// --- what it has gained -----------------------------------------------------------------------------------

bool GuildWarUpgradePopup::init(const Reply& reply, std::function<void()> closed) {
    if (!setUp(PopupType::None)) return false;
    bool isLevel = reply.integer("state") == 1;
    int level = reply.integer("lv"), grade = reply.integer("grade");
    Node* panel = add(NineSlice::frame("guild/guild_popup1", {30, 90, 15, 15}, panelSize),
                      {.at = getContentSize().middle()});
    Point top{panelSize.width / 2, panelSize.height};
    panel->add(Sprite::frame("common/ribbon"), {.at = top});
    panel->add(Sprite::frame(isLevel ? "common/txt_lvup" : "guild/guild_evolution_text"),
               {.at = top + Point{0, 14}});
    panel->add(fitted(Monster::createWithMonsterNo(reply.integer("dNo"))->getName(),
                      {.size = 20, .bold = true}, panelSize.width - 240),
               {.at = top - Point{0, 43}});
    constexpr Point left{135, 150};
    panel->add(Sprite::frame("guild/guild_levelup_EF"), {.at = left})->run(forever(rotateBy(3, 180)));
    panel->add(monsterFigure(reply.integer("dNo"), 0.4f), {.at = left});
    if (!isLevel) addStars(panel, {87, 264}, grade);

    Node* stats = panel->add(NineSlice::frame("guild/guild_popup_box7", {}, {264, 290}),
                             {.at = {panelSize.width - 16, 14}, .anchor = {1, 0}});
    auto addRow = [&](Point arrow, float apart, const std::string& before, Color old,
                      const std::string& after, Color color) {
        float room = 2 * (apart - 14);
        stats->add(fitted(before, {.size = 18, .bold = true, .color = old}, room),
                   {.at = arrow - Point{apart, 0}});
        stats->add(Sprite::frame("guild/guild_arrow"), {.at = arrow, .scale = 0.7f});
        stats->add(fitted(after, {.size = 18, .bold = true, .color = color}, room),
                   {.at = arrow + Point{apart, 0}});
    };
    const char* what = isLevel ? "guild_raid_level" : "guild_raid_grade";
    int now = isLevel ? level : grade;
    addRow({stats->width() / 2, 255}, 62, text(what, now - 1), yellow,
           isLevel ? text(what, now) : std::to_string(now), yellow);
    float y = 200;
    for (auto [icon, before, after] :
         {std::tuple{"common/lv_hp", "hp", "hp2"}, std::tuple{"common/lv_atk", "att", "att2"},
          std::tuple{"common/lv_def", "def", "def2"}}) {
        stats->add(Sprite::frame(icon), {.at = {54, y}});
        addRow({182, y}, 46, Util::withCommas(reply.integer(before)), brown,
               Util::withCommas(reply.integer(after)), green);
        y -= 40;
    }
    MenuItemRounded* ok = button("ok", [this] { hide(); });
    stats->add(Menu::of(ok), {.at = {stats->width() / 2, 44}});
    setCloser(ok);
    setOnClosed(std::move(closed));
    return true;
}
