#pragma once

#include "Classes/Chat/ChatManager.h"
#include "Classes/Common/FormPopup.h"

// To whom the player writes: everybody in a channel, or somebody by name.
struct ChatTarget {
    MessageType type = MessageType::Normal;
    std::string name;
};

// What to do next: write to everybody or to one player, go to another channel, or stop somebody's whispers.
class ChatTypePopup : public Popup {
public:
    // The player who is whispered to is the first guess of whom to block.
    using Chosen = std::function<void(ChatTarget)>;
    static ChatTypePopup* create(Chosen chosen, std::string whispered) {
        return make<ChatTypePopup>(std::move(chosen), std::move(whispered));
    }
    bool init(Chosen chosen, std::string whispered);
};

// Asks for a player's name, or for a channel's number.
class ChatTargetPopup : public FormPopup {
public:
    using Typed = std::function<void(const std::string&)>;
    static ChatTargetPopup* create(const char* question, Typed onTyped, std::string first = "",
                                   bool isNumber = false) {
        return make<ChatTargetPopup>(question, std::move(onTyped), std::move(first), isNumber);
    }
    bool init(const char* question, Typed onTyped, std::string first, bool isNumber);

private:
    void accept();

    Typed onTyped;
};

// What can be done about a player whose name was tapped.
class ChatNickPopup : public Popup {
public:
    static ChatNickPopup* create(std::string nickname, std::function<void()> whisper) {
        return make<ChatNickPopup>(std::move(nickname), std::move(whisper));
    }
    bool init(std::string nickname, std::function<void()> whisper);
};

// Asks the player of a chat line for friendship; the player reads only why that can't be. No button does so.
void requestFriend(Node* owner, const ChatUser& user);

// The flag of the chat's language. A tap unrolls the others: the same channel in another language.
class ChatLanguageBox : public Layer {
public:
    static ChatLanguageBox* create() { return make<ChatLanguageBox>(); }
    bool init();

private:
    void open();
    void choose(ChatManager::ChatLangCode language);
    void showLanguage();

    Ref<ChatManager> chat;
    MenuItem* flag = nullptr;
    Popup* choice = nullptr;
};

// The text without the characters at its end that make it wider than that; those beyond ASCII count twice.
std::string cutToFit(std::string text, int widest);
