#include "Classes/Chat/ChatManager.h"

#include "Classes/Common/Alert.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/Reply.h"
#include "Classes/Manager/Services.h"
#include "engine/base/events.h"
#include "engine/base/text.h"
#include "engine/java/device.h"

#include <algorithm>
#include <optional>

static constexpr const char* languages[] = {"", "ko", "en", "cn", "jp"};  // by their codes

static ChatManager::ChatLangCode codeOf(std::string_view language) {
    auto found = std::ranges::find(languages, language);
    return found == std::end(languages) || found == languages
             ? ChatManager::English
             : static_cast<ChatManager::ChatLangCode>(found - languages);
}

// --- the connection ---------------------------------------------------------------------------------------

static auto& instance() {
    static auto& one = *new Ref<ChatManager>;
    return one;
}

ChatManager* ChatManager::getInstance() {
    if (!instance()) {
        instance() = make<ChatManager>();
        instance()->connect();
    }
    return instance();
}

void ChatManager::destroy() { instance() = nullptr; }  // its connection closes by itself

bool ChatManager::init() {
    language = codeOf(device::languageCode());
    events::listen(this, "state_wiped", destroy);
    return true;
}

void ChatManager::connect() {
    if (client) return;
    client = SocketIOManger::connection(this, services::address("chat"));
    for (const char* event : {"channel", "msg", "err", "notice", "block", "system"})
        client->on(event, whileAlive(this, [this](const std::string& text) { receiveToServer(text); }));
    say(MessageType::System, text("Chat_SystemMsg2"));
    events::tell("chat_state");
}

void ChatManager::onConnect(SocketIO*) {
    GameManager* game = GameManager::getInstance();
    SocketIOData* asked = SocketIOData::create(rapidjson::kNullType, "");
    if (!channel.empty())
        asked->addMember(SocketIOData::create(std::string(languages[language]) + "_" + channel, "channel"));
    sendToServer("join", {SocketIOData::create(game->getUserNick(), "nickname"),
                          SocketIOData::create(game->getUserNo(), "userno"),
                          SocketIOData::create(languages[language], "lang"), asked});
}

void ChatManager::onClose(SocketIO*) {
    client = nullptr;
    say(MessageType::System, text("Chat_Error2"));
    events::tell("chat_state");
}

void ChatManager::sendToServer(const std::string& event, Members members) {
    if (!client || !client->isOpen()) return say(MessageType::System, text("Chat_Error3"));
    SocketIOData* args = SocketIOData::create(rapidjson::kObjectType, "");
    for (SocketIOData* member : members) args->addMember(member);
    SocketIOManger::send(client, event, args);
}

void ChatManager::joinChannel(const std::string& name, ChatLangCode code) {
    sendToServer("channel", {SocketIOData::create(std::string(languages[code]) + "_" + name, "channel")});
}

// --- what the server says ---------------------------------------------------------------------------------

void ChatManager::receiveToServer(const std::string& text) {
    Reply message = Reply::parse(text), args = message["args"];
    std::string name = message.text("name");
    if (name == "channel") onChannel(args.asText());
    else if (name == "msg") onMsg(args);
    else if (name == "err") onErr(args);
    else if (name == "block") onBlock(args);
    else if (name == "system") onSystem(args);
    else if (name == "notice") onNotice(args);
}

void ChatManager::onChannel(const std::string& joined) {
    if (joined.empty()) return;
    say(MessageType::System, text("Chat_SystemMsg1", joined));
    size_t end = joined.find('_');
    channel = joined.substr(end == std::string::npos ? 0 : end + 1);
    language = codeOf(joined.substr(0, end));
    events::tell("chat_state");
}

// What players write stays one line of a chat, in its own colour: no break begins another, and none fills the
// screen.
static std::string plain(std::string_view written) {
    constexpr int longest = 200;
    std::string line;
    for (int i = 0; i < longest && !written.empty(); ++i) {
        char32_t letter = nextCharacter(written);
        bool isControl =
            letter < 0x20 || (letter >= 0x7F && letter < 0xA0) || letter == 0x2028 || letter == 0x2029;
        appendCharacter(line, isControl ? U' ' : letter);
    }
    constexpr std::string_view mark = "&lt;";  // begins the name of a colour
    for (size_t at; (at = line.find(mark)) != line.npos;) line.replace(at, mark.size(), "<");
    return line;
}

void ChatManager::onMsg(const Reply& args) {
    constexpr int staff = 10;  // user numbers below
    if (!args.has("nickname") || !args.has("msg") || !args.has("userno")) return;
    auto user = std::make_shared<ChatUser>(ChatUser{plain(args.text("nickname")), args.integer("userno")});
    std::string name = "[" + user->nickname + "]", said = plain(args.text("msg"));
    if (args.text("type") == "global") {
        bool isStaff = user->userNo < staff;
        Color color = getTypeColor(isStaff ? MessageType::Notice : MessageType::Normal);
        insertChat(MessageType::Normal, {{name, color, isStaff ? nullptr : user}, {" : " + said, color}});
    } else if (args.text("type") == "whisper") {
        Color color = getTypeColor(MessageType::Whisper);
        bool isOwn = user->userNo == GameManager::getInstance()->getUserNo();
        insertChat(MessageType::Whisper, {{name, color, user}, {(isOwn ? " <- " : " -> ") + said, color}});
    }
}

void ChatManager::onErr(const Reply& args) {
    std::string type = args.text("type");
    if (type == "NO_USER") say(MessageType::System, text("Chat_Error4"));
    if (type == "BLOCK" && args.has("time"))
        say(MessageType::System, text("Chat_Error6", timeString(args.big("time"))));
    if (type == "CHANNEL_MAX") {
        say(MessageType::System, text("Chat_Error5"));
        events::tell("chat_refused");
    }
    if (type == "DISCONNECT" && client) client->disconnect();
}

void ChatManager::onBlock(const Reply& args) {
    if (!args.has("enable") || !args.has("nickname")) return;
    int on = args.integer("enable", -1);
    if (on != 0 && on != 1) return;
    insertChat(MessageType::System, stringMaker(text(on ? "Chat_SystemMsg3" : "Chat_SystemMsg4"),
                                                {ChatUser{plain(args.text("nickname"))}}));
}

void ChatManager::onSystem(const Reply& args) {
    if (args.text("type") == "SEND_REPORT") say(MessageType::System, text("Chat_SystemMsg5"));
    if (args.text("type") == "GIVE_REPORT" && args.has("time"))
        say(MessageType::System, text("Chat_SystemMsg6", timeString(args.big("time"))));
}

// What fills a template; nothing when one of the values is of no kind that it can take.
static std::optional<std::vector<ChatValue>> valuesIn(const Reply& data) {
    std::vector<ChatValue> values;
    for (Reply value : data) {
        const rapidjson::Value& json = *value.json();
        if (json.IsString()) values.emplace_back(plain(value.asText()));
        else if (json.IsInt()) values.emplace_back(int64_t{json.GetInt()});
        else if (json.IsDouble()) values.emplace_back(json.GetDouble());
        else if (value.text("type") == "STRING" && value.has("value") && value.has("userno"))
            values.emplace_back(ChatUser{plain(value.text("value")), value.integer("userno")});
        else return {};
    }
    return values;
}

void ChatManager::onNotice(const Reply& args) {
    if (args.text("type") == "system" && args.has("id") && args.has("data")) {
        if (auto values = valuesIn(args["data"]))
            insertChat(MessageType::System, stringMaker(getSystemMsg(args.integer("id")), *values));
        return;
    }
    if (!args.has("msg")) return;
    if (args.text("type") == "system") say(MessageType::System, args.text("msg"));
    if (args.text("type") == "notice") {
        say(MessageType::Notice, args.text("msg"));
        noticeText(args.text("msg"));
    }
}

// --- lines ------------------------------------------------------------------------------------------------

void ChatManager::say(MessageType type, const std::string& text) {
    insertChat(type, {{text, getTypeColor(type)}});
}

void ChatManager::insertChat(MessageType type, std::vector<ChatRun> runs) {
    if (runs.empty()) return;
    lines.push_back(std::make_shared<ChatLine>(ChatLine{type, std::move(runs)}));
    auto isSame = [=](auto& line) { return line->type == type; };
    if (std::ranges::count_if(lines, isSame) > lineLimit) lines.erase(std::ranges::find_if(lines, isSame));
    isNews = true;
    events::tell("chat_line");
}

std::shared_ptr<const ChatLine> ChatManager::takeNews() {
    return std::exchange(isNews, false) && isTabEnable(lines.back()->type) ? lines.back() : nullptr;
}

void ChatManager::setTabEnable(MessageType type, bool on) {
    if (on) hidden.erase(type);
    else hidden.insert(type);
}
