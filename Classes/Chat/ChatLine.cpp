#include "Classes/Chat/ChatLine.h"

#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Database.h"
#include "Classes/Manager/Util.h"

#include <cstdlib>

Color getTypeColor(MessageType type) {
    switch (type) {
    case MessageType::Notice: return {0, 255, 84};
    case MessageType::Whisper: return {255, 108, 132};
    case MessageType::System: return {255, 209, 49};
    default: return white;
    }
}

std::string timeString(int64_t seconds) {
    if (seconds >= 86400) return text("day", seconds / 86400);
    if (seconds >= 3600) return text("time", seconds / 3600);
    if (seconds >= 60) return text("minute", seconds / 60);
    return text("second", seconds);
}

std::string getSystemMsg(int number) {
    return db::value("ChatManager::getSystemMsg",
                     "SELECT content FROM info_chat_message_v2 WHERE message_no = ?", std::string(), number);
}

// Takes the mark of a colour out of a text. False: there is none.
static bool takeColor(std::string& text, Color& color) {
    size_t mark = text.find("{#");
    if (mark == std::string::npos || mark + 8 >= text.size() || text[mark + 8] != '}') return false;
    auto part = [&](size_t at) {
        return static_cast<uint8_t>(std::strtol(text.substr(mark + at, 2).c_str(), nullptr, 16));
    };
    color = {part(2), part(4), part(6)};
    text.erase(mark, 9);
    return true;
}

std::vector<ChatRun> stringMaker(std::string_view pattern, const std::vector<ChatValue>& values) {
    constexpr auto none = std::string::npos;
    std::vector<ChatRun> runs;
    for (std::string rest : Util::strSplit(pattern, "|")) {
        ChatRun run{.color = getTypeColor(MessageType::System)};
        Color own;
        bool isColored = takeColor(rest, own);
        for (size_t sign; (sign = rest.find('%')) != none;) {
            size_t end = rest.find('%', sign + 1);
            std::string piece = rest.substr(0, end);
            rest = end == none ? "" : rest.substr(end);

            size_t dollar = piece.find('$', sign);
            if (dollar == none) return {};
            int number = std::atoi(piece.c_str() + sign + 1);
            if (number < 1 || number > std::ssize(values)) return {};
            const ChatValue& value = values[static_cast<size_t>(number) - 1];
            piece.erase(sign + 1, dollar - sign);
            run.user = value.user;
            if (size_t letter = piece.find_first_of("dfs", sign); letter != none) {
                if (piece[letter] != value.kind) return {};
                piece = fillText(piece, {value.kind == 's'   ? TextValue(value.text)
                                         : value.kind == 'd' ? TextValue(static_cast<int64_t>(value.number))
                                                             : TextValue(value.number)});
            }
            run.text += piece;
        }
        run.text += rest;
        if (run.user) run.color = white;
        if (isColored) run.color = own;
        runs.push_back(std::move(run));
    }
    return runs;
}
