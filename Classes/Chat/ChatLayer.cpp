#include "Classes/Chat/ChatLayer.h"

#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/GameManager.h"
#include "engine/base/clock.h"
#include "engine/base/events.h"
#include "engine/base/post.h"

#include <algorithm>
#include <utility>

static const Window window{"ChatLayer", [] { return ChatLayer::create(); }};
static const Piece piece{"ChatSmallLayer", [](Layer*) { return ChatSmallLayer::create(); }};

static constexpr float lineHeight = 27;
static constexpr Rect cap{20, 20, 10, 10};

float showLine(Node* on, const ChatLine& line, std::function<void(const ChatUser&)> onTap) {
    constexpr Point left{0, 0.5f};
    Menu* names = on->add(Menu::of(), {.at = {0, 0}});
    Point at{0, lineHeight / 2};
    for (const ChatRun& run : line.runs) {
        Label* label = Label::create(run.text, {.size = 18, .color = run.color});
        if (run.user && onTap)
            names->add(MenuItem::of(label, [=, user = run.user] { onTap(*user); }),
                       {.at = at, .anchor = left});
        else on->add(label, {.at = at, .anchor = left});
        at.x += label->width();
    }
    return at.x;
}

// --- the window -------------------------------------------------------------------------------------------

bool ChatLayer::init() {
    chat = ChatManager::getInstance();
    if (!setUp(PopupType::None, {Director::designSize.width - 5, 470})) return false;
    add(NineSlice::frame("chat/wh1_chat_back1", cap, getContentSize()), {.at = getContentSize().middle()});
    addTabs();

    constexpr float line = 395;  // the height at which the next one is written
    type = MenuItemRounded::create(text("ok"), ButtonColor::Go, [this] { onClickType(); });
    add(Menu::of(), {.at = {0, 0}})->add(type, {.at = {150, line}});
    MenuItem* send = MenuItemCustom::create("chat/wh1_chat_3", [this] { onClickSend(); });
    float boxLeft = 220, boxRight = width() - send->width() - 25;
    box = add(EditBox::create({boxRight - boxLeft, 34}, NineSlice::frame("chat/wh1_chat_back3", cap),
                              {.style = {.size = 18},
                               .sensitive = true,
                               .changed =
                                   [this] {
                                       constexpr int widest = 50;
                                       box->setText(cutToFit(box->getText(), widest));
                                   },
                               .returned = [this] { onClickSend(); }}),
              {.at = {boxLeft, line}, .anchor = {0, 0.5f}});
    add(Menu::of(send), {.at = {width() - 20 - send->width() / 2, line}});

    Size panel{width() - 20, 350};
    add(NineSlice::frame("chat/wh1_chat_back3", cap, panel), {.at = {10, 10}, .anchor = {0, 0}});
    list = add(TableView::create({panel.width - 20, panel.height - 12},
                                 {.count = [this] { return static_cast<int>(shown.size()); },
                                  .size = {0, lineHeight},
                                  .cell = [this](Node* row, int index) { addLine(row, *shown[index]); }}),
               {.at = {20, 16}});
    quiet = add(Sprite::frame("added/asleep_dark"), {.at = {width() / 2, 125}});
    quiet->add(Label::create(text("chatQuiet"), {.size = 18, .color = {150, 147, 200}}),
               {.at = {quiet->width() / 2, -16}});
    add(ChatLanguageBox::create(), {.at = {0, 0}, .z = 1});
    MenuItem* exit = addExit("chat/wh1_chat_1", {32, height() - 25});
    exit->add(Sprite::frame("common/exit_1"), {.at = {exit->width() - 4, 6}, .scale = 0.55f});

    updateChat();
    showState();
    events::listen(this, "chat_line", [this] {
        if (std::exchange(isBehind, true)) return;
        post(whileAlive(this, [this] { updateChat(); }));
    });
    events::listen(this, "chat_state", [this] { showState(); });
    return true;
}

// What kinds of lines are shown. The choice lasts while the chat does.
void ChatLayer::addTabs() {
    static constexpr struct {
        const char* key;
        ButtonColor color;
        MessageType type;
    } tabs[] = {{"normal", ButtonColor::Go, MessageType::Normal},
                {"whisper", ButtonColor::Style5, MessageType::Whisper},
                {"system", ButtonColor::Style8, MessageType::System}};
    Menu* menu = Menu::of();
    for (auto& tab : tabs) {
        auto look = [this, type = tab.type](MenuItem* button) {
            button->setOpacity(chat->isTabEnable(type) ? 255 : 150);
        };
        auto flip = [=, this, type = tab.type](MenuItem* button) {
            chat->setTabEnable(type, !chat->isTabEnable(type));
            look(button);
            updateChat();
        };
        MenuItem* button = menu->add(MenuItemRounded::create(text(tab.key), tab.color, flip));
        button->setCascadeOpacity(true);
        look(button);
    }
    menu->alignRow(5);
    add(menu, {.at = {278, height() - 30}});
}

void ChatLayer::updateChat() {
    isBehind = false;
    shown.clear();
    for (auto& line : chat->getLines())
        if (chat->isTabEnable(line->type)) shown.push_front(line);
    if (shown.size() > ChatManager::lineLimit) shown.resize(ChatManager::lineLimit);
    list->reload();
    constexpr size_t few = 4;
    quiet->setVisible(shown.size() <= few);
}

void ChatLayer::addLine(Node* row, const ChatLine& line) {
    showLine(row, line, [this](const ChatUser& user) { chatDataCallback(user); });
}

// --- to whom ----------------------------------------------------------------------------------------------

void ChatLayer::showState() {
    if (chat->isInChannel()) return typeCallback({MessageType::Normal, chat->getChannel()});
    type->setColor(ButtonColor::Style4);
    showType(text("reConnect"));
    type->setEnabled(!chat->isConnected());
}

// Between the language and the line that is written.
void ChatLayer::showType(std::string_view name) {
    constexpr float room = 146;
    type->setLabelText(name);
    type->setScale(std::min(1.0f, room / type->width()));
}

void ChatLayer::typeCallback(ChatTarget to) {
    bool isWhisper = to.type == MessageType::Whisper;
    if (isWhisper && to.name == GameManager::getInstance()->getUserNick()) return;
    target = std::move(to);
    type->setColor(isWhisper ? ButtonColor::Style4 : ButtonColor::Go);
    showType(isWhisper ? target.name : target.name + text("channel"));
    type->setEnabled(true);
}

void ChatLayer::onClickType() {
    if (!chat->isInChannel()) return chat->connect();
    std::string whispered = target.type == MessageType::Whisper ? target.name : "";
    auto chosen = whileAlive(this, [this](ChatTarget to) { typeCallback(std::move(to)); });
    ChatTypePopup::create(chosen, whispered)->show(this);
}

void ChatLayer::onClickSend() {
    if (box->getText().empty()) return;
    SocketIOData* message = SocketIOData::create(box->getText(), "msg");
    if (target.type == MessageType::Whisper)
        chat->sendToServer("msg", {SocketIOData::create("whisper", "type"),
                                   SocketIOData::create(target.name, "to"), message});
    else chat->sendToServer("msg", {SocketIOData::create("global", "type"), message});
    box->setText("");
}

void ChatLayer::chatDataCallback(const ChatUser& user) {
    if (user.nickname == GameManager::getInstance()->getUserNick()) return;
    auto whisper = whileAlive(this, [=, this] { typeCallback({MessageType::Whisper, user.nickname}); });
    ChatNickPopup::create(user.nickname, whisper)->show(this);
}

// --- the newest line on a hub -----------------------------------------------------------------------------

bool ChatSmallLayer::init() {
    chat = ChatManager::getInstance();
    setVisible(false);
    every(0.5, [this] { setVisible(isVisible() && Clock::now() < shownUntil); });
    insertChat();
    events::listen(this, "chat_line", [this] { insertChat(); });
    return true;
}

void ChatSmallLayer::insertChat() {
    constexpr float scale = 0.8f, inset = 10, widest = 358 - 2 * inset;
    auto line = chat->takeNews();
    if (!line) return;
    removeChildren();
    Node* runs = Node::create();
    float length = showLine(runs, *line) * scale;
    Size seen{std::min(length, widest), 30};
    setContentSize({seen.width + 2 * inset, seen.height});
    add(NineSlice::frame("chat/wh1_chat_back3", cap, getContentSize()), {.at = getContentSize().middle()});
    add(ClipNode::create(seen), {.at = {inset, 0}})
        ->add(runs, {.at = {0, (seen.height - lineHeight * scale) / 2}, .scale = scale});
    if (length > widest) runs->run(sequence(wait(1.5), moveBy(1.5, {widest - length, 0})));  // to its end
    setVisible(true);
    shownUntil = Clock::now() + 5;
}
