/*
 * Reads text files into Lines of words. readManifest() strips comments, joins indented lines to
 * the one above, spells a line out into one for each combination of its families' values, and only
 * then cuts it into words. readLists() reads the same format to fill the shared named lists, which
 * braces are looked up in, so it has to run before the manifests that use them.
 */
#include "assets/painter/manifest.h"

#include "assets/painter/complaints.h"
#include "assets/painter/files.h"

#include <charconv>
#include <map>
#include <optional>

namespace {

using Values = std::vector<std::string>;

std::map<std::string, Values, std::less<>> lists;

// "08..11" gives 08, 09, 10, 11: a first number that begins with a zero sets the width, but "0..3"
// isn't padded. A piece that is no range goes in as it stands, even an empty one.
void addValues(std::string_view piece, Values& to) {
    piece.remove_prefix(std::min(piece.find_first_not_of(' '), piece.size()));  // of a line broken off there
    size_t dots = piece.find("..");
    double first = 0, last = 0;
    if (dots == std::string_view::npos || !number(piece.substr(0, dots), first) ||
        !number(piece.substr(dots + 2), last))
        return void(to.emplace_back(piece));
    size_t digits = piece[0] == '0' && dots > 1 ? dots : 0;
    for (int i = static_cast<int>(first); i <= static_cast<int>(last); ++i) {
        std::string value = std::to_string(i);
        if (value.size() < digits) value.insert(0, digits - value.size(), '0');
        to.push_back(value);
    }
}

// What stands between two braces: "a,b,c", "1..6,9", or the name of a list.
Values valuesOf(std::string_view inside) {
    // A name that isn't among the lists falls through and becomes a value itself.
    if (auto list = lists.find(inside); list != lists.end()) return list->second;
    Values values;
    for (const std::string& piece : split(inside, ',')) addValues(piece, values);
    return values;
}

// Goes through the braces of a line. `replace` gets what is inside and whether it stands in the first word.
template<typename Replace> std::string withBraces(std::string_view line, Replace replace) {
    std::string result;
    size_t nameEnd = line.find(' ');
    for (size_t i = 0; i < line.size(); ++i) {
        // Braces don't nest: the first "}" closes. A "{" that is never closed is copied like any
        // other character.
        size_t close = line[i] == '{' ? line.find('}', i) : std::string_view::npos;
        if (close == std::string_view::npos) {
            result += line[i];
            continue;
        }
        result += replace(line.substr(i + 1, close - i - 1), i < nameEnd);
        i = close;
    }
    return result;
}

// Spells out the families of a line.
std::vector<std::string> spellOut(const std::string& line) {
    std::vector<Values> families;
    withBraces(line, [&](std::string_view inside, bool inName) {
        if (inName) families.push_back(valuesOf(inside));
        return "";
    });
    // Without families the line comes out once; a family without values, such as "5..1", leaves no
    // line at all.
    size_t count = 1;
    for (const Values& family : families) count *= family.size();

    std::vector<std::string> lines;
    for (size_t i = 0; i < count; ++i) {
        std::vector<size_t> at(families.size());  // the last family runs fastest
        // Takes i apart like a number with one digit for each family: for "{1,2}{x,y}", i = 2
        // gives x and a rest of 1, so "2x".
        for (size_t f = families.size(), rest = i; f-- > 0; rest /= families[f].size())
            at[f] = rest % families[f].size();
        size_t next = 0;
        lines.push_back(withBraces(line, [&](std::string_view inside, bool inName) -> std::string {
            if (inName) {
                size_t family = next++;
                return families[family][at[family]];
            }
            size_t family = 0;
            if (inside.size() > 1 && inside[1] == ':' && inside[0] >= '1' && inside[0] <= '9') {
                family = static_cast<size_t>(inside[0] - '1');
                inside.remove_prefix(2);
            }
            // There is no family to run along with, so the braces stay in the text.
            if (family >= families.size()) return "{" + std::string(inside) + "}";
            if (inside.empty()) return families[family][at[family]];
            Values values = valuesOf(inside);
            // A shorter list begins again: with two values the third member gets the first.
            return values[at[family] % values.size()];
        }));
    }
    return lines;
}

// Quotes keep spaces from ending a word and stay part of it. There is no result when a quote is
// left open.
std::optional<std::vector<std::string>> wordsOf(std::string_view line) {
    std::vector<std::string> words;
    for (size_t i = 0; i < line.size();) {
        if (line[i] == ' ') {
            ++i;
            continue;
        }
        std::string word;
        bool quoted = false;
        for (; i < line.size() && (quoted || line[i] != ' '); ++i) {
            if (line[i] == '"') quoted = !quoted;
            if (quoted && line[i] == '\\' && i + 1 < line.size() && line[i + 1] == 'n') word += '\n', ++i;
            else word += line[i];
        }
        if (quoted) return std::nullopt;
        words.push_back(word);
    }
    return words;
}

}  // namespace

std::vector<Line> readManifest(const std::filesystem::path& file, const std::string& shownAs) {
    std::optional<std::string> content = readFile(file);
    if (!content) complain(shownAs, "can't be read");

    std::vector<std::pair<int, std::string>> joined;  // with the number of its first line
    int count = 0;
    for (std::string& line : split(content.value_or(""), '\n')) {
        ++count;
        // Within a line the blanks around "#" are needed, so that "main=#fff" keeps its colour.
        size_t comment = line.starts_with('#') ? 0 : line.find(" # ");
        if (comment != std::string::npos) line.resize(comment);
        for (char& c : line)
            if (c == '\t' || c == '\r') c = ' ';
        size_t start = line.find_first_not_of(' ');
        if (start == std::string::npos) continue;
        // The indentation is added too; it keeps the last word above apart from the first one
        // here.
        if (start > 0 && !joined.empty()) joined.back().second += line;
        else joined.emplace_back(count, line);
    }

    std::vector<Line> lines;
    for (const auto& [at, text] : joined) {
        std::string where = shownAs + ":" + std::to_string(at);
        // Words are cut after the braces are filled, since a list that goes on in the next line
        // has blanks inside its braces.
        for (const std::string& spelled : spellOut(text)) {
            if (auto words = wordsOf(spelled)) lines.push_back({where, *words, spelled});
            else complain(where, "a quote isn't closed");
        }
    }
    return lines;
}

void readLists(const std::filesystem::path& file, const std::string& shownAs) {
    // The whole file is spelled out before its first list is stored, so its braces can't use a
    // list that the same call reads.
    for (const Line& line : readManifest(file, shownAs)) {
        Values values;
        for (size_t i = 1; i < line.words.size(); ++i)
            for (const std::string& piece : split(line.words[i], ',')) addValues(piece, values);
        lists[line.words[0]] = values;
    }
}

// Empty parts are kept: "a,,b" gives three, and an empty text gives one.
std::vector<std::string> split(std::string_view text, char at) {
    std::vector<std::string> parts;
    for (;;) {
        size_t end = text.find(at);
        parts.emplace_back(text.substr(0, end));
        if (end == std::string_view::npos) return parts;
        text.remove_prefix(end + 1);
    }
}

// `value` points into the word, which has to outlive it. It is left alone when the result is
// false.
bool option(std::string_view word, std::string_view name, std::string_view& value) {
    if (word.size() <= name.size() || !word.starts_with(name) || word[name.size()] != '=') return false;
    value = word.substr(name.size() + 1);
    return true;
}

// The number has to fill the whole text: "12px" is refused, though `value` is 12 by then.
bool number(std::string_view text, double& value) {
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    return error == std::errc() && end == text.data() + text.size();
}

bool pair(std::string_view text, char between, double& first, double& second) {
    size_t middle = text.find(between);
    return middle != std::string_view::npos && number(text.substr(0, middle), first) &&
           number(text.substr(middle + 1), second);
}
