/*
 * Reads which pictures belong to which sheet and turns sheets and single pictures into jobs. The
 * constructor only sorts and checks the lines; addJobs() adds the jobs, each with a digest of what
 * goes into it, and painting, packing and encrypting wait until a job runs. The jobs refer to this
 * object and to the look and texts it was given, so these have to outlive them.
 */
#include "assets/painter/sheets.h"

#include "assets/painter/complaints.h"
#include "assets/painter/files.h"
#include "assets/painter/sheet.h"
#include "engine/draw/encrypted.h"

#include <algorithm>

namespace {

// The folder of a language is chosen by the market or, in most, by the device. Without one, the game finds
// the English pictures among the common ones.
struct Language {
    const char *column, *folder;
};
// The first entry must stay the common folder, since addJobs() makes untranslated sheets for that
// one alone. Two folders share the texts of the column TW.
constexpr Language languages[]{{"EN", "Images/"},
                               {"KR", "Images/language/ko/"},
                               {"JP", "Images/language/jp/"},
                               {"TW", "Images/language/tw/"},
                               {"TW", "Images/language/cn/"},
                               {"PLD", "Images/language/pol/"}};

// Takes in the texts the line names with "text=", so a changed translation changes the digest of
// just those pictures that show it.
std::string digestOf(const Line& line, const Look& look, const Texts& texts) {
    Digest digest;
    digest.add(look.digest(line));
    for (const std::string& word : line.words)
        if (std::string_view key; option(word, "text", key)) digest.add(texts(std::string(key)));
    return digest.text();
}

}  // namespace

Sheets::Sheets(const std::filesystem::path& assets, const Look& look, const TextTable& texts,
               const std::string& key) :
    look(look),
    texts(texts),
    key(key),
    pictures(readManifest(assets / "pictures.txt", "assets/pictures.txt")) {
    std::set<std::string> names;
    // Held back until the whole folder is read, because files come in no fixed order and a guest's
    // sheet may be described in a later one.
    std::vector<Line> guests;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(assets / "sheets")) {
        if (entry.path().extension() != ".txt") continue;
        for (Line& line : readManifest(entry.path(), entry.path().lexically_relative(assets.parent_path()))) {
            const std::string name = line.words[0];
            // The last slash counts: "cave/walls/stone" is the picture of a sheet "cave/walls".
            size_t slash = name.rfind('/');
            if (name == "encrypted" && line.words.size() == 2) encryptedSheets[line.words[1]] = line;
            else if (name == "translated" && line.words.size() == 2) translatedSheets[line.words[1]] = line;
            else if (name == "with" && line.words.size() == 3) guests.push_back(std::move(line));
            else if (slash == std::string::npos) complain(line.where, "the name should be SHEET/PICTURE");
            else if (!names.insert(name).second) complain(line.where, name + " is there already");
            else sheets[name.substr(0, slash)].push_back(std::move(line));
        }
    }
    for (const Line& line : guests) {
        // The lines are copied under their full names, so in the host's property list they are
        // still called "cave/walls/...". A map keeps this reference good even if the next lookup
        // adds an entry.
        std::vector<Line>& host = sheets[line.words[1]];
        const std::vector<Line>& guest = sheets[line.words[2]];
        if (guest.empty()) complain(line.where, "there is no sheet " + line.words[2]);
        host.insert(host.end(), guest.begin(), guest.end());
    }
    for (const auto* marked : {&encryptedSheets, &translatedSheets})
        for (const auto& [name, line] : *marked)
            if (!sheets.contains(name)) complain(line.where, "there is no sheet " + name);
}

void Sheets::addJobs(std::vector<Job>& jobs, const std::string& version) const {
    for (const auto& [name, lines] : sheets)
        for (auto [column, folder] : languages)
            if (translatedSheets.contains(name) || folder == languages[0].folder)
                addSheet(jobs, version, name, column, folder);
    for (const Line& line : pictures) {
        Texts english = [this](const std::string& word) { return texts.text(word, "EN"); };
        Digest digest;
        digest.add(version);
        digest.add(digestOf(line, look, english));
        // The line is held by reference, which is fine as it lives in a member; the text lookup is
        // copied because it ends with this loop.
        jobs.push_back({line.words[0], digest.text(), [=, this, &line] {
                            Image image = paint(line, look, english);
                            const std::string& name = line.words[0];
                            return std::vector<MadeFile>{
                                {"Images/" + name, name.ends_with(".jpg") ? jpeg(image) : png(image)}};
                        }});
    }
}

std::set<std::string> Sheets::names() const {
    std::set<std::string> all;
    for (const auto& [sheet, lines] : sheets)
        for (const Line& line : lines) all.insert(line.words[0]);
    return all;
}

void Sheets::addSheet(std::vector<Job>& jobs, const std::string& version, const std::string& name,
                      const char* language, const std::string& folder) const {
    const std::vector<Line>& lines = sheets.at(name);
    bool isEncrypted = encryptedSheets.contains(name);
    Texts inLanguage = [this, language](const std::string& word) { return texts.text(word, language); };
    Digest digest;
    digest.add(version);
    // The key counts only where it is used, so a new key leaves the digests of other sheets as
    // they were.
    if (isEncrypted) digest.add(key);
    for (const Line& line : lines) digest.add(digestOf(line, look, inLanguage));

    // Name, folder and text lookup are copied, as they may be gone when the job runs. The lines
    // stay in the map.
    jobs.push_back({folder + name, digest.text(), [=, this, &lines]() -> std::vector<MadeFile> {
                        Sheet sheet;
                        for (const Line& line : lines)
                            sheet.add(line.words[0], paint(line, look, inLanguage));
                        // If they don't fit, the job complains and makes no file at all.
                        if (!sheet.pack()) {
                            complain(lines[0].where, "the pictures of " + name + " don't fit on one sheet");
                            return {};
                        }
                        std::string picture = png(sheet.texture());
                        // Only the picture is encrypted; the property list stays readable.
                        if (isEncrypted)
                            picture = encrypted::encrypt(picture, encrypted::keyFromText(key.c_str()));
                        // The list names its texture without the folder: "a/cave" gives
                        // "cave.png". Without a slash, rfind gives npos, which plus 1 is 0, and
                        // the whole name stays.
                        std::string textureName = name.substr(name.rfind('/') + 1) + ".png";
                        return {{folder + name + ".plist", sheet.propertyList(textureName)},
                                {folder + name + ".png", picture}};
                    }});
}
