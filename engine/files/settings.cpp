#include "engine/files/settings.h"

#include "engine/base/clock.h"
#include "engine/base/numbers.h"
#include "engine/base/post.h"
#include "engine/base/text.h"
#include "engine/files/files.h"

#include <cerrno>
#include <charconv>
#include <cstdio>
#include <cstring>
#include <map>
#include <tuple>

#include <fcntl.h>
#include <sys/stat.h>

namespace settings {

using Values = std::map<std::string, std::string, std::less<>>;
using Changes = std::map<std::string, std::optional<std::string>>;  // without a value: removed
using Stamp = std::tuple<ino_t, off_t, time_t, long>;  // tells one state of the file from the next

static auto& folder = *new std::string;  // where the file is
static int lockFile = -1;
static auto& values = *new Values;    // as the game sees them
static auto& changes = *new Changes;  // of the game's, to be written
static std::optional<Stamp> stamp;    // of the file as it was read
static bool damaged = false;
static bool looked = false;   // at the file, in this frame
static bool changed = false;  // since the last try to write

// --- the file's format ------------------------------------------------------------------------------------

static void skip(std::string_view& text, std::string_view characters) {
    text.remove_prefix(std::min(text.find_first_not_of(characters), text.size()));
}

static char take(std::string_view& text) {
    char first = text.front();
    text.remove_prefix(1);
    return first;
}

// Reads a key or a value up to one of the characters that end it. False for what no writer writes.
static bool readPart(std::string_view& text, std::string_view ends, std::string& part) {
    std::u16string units;
    while (!text.empty() && ends.find(text.front()) == ends.npos) {
        auto letter = static_cast<unsigned char>(take(text));
        if (letter < ' ' && letter != '\t' && letter != '\f') return false;
        if (letter != '\\' || text.empty()) {
            units += letter;
            continue;
        }
        letter = static_cast<unsigned char>(take(text));
        if (letter == 'u') {
            uint16_t unit = 0;
            const char* end = text.data() + 4;
            if (text.size() < 4 || std::from_chars(text.data(), end, unit, 16).ptr != end) return false;
            text.remove_prefix(4);
            units += static_cast<char16_t>(unit);
        } else if (letter == '\n' || letter == '\r') {
            skip(text, " \t\f\r\n");  // the line goes on
        } else {
            size_t named = std::string_view("tnrf").find(static_cast<char>(letter));
            units += named == std::string_view::npos ? letter : u"\t\n\r\f"[named];
        }
    }
    part = fromUtf16(units);
    return true;
}

static std::optional<Values> parse(std::string_view text) {
    Values read;
    while (skip(text, " \t\f\r\n"), !text.empty()) {
        if (text.front() == '#' || text.front() == '!') {
            text.remove_prefix(std::min(text.find_first_of("\r\n"), text.size()));
            continue;
        }
        std::string key, value;
        if (!readPart(text, "=: \t\f\r\n", key)) return {};
        skip(text, " \t\f");
        if (!text.empty() && (text.front() == '=' || text.front() == ':')) text.remove_prefix(1);
        skip(text, " \t\f");
        if (!readPart(text, "\r\n", value)) return {};
        read[key] = value;
    }
    return read;
}

static std::string escape(std::string_view text) {
    std::string line;
    for (char16_t unit : toUtf16(text)) {
        if (unit < ' ' || unit > '~') {
            line += "\\u";
            for (int shift = 12; shift >= 0; shift -= 4) line += "0123456789ABCDEF"[unit >> shift & 15];
            continue;
        }
        if (std::strchr("\\ =:#!", unit)) line += '\\';
        line += static_cast<char>(unit);
    }
    return line;
}

// --- the file ---------------------------------------------------------------------------------------------

static std::string filePath() { return folder + "settings.properties"; }

static Stamp stampOf(const std::string& path) {
    struct stat file;
    if (stat(path.c_str(), &file) != 0) return {};
    return {file.st_ino, file.st_size, file.st_mtim.tv_sec, file.st_mtim.tv_nsec};
}

// Takes over what the other side wrote, below what is still to be written.
static void load() {
    Stamp now = stampOf(filePath());
    if (now == stamp) return;
    stamp = now;
    auto text = now == Stamp() ? "" : files::read(filePath());
    auto read = text ? parse(*text) : std::nullopt;
    damaged = !read;
    if (damaged) logLine("the settings are damaged, starting with none: " + filePath());
    values = std::move(read).value_or(Values());
    for (auto& [key, value] : changes) {
        if (value) values[key] = *value;
        else values.erase(key);
    }
}

// Keeps the Java side from writing. The lock is the open file's, as one of the process wouldn't keep out a
// part of the same process.
class Lock {
public:
    Lock() { set(F_WRLCK); }
    ~Lock() { set(F_UNLCK); }

private:
    void set(short type) {
        struct {
            struct flock whole;
            char rest[16];  // a 32-bit phone hands this to a kernel that reads the longer form
        } lock = {};
        lock.whole.l_type = type;
        lock.whole.l_whence = SEEK_SET;
        while (fcntl(lockFile, F_OFD_SETLKW, &lock) != 0 && errno == EINTR) continue;
    }
};

static bool save() {
    changed = false;
    if (changes.empty()) return true;
    if (folder.empty()) return false;
    Lock lock;
    load();
    if (damaged)
        std::rename(filePath().c_str(),
                    (filePath() + ".damaged-" + std::to_string(Clock::seconds())).c_str());
    std::string text;
    for (auto& [key, value] : values) text += escape(key) + "=" + escape(value) + "\n";
    if (!files::write(filePath(), text, false)) return false;  // it is done in the middle of the game
    changes.clear();
    damaged = false;
    stamp = stampOf(filePath());
    return true;
}

// Called before the values are used. Once a frame is often enough to look at the file.
static void look() {
    if (folder != files::writable()) {
        folder = files::writable();
        // Stays open for good: closing it would also end a lock that Java has just taken.
        lockFile = open((folder + "settings.lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0666);
        stamp.reset();
        looked = false;
    }
    if (looked) return;
    looked = true;
    if (!folder.empty()) load();
    post([] {
        looked = false;
        if (changed) save();
    });
}

bool flush() {
    look();
    return save();
}

// --- values -----------------------------------------------------------------------------------------------

static const std::string* find(std::string_view key) {
    look();
    auto found = values.find(key);
    return found == values.end() ? nullptr : &found->second;
}

template<class Number> static void setNumber(std::string_view key, Number value) {
    char text[32];
    set(key,
        std::string_view(text, static_cast<size_t>(std::to_chars(text, std::end(text), value).ptr - text)));
}

bool get(std::string_view key, bool none) {
    const std::string* text = find(key);
    return text && (*text == "true" || *text == "false") ? *text == "true" : none;
}
template<class Integer> static Integer getInteger(std::string_view key, Integer none) {
    const std::string* text = find(key);
    if (!text) return none;
    const char* end = text->data() + text->size();
    Integer value = 0;
    auto [after, problem] = std::from_chars(text->data(), end, value);
    return problem == std::errc() && after == end ? value : none;
}
int get(std::string_view key, int none) { return getInteger(key, none); }
int64_t get(std::string_view key, int64_t none) { return getInteger(key, none); }
double get(std::string_view key, double none) {
    const std::string* text = find(key);
    std::string_view rest = text ? std::string_view(*text) : "";
    auto value = nextNumber(rest);
    return value && rest.empty() ? *value : none;
}
std::string get(std::string_view key, std::string_view none) {
    const std::string* text = find(key);
    return text ? *text : std::string(none);
}

void set(std::string_view key, bool value) { set(key, value ? "true" : "false"); }
void set(std::string_view key, int value) { setNumber(key, value); }
void set(std::string_view key, int64_t value) { setNumber(key, value); }
void set(std::string_view key, double value) { setNumber(key, value); }
void set(std::string_view key, std::string_view value) {
    const std::string* before = find(key);
    if (before && *before == value) return;
    values[std::string(key)] = value;
    changes[std::string(key)] = value;
    changed = true;
}

bool has(std::string_view key) { return find(key); }

void remove(std::string_view key) {
    if (!find(key)) return;
    values.erase(std::string(key));
    changes[std::string(key)].reset();
    changed = true;
}

void removeAll(std::initializer_list<std::string_view> but) {
    look();
    for (auto& [key, value] : Values(values))
        if (std::find(but.begin(), but.end(), key) == but.end()) remove(key);
}

}  // namespace settings
