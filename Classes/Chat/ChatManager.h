#pragma once

#include "Classes/Chat/ChatLine.h"
#include "Classes/Manager/SocketIOManager.h"

#include <deque>
#include <set>

class Reply;

// The chat's client: keeps its connection, its channel and the newest lines while the player goes from screen
// to screen. Tells "chat_line" when a line is new, and "chat_state" when the connection or the channel is
// another one, and "chat_refused" when it wouldn't change.
class ChatManager : public SocketIO::Delegate {
public:
    enum ChatLangCode { Korean = 1, English, Chinese, Japanese };
    static constexpr int lineLimit = 30;  // of each type

    static ChatManager* getInstance();  // connects when it is made
    static void destroy();              // another player will need another one
    bool init();

    void connect();  // does nothing while there is a connection, or one is being made
    bool isConnected() const { return client; }  // or about to be
    bool isInChannel() const { return client && client->isOpen() && !channel.empty(); }
    const std::string& getChannel() const { return channel; }  // without its language
    ChatLangCode getLanguage() const { return language; }

    using Members = std::initializer_list<SocketIOData*>;
    void sendToServer(const std::string& event, Members members);  // says when nobody can hear it
    void joinChannel(const std::string& name, ChatLangCode language);

    using Lines = std::deque<std::shared_ptr<const ChatLine>>;
    const Lines& getLines() const { return lines; }  // the newest is the last
    // The newest line, unless it has been taken before or is of a kind that is hidden: for who shows each
    // once.
    std::shared_ptr<const ChatLine> takeNews();
    bool isTabEnable(MessageType type) const { return !hidden.contains(type); }
    void setTabEnable(MessageType type, bool on);

private:
    void onConnect(SocketIO*) override;
    void onClose(SocketIO* which) override;
    void onError(SocketIO* which, const std::string&) override { onClose(which); }

    void receiveToServer(const std::string& message);
    void onChannel(const std::string& joined);
    void onMsg(const Reply& args);
    void onErr(const Reply& args);
    void onBlock(const Reply& args);
    void onSystem(const Reply& args);
    void onNotice(const Reply& args);

    void insertChat(MessageType type, std::vector<ChatRun> runs);
    void say(MessageType type, const std::string& text);

    Ref<SocketIO> client;
    Lines lines;
    bool isNews = false;
    std::set<MessageType> hidden;
    std::string channel;
    ChatLangCode language = English;
};
