/*
 * Reads the table of texts, complains about rows that don't hold together, looks texts up by key
 * and language, and makes the files the game reads. The first row names the languages, and each
 * later one fills in a text for all of them, which the lookups rely on. The job that writes the
 * files refers to this table, so the table must outlive it.
 */
#include "assets/painter/texts.h"

#include "assets/painter/complaints.h"
#include "assets/painter/files.h"
#include "assets/painter/manifest.h"

namespace {

const char* const tableName = "assets/strings/stringsData.csv";

// The fields of a line. One in quotes may hold commas, and doubled quotes for quotes.
std::vector<std::string> fieldsOf(std::string_view line) {
    // Even an empty line has one field, so the constructor can take the key without a check.
    std::vector<std::string> fields(1);
    bool quoted = false;
    for (size_t i = 0; i < line.size(); ++i) {
        if (line[i] == '"') {
            // Inside quotes, "" is one quote and a comma is text: "a ""b"", c",d gives the fields
            // a "b", c and d.
            if (quoted && i + 1 < line.size() && line[i + 1] == '"') fields.back() += line[++i];
            else quoted = !quoted;
        } else if (line[i] == ',' && !quoted) {
            fields.emplace_back();
        } else {
            fields.back() += line[i];
        }
    }
    return fields;
}

// The printf parameters of a text in the order in which they are filled in: "ds" for "%d of %s".
std::string parameters(const std::string& text) {
    std::string kinds;
    for (size_t i = 0; (i = text.find('%', i)) != std::string::npos; ++i) {
        // "%%" is a percent sign and takes no parameter.
        if (++i < text.size() && text[i] == '%') continue;
        // Skips flags, width, precision and the length "l", so "%-5.2f" counts as f and "%ld" as
        // d.
        size_t end = text.find_first_not_of("0123456789.-+$l ", i);
        if (end == std::string::npos) return kinds + "?";
        size_t place = kinds.size() + 1;  // "%2$s" names its own
        // A translation may change the order: "%2$s of %1$d" first gives "?s", then "ds", the same
        // as "%d of %s".
        if (size_t dollar = text.find('$', i); dollar < end) place = std::stoul(text.substr(i, dollar - i));
        if (place > 9) return kinds + "?";
        if (kinds.size() < place) kinds.resize(place, '?');
        kinds[place - 1] = text[end];
        i = end;
    }
    return kinds;
}

// Enough for text between tags, where ">" and quotes may stand as they are.
std::string escaped(const std::string& text) {
    std::string result;
    for (char c : text) {
        if (c == '&') result += "&amp;";
        else if (c == '<') result += "&lt;";
        else result += c;
    }
    return result;
}

}  // namespace

TextTable::TextTable(const std::filesystem::path& assets) {
    content = readFile(assets / "strings/stringsData.csv").value_or("");
    int count = 0;
    // Lines are split before quotes are looked at, so a text can't contain a line break.
    for (const std::string& line : split(content, '\n')) {
        std::string where = std::string(tableName) + ":" + std::to_string(++count);
        std::vector<std::string> fields = fieldsOf(line);
        if (count == 1) {
            languages.assign(fields.begin() + 1, fields.end());
            continue;
        }
        const std::string& key = fields[0];
        // A key with "//" anywhere in it marks a row to leave out.
        if (key.empty() || key.find("//") != std::string::npos) continue;
        if (fields.size() != languages.size() + 1)
            complain(where, "a text is missing, or a comma needs quotes");
        if (texts.contains(key)) complain(where, key + " stands twice");
        // Missing texts become empty after the complaint, so that each language has an entry for
        // at() to find.
        fields.resize(languages.size() + 1);
        for (size_t i = 0; i < languages.size(); ++i) {
            // The first language is the measure. A text that differs is kept all the same.
            if (parameters(fields[i + 1]) != parameters(fields[1]))
                complain(where, key + ": the parameters in " + languages[i] + " differ from those in " +
                                    languages[0]);
            texts[key][languages[i]] = fields[i + 1];
        }
    }
}

std::string TextTable::text(const std::string& key, const std::string& language) const {
    auto found = texts.find(key);
    // An unknown key is shown in place of its text. A language the first row doesn't name makes
    // at() throw.
    if (found == texts.end()) return complain(tableName, "there is no text " + key), key;
    return found->second.at(language);
}

void TextTable::addJobs(std::vector<Job>& jobs, const std::string& version) const {
    Digest digest;
    digest.add(version);
    digest.add(content);
    jobs.push_back(
        {"texts", digest.text(), [this] {
             std::vector<MadeFile> files{{"Strings/stringsData.csv", content}};
             // The code names the file and the second entry the column it is filled from, so IND
             // gets the texts of EN and CN those of TW.
             static const std::pair<const char*, const char*> documents[]{
                 {"EN", "EN"}, {"IND", "EN"}, {"KR", "KR"},  {"JP", "JP"},
                 {"TW", "TW"}, {"CN", "TW"},  {"PLD", "PLD"}};
             for (auto [code, language] : documents) {
                 std::string document = "<?xml version=\"1.0\" encoding=\"utf-8\"?>\n<resources>\n";
                 for (const auto& [key, all] : texts)
                     document += "<string name=\"" + key + "\">" + escaped(all.at(language)) + "</string>\n";
                 files.push_back(
                     {std::string("Strings/stringsData_") + code + ".xml", document + "</resources>\n"});
             }
             return files;
         }});
}
