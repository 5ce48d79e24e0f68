#include "Classes/Guild/GuildCreateLayer.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Hub/VisitCave.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Guild/GuildParts.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Manager/SoundManager.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Session/Request.h"
#include "engine/base/text.h"
#include "engine/draw/skeleton.h"

#include <algorithm>

static const Window creation{"GuildCreateLayer", [] { return GuildCreateLayer::create(); }};
static const Window information{"GuildInfoLayer", [] { return GuildInfoLayer::create(sampleGuild()); }};
static const Window question{"GuildNewPopup", [](int news) -> Popup* {
                                 if (!news) return GuildNewPopup::create("Skyguard", [] {});
                                 return GuildNewPopup::create(GuildNewPopup::Founded, "Skyguard");
                             }};

// --- good news --------------------------------------------------------------------------------------------

static Node* addPrice(Node* to, Point at, Color color) {
    Node* diamond = to->add(Sprite::frame("shop/icon_dia2"), {.at = at - Point{5, 0}, .anchor = {1, 0.5f}});
    to->add(Label::create(std::to_string(GuildNewPopup::price), {.size = 23, .bold = true, .color = color}),
            {.at = at + Point{3, 0}, .anchor = {0, 0.5f}});
    return diamond;
}

bool GuildNewPopup::init(const std::string& guild, std::function<void()> ifOk) {
    if (!setUp(PopupType::ThickTitle, {400, 265}, {178, 100, 55})) return false;
    setTitle("guild_popup_create", 23);
    constexpr Point topMiddle{0.5f, 1};
    Node* sign = add(guildEmblem(), {.at = {width() / 2, height() - 45}, .anchor = topMiddle});
    add(fitted(text("guild_create", guild), {.bold = true, .color = black}, width() - 40),
        {.at = {width() / 2, height() - 55 - sign->height()}, .anchor = topMiddle});
    addPrice(this, {width() / 2, 82}, black);
    auto go = [this, ifOk = std::move(ifOk)] {
        hide();
        ifOk();
    };
    addButtons(button("ok", go), cancelButton(this));
    return true;
}

bool GuildNewPopup::init(News news, const std::string& guild) {
    if (!setUp(PopupType::Plain, {400, 230})) return false;
    for (const char* light : {"light1", "light2"})
        if (Skeleton* rays = Skeleton::create("guild/effect.json", "guild/effect.atlas")) {
            add(rays, {.at = getContentSize().middle() - Point{0, 200}, .z = -1});
            rays->play(0, light, true);
            rays->setTimeScale(0.5);
        }
    add(guildEmblem(), {.at = {width() / 2, height() - 35}, .anchor = {0.5f, 1}});
    add(fitted(guild, {.bold = true, .color = red}, width() - 40), {.at = {width() / 2, height() / 2 - 10}});
    add(fitted(text(news == Founded ? "guild_popup_create_comment" : "guild_popup_join_comment"),
               {.size = 20, .bold = true, .color = black}, width() - 40),
        {.at = {width() / 2, height() / 2 - 43}});
    addButtons(button("ok", [this] {
        hide();
        openLobby();
    }));
    return true;
}

// --- founding a guild -------------------------------------------------------------------------------------

static constexpr int longestName = 6;

bool GuildBoard::setUp(std::string_view title) {
    if (!Popup::setUp(PopupType::None)) return false;
    board = add(NineSlice::frame("guild/guild_popup1", {30, 90, 15, 15}, {width() - 15, height() - 50}),
                {.at = {width() / 2, 5}, .anchor = {0.5f, 0}});
    board->add(Sprite::frame(title), {.at = {board->width() / 2, board->height() - 10}, .anchor = {0.5f, 1}});
    addExit("common/exit_2", {width() - 14, height() - 52})->setAnchor({1, 1});
    return true;
}

bool GuildCreateLayer::init() {
    if (!GuildBoard::setUp("guild/guild_popup1_txt3")) return false;
    constexpr int longestIntroduction = 90;
    constexpr Color note{215, 194, 175}, ink{156, 129, 108};
    constexpr float left = 200, line = 550;
    constexpr Point upperLeft{0, 1}, leftMiddle{0, 0.5f};
    Node* inner = board->add(Sprite::frame("guild/guild_popup_box1"),
                             {.at = {board->width() / 2, 15}, .anchor = {0.5f, 0}});

    auto field = [&](const char* hint, int longest, float top) {
        return board->add(EditBox::create({line, 50}, NineSlice::frame("guild/txt_box", {10, 10, 12, 12}),
                                          {.placeholder = text(hint),
                                           .placeholderColor = ink,
                                           .style = {.size = 22, .bold = true, .color = ink},
                                           .longest = longest,
                                           .sensitive = true}),
                          {.at = {left, top - 50}, .anchor = {0, 0}});
    };
    // It holds the captions of all lines.
    board->add(Sprite::frame("guild/popup_box1_txt"), {.at = {40, 220}, .anchor = leftMiddle});
    name = field("guild_register2", longestName, 350);
    Node* sign = board->add(guildEmblem(), {.at = {left, 282}, .anchor = upperLeft});
    board->add(
        Label::create(text("guild_create_emblem"),
                      {.size = 20, .bold = true, .color = note, .box = {420, 0}, .align = Align::Left}),
        {.at = {left + sign->width() + 10, 282 - sign->height() / 2}, .anchor = leftMiddle});
    introduction = field("guild_intro_none", longestIntroduction, 202);
    board->add(
        Label::create(text("guild_create_grade"), {.size = 20, .bold = true, .color = note, .box = {500, 0}}),
        {.at = {273, 62}});

    MenuItemRounded* create = MenuItemRounded::create("", ButtonColor::Guild, [this] { onClickCreate(); });
    create->setContentSize({180, 100});
    create->add(Sprite::frame("guild/bt_txt_guildmake"), {.at = {90, 65}, .z = 1});
    addPrice(create->add(Node::create(), {.z = 1}), {90, 34}, white);
    inner->add(Menu::of(create), {.at = {inner->width() - 107, 78}});
    return true;
}

static int characters(std::string_view text) {
    int count = 0;
    for (; !text.empty(); ++count) nextCharacter(text);
    return count;
}

void GuildCreateLayer::onClickCreate() {
    if (name->getText().empty()) return notice("guild_register2");
    if (introduction->getText().empty()) return notice("guild_intro_none");
    if (characters(name->getText()) > longestName) return notice("guild_name_long");
    GuildNewPopup::create(name->getText(), whileAlive(this, [this] { found(); }))->show(this);
}

enum Founding { TooPoor = 2, HasGuild = 4, NameIsTaken, TooSoon, Unnamed };

static std::string newsOf(const Exchange::End& end) {
    return end.asked.text("guild_name") + "\n" + text("guild_popup_create_comment");
}

static const Exchange founding{"guild founded",
                               {.path = "guild/create_guild.php",
                                .judge =
                                    [](const Reply& reply) {
                                        switch (reply.integer("rs")) {
                                        case TooPoor:
                                        case HasGuild:
                                        case NameIsTaken:
                                        case TooSoon:
                                        case Unnamed: return Exchange::Refused;
                                        default: return Exchange::Done;
                                        }
                                    },
                                .words = newsOf}};

// Who has too few diamonds gives them all: the server says so, and they come back.
void GuildCreateLayer::found() {
    int diamonds = UserStatus::getCash();
    Reason reason("길드 생성 1개");
    founding.begin(this,
                   {.price = {{Reward::Diamonds, 0, std::min(diamonds, GuildNewPopup::price)}},
                    .form = {{"status", "1"},
                             {"guild_name", name->getText()},
                             {"introduce", introduction->getText()},
                             {"cash", std::to_string(diamonds)}}},
                   [this](const Exchange::End& end) { founded(end); });
}

void GuildCreateLayer::founded(const Exchange::End& end) {
    if (end.answer == Exchange::Done) {
        SoundManager::getInstance()->playEffect("create_guild.mp3");
        return GuildNewPopup::create(GuildNewPopup::Founded, name->getText())->show(this);
    }
    if (end.answer == Exchange::Waits) return hide();  // it is paid
    if (end.answer != Exchange::Refused) return;
    switch (end.reply.integer("rs")) {
    case TooPoor: return notice("guild_makeX3");
    case HasGuild: return notice("guild_create_prevent", openLobby);  // which says otherwise
    case NameIsTaken: return notice("guild_create_same_name");
    case TooSoon: return noticeText(waitText("guild_create_delay", end.reply.integer("time")));
    case Unnamed: return notice("guild_create_empty");
    }
}

// --- looking at a guild -----------------------------------------------------------------------------------

bool GuildInfoLayer::init(Guild* of) {
    if (!GuildBoard::setUp("guild/guild_popup1_txt2")) return false;
    guild = of;
    Node* left = board->add(Sprite::frame("guild/guild_popup_box2"), {.at = {18, 18}, .anchor = {0, 0}});
    Node* right = board->add(Sprite::frame("guild/guild_popup_box2"),
                             {.at = {board->width() - 18, 18}, .anchor = {1, 0}});
    addGuild(left);

    Node* title = right->add(Sprite::frame("guild/guild_subject_box"),
                             {.at = {right->width() / 2, right->height() + 10}, .anchor = {0.5f, 1}});
    title->add(Sprite::frame("guild/subject_box_txt7"), {.at = title->getContentSize().middle()});
    table = right->add(TableView::create({right->width() - 5, right->height() - 48},
                                         {.count = [this] { return static_cast<int>(members.size()); },
                                          .size = {0, 76},
                                          .cell = [this](Node* row, int index) { fillRow(row, index); }}),
                       {.at = {3, 6}});
    add(GuildStatusBar::create(Guild::getInstance()->status, GuildStatusBar::ToLobby));

    joinButton->setEnabled(false);
    request(this, "guild/join_guild.php", {{"status", "2"}, {"guild_no", std::to_string(guild->no)}},
            [this](const Reply& reply) {
                for (Reply row : reply["members"])
                    members.push_back({row.integer("user_no"), row.text("name"), row.text("user_code"),
                                       row.integer("point"), row.integer("level")});
                table->reload();
                joinButton->setEnabled(true);
            },
            {.failed = [this] { hide(); }});
    return true;
}

void GuildInfoLayer::addGuild(Node* box) {
    TextStyle style{.size = 18, .color = black};
    box->add(fitted(guild->name, {.size = 23, .color = {255, 245, 139}}, 220),
             {.at = {box->width() - 10, box->height() - 5}, .anchor = {1, 1}});
    Point corner{15, box->height() - 30};
    Node* sign = box->add(guildEmblem(), {.at = corner, .anchor = {0, 1}});
    box->add(
        guildPlate(*guild, Label::create(membersText(*guild), style), fitted(pointsText(*guild), style, 140)),
        {.at = corner + Point{sign->width() + 10, 0}, .anchor = {0, 1}});

    Node* paper =
        box->add(NineSlice::frame("guild/guild_Introduction_box", {10, 10, 12, 12}, {box->width() - 20, 124}),
                 {.at = {box->width() / 2, 130}});
    paper->add(longText(guild->comment, {.color = black}, {paper->width() - 20, 90}), {.at = {10, 8}});
    Node* title = paper->add(Sprite::frame("guild/guild_subject_box"), {.at = {paper->width() / 2, 122}});
    title->add(Sprite::frame("guild/subject_box_txt8"), {.at = title->getContentSize().middle()});

    MenuItemRounded* join = MenuItemRounded::create("", ButtonColor::Style4, [this] { onClickJoinBtn(); });
    join->setContentSize({150, 50});
    join->add(Sprite::frame("guild/bt_txt_request"), {.at = join->getContentSize().middle(), .z = 1});
    box->add(Menu::of(join), {.at = {box->width() / 2, 35}});
    joinButton = join;
}

void GuildInfoLayer::fillRow(Node* row, int index) {
    const Guild::Member& member = members[static_cast<size_t>(index)];
    constexpr Point rightMiddle{1, 0.5f};
    Node* plate = row->add(NineSlice::frame("guild/guild_br_m", {10, 10, 10, 10}, {row->width() - 23, 70}),
                           {.at = {row->width() / 2, 38}});
    plate->add(Label::create(text("dungeonPosition", index + 1), {.color = black}),
               {.at = {13, 35}, .anchor = {0, 0.5f}});
    MenuItem* cave =
        MenuItemCustom::create("social/bt_cave", [this, code = member.userCode] { visitCaveOf(this, code); });
    plate->add(Menu::of(), {.at = {0, 0}})
        ->add(cave, {.at = {plate->width() - 10, 35}, .anchor = rightMiddle});
    float right = plate->width() - cave->width() - 20;
    plate->add(fitted(member.name, {.bold = true, .color = black}, 180),
               {.at = {right, 45}, .anchor = rightMiddle});
    plate->add(
        Label::create(Util::withCommas(member.points) + " G.P", {.bold = true, .color = {204, 74, 10}}),
        {.at = {right, 23}, .anchor = rightMiddle});
}

void GuildInfoLayer::onClickJoinBtn() {
    switch (Guild::getInstance()->status) {
    case Member: return notice("guild_main_prevent1");
    case Applied: return notice("guild_main_prevent2");
    case Invited: return notice("guild_main_prevent4");
    }
    ask(text("guild_join_joinBefore", guild->name), whileAlive(this, [this] { join(); }));
}

void GuildInfoLayer::join() {
    request(this, "guild/join_guild.php", {{"status", "1"}, {"guild_no", std::to_string(guild->no)}},
            [this](const Reply& reply) {
                int result = reply.integer("rs");
                if (result == 3) return notice("guild_join_full");
                if (result == 4 || result == 5)
                    return noticeText(text("guild_join_joinAfter", guild->name), openLobby);
                notice("guild_member_leave2", openLobby);  // it has been invited, or has asked another one
            });
}
