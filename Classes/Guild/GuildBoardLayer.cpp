#include "Classes/Guild/GuildBoardLayer.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Guild/GuildParts.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Model/Player/Guild.h"
#include "Classes/Session/Request.h"

using Post = GuildBoardLayer::Post;

static const Window window{"GuildBoardLayer", [] { return GuildBoardLayer::create(); }};
static const Window writing{"GuildBoardDetailLayer",
                            [] { return GuildBoardDetailLayer::create([](const auto&...) {}); }};
static const Window reading{"GuildBoardPost", [] {
                                return GuildBoardDetailLayer::create({"1", "Hello, all!",
                                                                      "I'm new here. What can I help with?",
                                                                      "Pip", "12-24 18:05"},
                                                                     [](const auto&...) {});
                            }};

static constexpr const char* path = "guild/load_board.php";
enum { Load = 1, Write, Erase };

static Params paramsFor(int what, Params params) {
    params.insert(params.begin(), {"status", std::to_string(what)});
    params.push_back(guildNo());
    return params;
}

static bool isMaster() { return Guild::getInstance()->grade == 1; }

// --- the board --------------------------------------------------------------------------------------------

bool GuildBoardLayer::init() {
    if (!setUp("guild/subject_box_txt3", "guild_comment_board", "guild/guild_board",
               {text("guild_board_number"),
                text("guild_board_title"),
                text("guild_board_name"),
                {230, 192, 189}}))
        return false;
    addCorner("guild/guild_board_write", [this] { write(); });
    requestBoardData(0);
    return true;
}

void GuildBoardLayer::requestBoardData(int page) {
    request(this, path, paramsFor(Load, {{"page", std::to_string(page)}}),
            [=, this](const Reply& reply) {
                if (reply.integer("rs") == 1) setBoardData(reply, page);
            },
            {.failed = [this] { hide(); }});
}

static Post read(const Reply& post, const std::string& no) {
    return {no, post.text("title"), post.text("msg"), post.text("name"), post.text("date")};
}

void GuildBoardLayer::setBoardData(const Reply& reply, int page) {
    constexpr int perPage = 8, hasNotice = 2;
    std::vector<Line> lines;
    auto add = [&](const std::string& number, const Post& post) {
        lines.push_back({number, post.title, post.author, black, [=, this] { open(post); }});
    };
    if (reply.integer("result") == hasNotice) add(text("guild_board_notie2"), read(reply, "-1"));
    else lines.push_back({"", text("guild_board_notie3"), ""});
    int count = reply.integer("count"), number = count - page * perPage;
    for (Reply post : reply["boardList"])
        add(std::to_string(number--), read(post, std::to_string(post.integer("r_no"))));
    setLines(lines);
    setPages(count, perPage, page, [this](int other) { requestBoardData(other); });
}

void GuildBoardLayer::open(const Post& post) {
    GuildBoardDetailLayer::create(post, whileAlive(this, [this] { requestBoardData(0); }))->show(this);
}

void GuildBoardLayer::write() {
    GuildBoardDetailLayer::create(whileAlive(this, [this] { requestBoardData(0); }))->show(this);
}

// --- a post -----------------------------------------------------------------------------------------------

static constexpr Size frame{385, 434};
static constexpr float left = 15, lineHeight = 34;

static Node* addBox(Node* to, Point leftTop, Size size) {
    return to->add(NineSlice::frame("guild/board_notice_box", {}, size), {.at = leftTop, .anchor = {0, 1}});
}

static void addField(Node* to, Point leftTop, float width, const std::string& words,
                     float height = lineHeight) {
    Node* box = addBox(to, leftTop, {width, height});
    box->add(fitted(words, {.size = 18}, width - 12), {.at = box->getContentSize().middle()});
}

bool GuildBoardDetailLayer::setUp(Changed then) {
    if (!Popup::setUp(PopupType::None, frame)) return false;
    changed = std::move(then);
    add(NineSlice::frame("guild/board_popup_bg", {15, 15, 10, 10}, frame), {.at = frame.middle(), .z = -1});
    return true;
}

void GuildBoardDetailLayer::end() {
    hide();
    if (changed) changed();
}

bool GuildBoardDetailLayer::init(const Post& post, Changed then) {
    if (!setUp(std::move(then))) return false;
    constexpr float gap = 6, top = frame.height - 18, second = top - lineHeight - gap;
    constexpr float width = frame.width - 2 * left;
    constexpr float label = 62, name = 104, when = 54;
    float x = left;
    auto addNext = [&](float y, float width, const std::string& words) {
        addField(this, {x, y}, width, words);
        x += width + gap;
    };
    addNext(top, label, text("guild_board_title"));
    addNext(top, width - label - gap, post.title);
    x = left;
    addNext(second, label, text("guild_board_name"));
    addNext(second, name, post.author);
    addNext(second, when, text("guild_board_date"));
    addNext(second, width - label - name - when - 3 * gap, post.date);
    constexpr Size room{width - 24, 250};
    Node* box = addBox(this, {left, second - lineHeight - gap}, {width, room.height + 20});
    box->add(longText(post.text, {.size = 18, .align = Align::Left}, room), {.at = {12, 10}});

    bool isOwn = isMaster() || post.author == GameManager::getInstance()->getUserNick();
    MenuItemRounded* close = button(
        "guild_board_close", [this] { hide(); }, ButtonColor::Cancel);
    if (!isOwn) addButtons(close);
    else
        addButtons(close, button(
                              "delete", [=, this] { erase(post.no); }, ButtonColor::Style5));
    setCloser(close);
    return true;
}

void GuildBoardDetailLayer::erase(const std::string& no) {
    auto erased = [this](const Reply&) {
        notice("guild_board_delete2_a", whileAlive(this, [this] { end(); }));
    };
    ask(text("guild_board_delete_q"), whileAlive(this, [=, this] {
            request(this, path, paramsFor(Erase, {{"r_no", no}}), erased, {.wanted = Wanted::AnyReply});
        }));
}

// --- a new one --------------------------------------------------------------------------------------------

bool GuildBoardDetailLayer::init(Changed then) {
    if (!setUp(std::move(then))) return false;
    constexpr float label = 70, gap = 6, top = frame.height - 18, width = frame.width - 2 * left;
    auto skin = [] { return NineSlice::frame("guild/board_notice_box"); };
    TextStyle style{.size = 18, .bold = true};
    addField(this, {left, top}, label, text("guild_board_title"));
    title = add(EditBox::create({width - label - gap, lineHeight}, skin(),
                                {.placeholder = text("guild_board_title2"),
                                 .placeholderColor = {195, 191, 226},
                                 .style = style,
                                 .longest = 15,
                                 .sensitive = true}),
                {.at = {left + label + gap, top - lineHeight}, .anchor = {0, 0}});
    float height = isMaster() ? 270 : 302;  // the box for the notice stands above
    words = add(EditBox::create({width, height}, skin(),
                                {.style = style, .longest = 280, .manyLines = true, .sensitive = true}),
                {.at = {left, 74}, .anchor = {0, 0}});
    if (isMaster()) addNoticeBox();
    MenuItemRounded* close = button(
        "guild_board_close", [this] { hide(); }, ButtonColor::Cancel);
    addButtons(button(
                   "guild_board_write", [this] { onClickWrite(); }, ButtonColor::Style4),
               close);
    return true;
}

void GuildBoardDetailLayer::addNoticeBox() {
    constexpr Size size{frame.width - 2 * left, 30};
    auto line = [&](bool isTicked) {
        Node* line = Node::create();
        line->setContentSize(size);
        Node* box = line->add(NineSlice::frame("guild/board_notice_box", {}, {30, 30}), {.at = {15, 15}});
        if (isTicked) box->add(Sprite::frame("guild/board_notice_check"), {.at = {15, 15}});
        addField(line, {30 + 5, size.height}, size.width - 30 - 5, text("guild_board_notie"), size.height);
        return line;
    };
    auto tick = [this] { isNotice = !isNotice; };
    add(Menu::of(MenuToggle::of(line(false), line(true), tick)), {.at = {frame.width / 2, 363}});
}

void GuildBoardDetailLayer::onClickWrite() {
    if (title->getText().empty()) return notice("guild_board_title_empty");
    if (words->getText().empty()) return notice("guild_board_main_empty");
    ask(text("guild_board_write_q"), whileAlive(this, [this] { send(); }));
}

void GuildBoardDetailLayer::send() {
    enum { Written, NoMember, BadWords, OnlyBlanks };
    Params params{{"notice", std::to_string(isNotice)},
                  {"title", title->getText()},
                  {"msg", words->getText()},
                  {"name", GameManager::getInstance()->getUserNick()}};
    auto answered = [this](const Reply& reply) {
        switch (reply.integer("rs", -1)) {
        case Written: return notice("guild_board_write2_a", whileAlive(this, [this] { end(); }));
        case NoMember: return notice("guild_board_write3", whileAlive(this, [this] { hide(); }));
        case BadWords: return notice("guild_board_prevent");
        case OnlyBlanks: return notice("guild_board_empty");
        default: notice("networkError4");
        }
    };
    request(this, path, paramsFor(Write, params), answered);
}
