#pragma once

#include "engine/base/geometry.h"

#include <memory>
#include <string>
#include <vector>

// What a line of the chat is, and the state of who writes one.
enum class MessageType { Notice, Normal, Whisper, System };

// A player whom a line names.
struct ChatUser {
    std::string nickname;
    int userNo = -1;  // unknown
};

// A part of a line in one colour. One that stands for a player can be tapped.
struct ChatRun {
    std::string text;
    Color color = white;
    std::shared_ptr<const ChatUser> user = {};
};

struct ChatLine {
    MessageType type = MessageType::Normal;
    std::vector<ChatRun> runs;
};

// A value for a template.
struct ChatValue {
    ChatValue(int64_t number) : kind('d'), number(static_cast<double>(number)) {}
    ChatValue(double number) : kind('f'), number(number) {}
    ChatValue(std::string text) : kind('s'), text(std::move(text)) {}
    ChatValue(ChatUser its) :
        kind('s'),
        text(its.nickname),
        user(std::make_shared<ChatUser>(std::move(its))) {}

    char kind;
    double number = 0;
    std::string text;
    std::shared_ptr<const ChatUser> user = {};
};

Color getTypeColor(MessageType type);

// How long a number of seconds is, in its largest unit only.
std::string timeString(int64_t seconds);

// A template of the server's, by its number. Empty where the player's file has none.
std::string getSystemMsg(int number);

// Fills a template: its parts stand between bars, "%1$s" in them is the first value, and a player there can
// be tapped; "{#ff0000}" colours a part. Nothing when a place has no value, or one of another kind.
std::vector<ChatRun> stringMaker(std::string_view pattern, const std::vector<ChatValue>& values);
