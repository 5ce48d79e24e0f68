#pragma once

#include "Classes/Chat/ChatManager.h"
#include "Classes/Chat/ChatPopups.h"
#include "engine/draw/clip.h"
#include "engine/ui/editbox.h"
#include "engine/ui/tableview.h"

// The chat: its newest lines, on top the newest, and a box to write the next one, to everybody in the channel
// or to one player. A tap on a name opens what can be done about that player.
class ChatLayer : public Popup {
public:
    static ChatLayer* create() { return make<ChatLayer>(); }
    bool init();

private:
    void addTabs();
    void showState();
    void showType(std::string_view name);
    void updateChat();
    void addLine(Node* row, const ChatLine& line);

    void typeCallback(ChatTarget to);
    void onClickType();
    void onClickSend();
    void chatDataCallback(const ChatUser& user);

    Ref<ChatManager> chat;
    ChatManager::Lines shown;  // the newest first
    bool isBehind = false;     // a line is new: after a while in the background thousands come at once
    ChatTarget target;
    TableView* list = nullptr;
    Sprite* quiet = nullptr;  // where hardly anybody has spoken
    MenuItemRounded* type = nullptr;
    EditBox* box = nullptr;
};

// The newest line, for some seconds after it came: lies beside the chat's button on every hub.
class ChatSmallLayer : public Node {
public:
    static ChatSmallLayer* create() { return make<ChatSmallLayer>(); }
    bool init();

private:
    void insertChat();

    Ref<ChatManager> chat;
    double shownUntil = 0;
};

// What a line looks like. Its names can be tapped where `onTap` is given. Gives its width.
float showLine(Node* on, const ChatLine& line, std::function<void(const ChatUser&)> onTap = {});
