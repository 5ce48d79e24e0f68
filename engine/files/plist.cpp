#include "engine/files/plist.h"

#include "engine/base/numbers.h"

#include <algorithm>
#include <limits>

static const Plist nothing;

const Plist& Plist::operator[](std::string_view key) const {
    for (auto& [name, value] : members)
        if (name == key) return value;
    return nothing;
}

const Plist& Plist::operator[](size_t index) const {
    return index < members.size() ? members[index].second : nothing;
}

double Plist::number(double none) const {
    std::string_view text = content;
    return nextNumber(text).value_or(none);
}

int Plist::integer(int none) const {
    constexpr double most = std::numeric_limits<int>::max();
    return static_cast<int>(std::clamp(number(none), -most, most));
}

bool Plist::boolean(bool none) const {
    if (type == Boolean) return content == "true";
    return type == Number ? number() != 0 : none;
}

// Knows as much of XML as property lists need.
class PlistReader {
public:
    explicit PlistReader(std::string_view xml) : rest(xml) {}

    Plist document() {
        Plist value;
        while (nextTag() && (tag.name == "plist" || tag.closes)) {
        }
        if (!read(value, 0)) value = {};
        return value;
    }

private:
    struct Tag {
        std::string_view name;
        bool closes = false;  // </name>
        bool empty = false;   // <name/>
    };
    static constexpr int deepest = 32;  // what is outside input must not use up the stack

    // Everything up to the mark, moving on past it.
    std::string_view upTo(std::string_view mark) {
        size_t at = rest.find(mark);
        std::string_view before = rest.substr(0, at);
        rest.remove_prefix(at == rest.npos ? rest.size() : at + mark.size());
        return before;
    }

    bool nextTag() {
        for (;;) {
            upTo("<");
            if (rest.find('>') == rest.npos) return tag = {}, false;
            if (rest.substr(0, 3) == "!--") {
                upTo("-->");
                continue;
            }
            std::string_view inside = upTo(">");
            if (inside.empty() || inside[0] == '?' || inside[0] == '!') continue;
            tag.closes = inside[0] == '/';
            tag.empty = inside.back() == '/';
            if (tag.closes) inside.remove_prefix(1);
            tag.name = inside.substr(0, inside.find_first_of(" \t\r\n/"));
            return true;
        }
    }

    // The text up to the closing tag of the one just read.
    std::string readText() {
        if (tag.empty) return {};
        std::string text;
        std::string_view raw = upTo("<");
        while (!raw.empty()) {
            size_t and_ = raw.find('&');
            text += raw.substr(0, and_);
            if (and_ == raw.npos) break;
            raw.remove_prefix(and_);
            text += character(raw);
        }
        upTo(">");
        return text;
    }

    static char character(std::string_view& raw) {
        static constexpr std::pair<std::string_view, char> names[] = {
            {"&amp;", '&'}, {"&lt;", '<'}, {"&gt;", '>'}, {"&quot;", '"'}, {"&apos;", '\''}};
        for (auto& [name, meaning] : names) {
            if (raw.substr(0, name.size()) != name) continue;
            raw.remove_prefix(name.size());
            return meaning;
        }
        raw.remove_prefix(1);
        return '&';
    }

    // The value that the tag just read begins. False when the file ends or breaks inside it.
    bool read(Plist& value, int depth) {
        if (tag.name.empty() || tag.closes || depth > deepest) return false;
        if (tag.name == "dict" || tag.name == "array") {
            bool named = tag.name == "dict";
            value.type = named ? Plist::Dictionary : Plist::Array;
            if (tag.empty) return true;
            while (nextTag()) {
                if (tag.closes) return tag.name == (named ? "dict" : "array");
                auto& [name, member] = value.members.emplace_back();
                if (named) {
                    if (tag.name != "key") return false;
                    name = readText();
                    if (!nextTag()) return false;
                }
                if (!read(member, depth + 1)) return false;
            }
            return false;
        }
        if (tag.name == "true" || tag.name == "false") {
            value.type = Plist::Boolean;
            value.content = tag.name;
            readText();
            return true;
        }
        value.type = tag.name == "real" || tag.name == "integer" ? Plist::Number : Plist::Text;
        value.content = readText();
        return true;
    }

    std::string_view rest;
    Tag tag;
};

Plist Plist::parse(std::string_view xml) { return PlistReader(xml).document(); }
