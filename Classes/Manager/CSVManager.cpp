#include "Classes/Manager/CSVManager.h"

#include "Classes/Manager/Market.h"
#include "Classes/Manager/Util.h"
#include "engine/base/marked_color.h"
#include "engine/base/text.h"
#include "engine/files/files.h"
#include "engine/java/device.h"

#include <algorithm>

#include <tinyxml2.h>

// --- places in texts -------------------------------------------------------------------------------------

static bool isOneOf(char c, std::string_view characters) {
    return characters.find(c) != std::string_view::npos;
}

// One place: flags, width and precision as printf has them, then its kind. Empty when it is none.
static std::string_view placeAt(std::string_view text) {
    size_t end = text.find_first_not_of("-+ 0#123456789.lhz", 1);
    if (end == std::string_view::npos || !isOneOf(text[end], "diufFeEgGsxXc")) return {};
    return text.substr(0, end + 1);
}

static std::string fill(std::string_view place, const TextValue& value) {
    char kind = place.back();
    if (!value.isNumber || kind == 's' || kind == 'c') return value.text;
    std::string form;  // of the characters that placeAt lets through only
    int digits = 0;    // a width or precision of more than three would only cost memory
    for (char c : place.substr(0, place.size() - 1)) {
        if (isOneOf(c, "lhz")) continue;
        digits = isOneOf(c, "0123456789") ? digits + 1 : 0;
        if (digits <= 3 && form.size() < 12) form += c;
    }
    char buffer[400] = "";
    if (isOneOf(kind, "diuxX")) {
        form += kind == 'x' || kind == 'X' ? std::string("ll") + kind : "lld";
        std::snprintf(buffer, sizeof buffer, form.c_str(), static_cast<long long>(value.number));
    } else {
        form += kind;
        std::snprintf(buffer, sizeof buffer, form.c_str(), value.number);
    }
    return buffer;
}

std::string fillText(std::string_view text, const std::vector<TextValue>& values) {
    std::string filled;
    size_t next = 0;
    while (!text.empty()) {
        size_t sign = std::min(text.find('%'), text.size());
        filled += text.substr(0, sign);
        text.remove_prefix(sign);
        if (text.empty()) break;
        if (text.starts_with("%%")) {
            filled += '%';
            text.remove_prefix(2);
        } else if (std::string_view place = placeAt(text); !place.empty()) {
            if (next < values.size()) filled += fill(place, values[next]);
            ++next;
            text.remove_prefix(place.size());
        } else {
            filled += '%';
            text.remove_prefix(1);
        }
    }
    return filled;
}

// --- reading ---------------------------------------------------------------------------------------------

bool KCSVParse::openFile(const std::string& name) {
    auto content = files::read("Strings/" + name);
    if (!content) return false;
    read(*content);
    return true;
}

void KCSVParse::read(std::string_view content) {
    for (const std::string& line : StringSplit(content, '\n')) rows.push_back(split(line));
}

const std::string& KCSVParse::getData(size_t row, size_t column) const {
    static const std::string none;
    return row < rows.size() && column < rows[row].size() ? rows[row][column] : none;
}

int KCSVParse::findColsData(size_t column, std::string_view text) const {
    for (size_t row = 0; row < rows.size(); ++row)
        if (column < rows[row].size() && rows[row][column] == text) return static_cast<int>(row);
    return -1;
}

std::vector<std::string> KCSVParse::split(std::string_view line) const {
    std::vector<std::string> fields;
    if (line.empty()) return fields;
    for (size_t at = 0;;) {
        std::string field;
        if (at < line.size() && line[at] == '"') {
            // Two quotes stand for one; a single one closes.
            for (++at; at < line.size() && (line[at] != '"' || line.substr(at).starts_with("\"\"")); ++at) {
                field += line[at];
                if (line[at] == '"') ++at;
            }
            if (at < line.size()) ++at;
        }
        size_t end = std::min(Util::findAny(line, separators, at), line.size());
        field += line.substr(at, end - at);
        fields.push_back(std::move(field));
        if (end == line.size()) return fields;
        at = end + 1;
    }
}

std::vector<std::string> KCSVParse::StringSplit(std::string_view text, char separator) {
    return Util::strSplit(text, {&separator, 1});
}

static std::string trimmed(std::string_view text) {
    constexpr std::string_view blank = " \t\n\v\r";
    size_t first = text.find_first_not_of(blank);
    if (first == std::string_view::npos) return {};
    return std::string(text.substr(first, text.find_last_not_of(blank) - first + 1));
}

// --- the tables ------------------------------------------------------------------------------------------

// The column of the text table and the letters of the second table's file.
static std::string languageName(bool withSimplified) {
    switch (device::language()) {
    case device::Chinese: return withSimplified ? "CN" : "TW";  // like the signs in the pictures
    case device::Korean: return "KR";
    case device::Japanese: return "JP";
    case device::TraditionalChinese: return "TW";
    case device::Polish: return withSimplified ? "EN" : "PLD";
    default: return "EN";
    }
}

CSVManager* CSVManager::getInstance() {
    static CSVManager* instance = new CSVManager;
    return instance;
}

// A row of the table is one line: "\n" stands for a break.
static std::string withLineBreaks(std::string text) {
    for (size_t at = 0; (at = text.find("\\n", at)) != std::string::npos;) text.replace(at, 2, "\n");
    return text;
}

// A downloaded table may be older than the game: what it lacks, the packaged one has.
CSVManager::CSVManager() {
    constexpr auto name = "Strings/stringsData.csv";
    auto packaged = files::readPackaged(name), newest = files::read(name);
    if (newest != packaged) add(newest.value_or(""));
    add(packaged.value_or(""));
    if (texts.empty()) logLine("The text table is missing");
}

void CSVManager::add(std::string_view content) {
    KCSVParse table;
    table.read(content);
    const std::string& market = Market::current().textColumn;
    std::string language = market.empty() ? languageName(false) : market;
    size_t column = 1;
    while (column < 8 && table.getData(0, column) != language) ++column;
    if (column == 8) return;
    for (size_t row = 1; row < table.rowCount(); ++row) {
        std::string key = trimmed(table.getData(row, 0));
        if (key.empty() || key.find("//") != std::string::npos) continue;
        texts.emplace(key, replaceToLtGt(withLineBreaks(trimmed(table.getData(row, column)))));
    }
}

std::string CSVManager::getString(std::string_view key) const {
    auto found = texts.find(key);
    return found == texts.end() ? std::string() : found->second;
}

std::string CSVManager::replaceToLtGt(std::string_view text) {
    std::string escaped;
    for (size_t sign; (sign = text.find('<')) != std::string_view::npos;) {
        escaped += text.substr(0, sign);
        text.remove_prefix(sign);
        size_t end = text.find('>');
        std::string_view mark = end == std::string_view::npos ? "" : text.substr(1, end - 1);
        if (markedColor(mark.substr(mark.starts_with('/')))) {
            escaped += "&lt;" + std::string(mark) + "&gt;";
            text.remove_prefix(end + 1);
        } else {
            escaped += '<';
            text.remove_prefix(1);
        }
    }
    escaped += text;
    return escaped;
}

StringManager* StringManager::getInstance() {
    static StringManager* instance = new StringManager;
    return instance;
}

std::string StringManager::getXMLFilePath() {
    const std::string& market = Market::current().xmlTexts;
    return "Strings/stringsData_" + (market.empty() ? languageName(true) : market) + ".xml";
}

StringManager::StringManager() {
    std::string content = files::read(getXMLFilePath()).value_or("");
    tinyxml2::XMLDocument document;
    document.Parse(content.data(), content.size());
    const tinyxml2::XMLElement* root = document.RootElement();
    if (!root) {
        logLine("read root node error");
        return;
    }
    for (auto entry = root->FirstChildElement("string"); entry; entry = entry->NextSiblingElement("string")) {
        const char *key = entry->Attribute("name"), *value = entry->GetText();
        if (key) texts.emplace(key, CSVManager::replaceToLtGt(value ? value : ""));
    }
}

std::string StringManager::getString(std::string_view key) const {
    auto found = texts.find(key);
    return found == texts.end() ? std::string() : found->second;
}
