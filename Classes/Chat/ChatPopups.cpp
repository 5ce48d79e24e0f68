#include "Classes/Chat/ChatPopups.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/Util.h"
#include "Classes/Session/Request.h"
#include "engine/base/events.h"

#include <algorithm>

static const Window windows[] = {
    {"ChatTypePopup", [] { return ChatTypePopup::create([](auto) {}, ""); }},
    {"ChatTargetPopup", [] { return ChatTargetPopup::create("whisperTarget", [](auto&) {}); }},
    {"ChatNickPopup", [] { return ChatNickPopup::create("Captain Oat", [] {}); }}};

std::string cutToFit(std::string text, int widest) {
    while (Util::getStringUTF8Len(text) > widest) {
        size_t last = text.size() - 1;
        while (last > 0 && (text[last] & 0xC0) == 0x80) --last;  // the middle of a character
        text.resize(last);
    }
    return text;
}

// --- what to do -------------------------------------------------------------------------------------------

static void block(const std::string& nickname, bool on) {
    if (nickname != GameManager::getInstance()->getUserNick())
        ChatManager::getInstance()->sendToServer(
            "block", {SocketIOData::create(on, "enable"), SocketIOData::create(nickname, "nickname")});
}

bool ChatTypePopup::init(Chosen chosen, std::string whispered) {
    if (!setUp(PopupType::Plain, {350, 400})) return false;
    Menu* menu = Menu::of();
    // Asks for the text that `then` needs. This window goes once it is known.
    auto addChoice = [&](const char* key, const char* question, ChatTargetPopup::Typed then,
                         std::string first = "", bool isNumber = false) {
        auto known = whileAlive(this, [=, this](const std::string& text) {
            hide();
            then(text);
        });
        menu->add(button(key, [=, this] {
            ChatTargetPopup::create(question, known, first, isNumber)->show(getParent());
        }));
    };
    menu->add(button("normal", [=, this] {
        hide();
        chosen({MessageType::Normal, ChatManager::getInstance()->getChannel()});
    }));
    addChoice(
        "channelMove", "channelName",
        [](const std::string& number) {
            ChatManager* chat = ChatManager::getInstance();
            chat->joinChannel(number, chat->getLanguage());
        },
        "", true);
    addChoice("whisper", "whisperTarget", [=](const std::string& name) {
        chosen({MessageType::Whisper, name});
    });
    addChoice(
        "WhisperBlock", "WhisperBlock", [](const std::string& name) { block(name, true); }, whispered);
    addChoice(
        "WhisperClear", "WhisperClear", [](const std::string& name) { block(name, false); }, whispered);
    menu->alignColumn(20);
    add(menu, {.at = getContentSize().middle()});
    addExit("common/exit_3", {width() - 10, height() - 10});
    return true;
}

// --- a name or a number -----------------------------------------------------------------------------------

static constexpr int fieldTag = 1;

bool ChatTargetPopup::init(const char* question, Typed then, std::string first, bool isNumber) {
    if (!setUpForm(PopupType::Plain, {400, 300})) return false;
    onTyped = std::move(then);
    addText(text(question), height() - 70, {.size = 30, .color = black});
    auto check = [=, this] {
        constexpr int widest = 20;
        EditBox* box = child<EditBox>(fieldTag);
        std::string typed = box->getText();
        if (isNumber) std::erase_if(typed, [](char c) { return c < '0' || c > '9'; });
        box->setText(cutToFit(typed, widest));
    };
    addField(fieldTag, getContentSize().middle(),
             {.style = {.size = 30, .color = black},
              .longest = isNumber ? 3 : 20,
              .keyboard = isNumber ? KeyboardType::Number : KeyboardType::Any,
              .sensitive = true,
              .changed = check,
              .returned = [this] { accept(); }},
             {300, 60}, NineSlice::frame("scale9/bt_grey", {20, 20, 10, 10}));
    child<EditBox>(fieldTag)->setText(first);
    Menu* buttons = addButtons(button("ok", [this] { accept(); }), cancelButton(this));
    buttons->alignRow(38);
    buttons->setY(70);
    return true;
}

void ChatTargetPopup::accept() {
    std::string text = typed(fieldTag);
    if (text.empty() || isClosing()) return;
    hide();
    onTyped(text);
}

// --- a player ---------------------------------------------------------------------------------------------

bool ChatNickPopup::init(std::string nickname, std::function<void()> whisper) {
    if (!setUp(PopupType::Plain, {350, 250})) return false;
    add(fitted(nickname, {.size = 40, .color = {91, 56, 0}}, 200), {.at = {width() / 2, height() - 55}});
    auto addChoice = [this](const char* key, std::function<void()> then) {
        return button(key, [=, this] {
            hide();
            then();
        });
    };
    Menu* menu = Menu::of(addChoice("whisper", std::move(whisper)), addChoice("ChatReport", [=] {
                              ChatManager::getInstance()->sendToServer(
                                  "report", {SocketIOData::create(nickname, "to")});
                          }));
    menu->alignColumn(20);
    add(menu, {.at = {width() / 2, height() / 2 - 25}});
    addExit("common/exit_3", {width(), height()});
    return true;
}

void requestFriend(Node* owner, const ChatUser& user) {
    auto answered = [](const Reply& reply) {
        static constexpr const char* refusals[] = {"SocialErrorMsg5", "SocialErrorMsg3", "SocialErrorMsg8",
                                                   "SocialErrorMsg9"};
        int why = reply.integer("rs");
        if (why == 0) return;
        bool isKnown = why > 0 && why <= std::ssize(refusals);
        Alert::create(text("annonce"), text(isKnown ? refusals[why - 1] : "errorMsg5"))->show(windowHost());
    };
    request(owner, "game_social/request_friend.hb", {{"fn", std::to_string(user.userNo)}}, answered);
}

// --- the language -----------------------------------------------------------------------------------------

static constexpr struct {
    const char *flag, *name;
} languages[] = {{"chat/lang_kr", "SettingLangKr"},
                 {"chat/lang_en", "SettingLangEn"},
                 {"chat/lang_cn", "SettingLangCn"},
                 {"chat/lang_jp", "SettingLangJp"}};

bool ChatLanguageBox::init() {
    if (!Layer::init()) return false;
    chat = ChatManager::getInstance();
    flag = MenuItemCustom::create("chat/lang_kr", [this] { open(); });
    flag->setScale(0.8f);
    add(Menu::of(), {.at = {0, 0}})->add(flag, {.at = {42, 386}});
    showLanguage();
    for (const char* event : {"chat_state", "chat_refused"})
        events::listen(this, event, [this] { showLanguage(); });
    return true;
}

// Also ends a change that the server has refused, or couldn't answer.
void ChatLanguageBox::showLanguage() {
    flag->setPicture(Sprite::frame(languages[chat->getLanguage() - 1].flag));
    flag->setEnabled(true);
}

void ChatLanguageBox::open() {
    constexpr float rowHeight = 55;
    constexpr Size size{200, rowHeight * std::size(languages) + 20};
    constexpr Point corner{12, 366};  // the upper left one, below the flag
    choice = Popup::create(PopupType::None);
    choice->setIsBlockBg(false);
    choice->add(NineSlice::frame("chat/wh1_chat_back1", {20, 20, 10, 10}, size),
                {.at = corner - Point{0, size.height}, .anchor = {0, 0}});
    Menu* menu = choice->add(Menu::of(), {.at = {0, 0}});
    auto close = [choice = choice] { choice->hide(); };
    menu->add(MenuItem::area(choice->getContentSize(), close), {.at = choice->getContentSize().middle()});
    Point at = corner + Point{42, -10 - rowHeight / 2};
    for (int i = 0; i < std::ssize(languages); ++i, at.y -= rowHeight) {
        auto code = static_cast<ChatManager::ChatLangCode>(i + 1);
        bool isNow = code == chat->getLanguage();
        Color color = isNow ? Color{128, 128, 128} : white;
        Sprite* picture = choice->add(Sprite::frame(languages[i].flag), {.at = at, .scale = 0.8f});
        picture->setColor(color);
        choice->add(Label::create(text(languages[i].name), {.size = 20, .color = color}),
                    {.at = at + Point{45, 0}, .anchor = {0, 0.5f}});
        auto onTap = [=, this] {
            if (!isNow) choose(code);
        };
        menu->add(MenuItem::area({size.width, rowHeight}, onTap), {.at = {corner.x + size.width / 2, at.y}});
    }
    choice->show(this, false);
}

void ChatLanguageBox::choose(ChatManager::ChatLangCode language) {
    choice->hide();
    if (!chat->isInChannel()) return;
    flag->setEnabled(false);
    chat->joinChannel(chat->getChannel(), language);
}
