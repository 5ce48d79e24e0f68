/*
 * Looks through the game's C++ sources for string literals that name a text, a file or a picture,
 * and complains about those that can't be found. The painted files and the names of the frames are
 * gathered once in a Set; then literalsOf cuts each source into literals with what stands around
 * them. The call before a literal decides first whether it is a text key, and only then does its
 * form tell a file from a picture. Names with "%d" or "%s" are compared by isMadeBy, on which the
 * lookups of Set rest.
 */
#include "assets/painter/used.h"

#include "assets/painter/complaints.h"
#include "assets/painter/files.h"

#include <algorithm>
#include <set>

namespace {

namespace fs = std::filesystem;

struct Literal {
    std::string text, call;  // of button("ok"): "ok" and "button"
    bool isOfObject;         // reply.text("nick")
    bool goesOn;             // "mission" + number
    size_t line;
};

bool isWord(char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; }

// The string literals of a source file outside of comments.
std::vector<Literal> literalsOf(const std::string& code) {
    std::vector<Literal> literals;
    size_t line = 1;
    std::string before;  // what stands before the next literal, without the spaces
    for (size_t i = 0; i < code.size(); ++i) {
        if (code[i] == '\n') ++line;
        if (code.compare(i, 2, "//") == 0) {
            // Stops one short of the line's end, so that the loop's own step lands on the '\n' and
            // the line is still counted.
            i = std::min(code.find('\n', i), code.size()) - 1;
        } else if (code[i] == '\'') {
            // On to the closing quote: two steps for 'a', three for '\n'. Otherwise the quote in
            // '"' would open a string.
            i += code[i + 1] == '\\' ? 3 : 2;
        } else if (code[i] != '"') {
            if (!std::isspace(static_cast<unsigned char>(code[i]))) before += code[i];
        } else {
            std::string text;
            for (++i; i < code.size() && code[i] != '"'; ++i) {
                // The character after a backslash is kept as it is: \" doesn't end the literal,
                // and \n becomes a plain n.
                if (code[i] == '\\') ++i;
                text += code[i];
            }
            std::string call;
            bool isOfObject = false;
            // Only a first argument gets a call. For reply.text( the walk back stops at the dot,
            // which leaves "text" and marks it as of an object; a later argument follows a comma
            // and has none.
            if (before.ends_with('(')) {
                size_t end = before.size() - 1, start = end;
                while (start > 0 && isWord(before[start - 1])) --start;
                call = before.substr(start, end - start);
                isOfObject = start > 0 && (before[start - 1] == '.' || before[start - 1] == '>');
            }
            // Closing brackets are passed over too, so name("crown_") + number also goes on.
            size_t next = code.find_first_not_of(" \n)", i + 1);
            literals.push_back(
                {text, call, isOfObject, next != std::string::npos && code[next] == '+', line});
            before.clear();
        }
    }
    return literals;
}

// Whether a name is made by a format: "crown_3" by "crown_%d".
bool isMadeBy(std::string_view format, std::string_view name) {
    size_t place = format.find('%');
    if (place == std::string_view::npos) return format == name;
    if (name.substr(0, place) != format.substr(0, place)) return false;
    size_t after = format.find_first_of("ds", place) + 1;
    // A place takes one character or more, of whatever kind, and each length is tried. With
    // "crown_%d" and "crown_3" nothing is left of either after the 3, so they match; "crown_"
    // alone doesn't.
    for (size_t i = place + 1; i <= name.size(); ++i)
        if (isMadeBy(format.substr(after), name.substr(i))) return true;
    return false;
}

class Set {
public:
    Set(const fs::path& painted, const Sheets& sheets) : frames(sheets.names()) {
        for (const auto& entry : fs::recursive_directory_iterator(painted))
            if (entry.is_regular_file()) files.insert(entry.path().lexically_relative(painted));
    }

    // The game looks for files in several folders, and puts some names together from two parts.
    bool hasFile(const std::string& name) const {
        // Tries each ending of the path, not just those after a slash: "ui/bag_on.png" is found by
        // "bag_on.png" and by "_on.png".
        return std::any_of(files.begin(), files.end(), [&](const std::string& file) {
            for (size_t at = 0; at < file.size(); ++at)
                if (isMadeBy(name, std::string_view(file).substr(at))) return true;
            return false;
        });
    }

    // A frame, or what the names of frames or files begin with.
    bool hasPicture(const std::string& name, bool asBeginning) const {
        auto isIt = [&](const std::string& frame) {
            return isMadeBy(asBeginning ? name + "%s" : name, frame);
        };
        // A file may go on after the name even if a frame may not, since its kind follows:
        // "cave/bag" is met by "cave/bag.png".
        return std::any_of(frames.begin(), frames.end(), isIt) || hasFile(name + "%s");
    }

private:
    std::set<std::string> frames, files;
};

bool isFile(std::string_view text) {
    static const std::set<std::string_view> kinds{"jpg", "png", "json", "atlas", "plist",
                                                  "fnt", "mp3", "otf",  "ttf",   "csv"};
    size_t dot = text.rfind('.');
    return dot != std::string_view::npos && dot > 0 && text[0] != '/' && kinds.contains(text.substr(dot + 1));
}

// "cave/bag", and none of the other things that are written with a slash.
bool isPicture(std::string_view text) {
    size_t slash = text.find('/');
    if (slash == std::string_view::npos || slash == 0 || text.find("//") != std::string_view::npos)
        return false;
    auto belongs = [](char c) {
        return isWord(c) || std::string_view("/%()-").find(c) != std::string_view::npos;
    };
    // First parts that rule a picture out, as in "text/plain".
    static const std::set<std::string_view> others{"com", "java", "Images", "Strings", "application", "text"};
    return std::all_of(text.begin(), text.end(), belongs) && !others.contains(text.substr(0, slash));
}

bool isTextKey(const Literal& literal) {
    static const std::set<std::string_view> calls{"notice", "button", "setTitle", "getString",
                                                  "getStringWithParams"};
    // A text() called on an object reads something else, such as a field of a reply; the other
    // calls count on objects too.
    return calls.contains(literal.call) || (literal.call == "text" && !literal.isOfObject);
}

}  // namespace

void checkUsed(const fs::path& source, const fs::path& painted, const Sheets& sheets,
               const TextTable& texts) {
    Set set(painted, sheets);
    for (const auto& entry : fs::recursive_directory_iterator(source / "Classes")) {
        if (entry.path().extension() != ".cpp" && entry.path().extension() != ".h") continue;
        std::string file = entry.path().lexically_relative(source);
        for (const Literal& literal : literalsOf(readFile(entry.path()).value_or(""))) {
            const std::string& text = literal.text;
            // Stays null both for a literal that was found and for one that is none of the three
            // kinds.
            const char* missing = nullptr;
            if (isTextKey(literal)) missing = texts.has(text, literal.goesOn) ? nullptr : "text";
            else if (isFile(text)) missing = set.hasFile(text) ? nullptr : "file";
            else if (isPicture(text))
                missing = set.hasPicture(text, literal.goesOn || text.ends_with('/')) ? nullptr : "picture";
            if (missing)
                complain(file + ":" + std::to_string(literal.line),
                         std::string("no ") + missing + " " + text);
        }
    }
}
