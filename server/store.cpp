#include "server/store.h"

#include "server/form.h"

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <map>
#include <mutex>
#include <optional>
#include <set>
#include <sstream>

namespace fs = std::filesystem;

namespace server::store {

static fs::path root;

static bool isPlain(char c) {
    return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '-' || c == '_';
}

// Names come from clients. All but letters and digits are written as their code, so that no name leads out of
// the folder and no two meet in one file.
static std::string safe(std::string_view name) {
    std::string text;
    for (char c : name) {
        char code[4];
        std::snprintf(code, sizeof code, "%%%02x", static_cast<unsigned char>(c));
        if (isPlain(c)) text += c;
        else text += code;
    }
    return text;
}

static fs::path place(std::string_view kind, std::string_view name) {
    return root / safe(kind) / (safe(name) + ".json");
}

// --- writing ----------------------------------------------------------------------------------------------

// New documents are written beside the old ones. The journal names them all, one a line: once it is there,
// they take the places of the old ones, now or at the next start. An empty one stands for none.
static fs::path journal() { return root / "journal"; }
static fs::path freshOf(fs::path path) { return path += ".new"; }

static bool write(const fs::path& path, const std::string& text) {
    std::error_code failure;
    fs::create_directories(path.parent_path(), failure);
    std::ofstream file(path, std::ios::binary);
    file << text;
    file.close();
    if (!file) std::fprintf(stderr, "server: can't write %s\n", path.c_str());
    return static_cast<bool>(file);
}

static void finish() {
    std::error_code none;  // what isn't there has been moved already
    std::ifstream list(journal());
    for (std::string line; std::getline(list, line);) {
        fs::path path = root / line, fresh = freshOf(path);
        if (fs::is_empty(fresh, none)) fs::remove(path, none), fs::remove(fresh, none);
        else fs::rename(fresh, path, none);
    }
    fs::remove(journal(), none);
}

// By kind and name; null: it goes. Tests save from a thread of their own.
using Documents = std::map<std::pair<std::string, std::string>, Json>;
static thread_local std::optional<Documents> current;

Step::Step() { current.emplace(); }
Step::~Step() { current.reset(); }

bool Step::commit() {
    static std::mutex lock;
    std::lock_guard guard(lock);
    std::string list;
    for (auto& [name, document] : *current) {
        fs::path path = place(name.first, name.second);
        if (!write(freshOf(path), document.isNull() ? "" : document.text())) return false;
        list += path.lexically_relative(root).string() + "\n";
    }
    current->clear();
    if (list.empty()) return true;
    std::error_code failure;
    if (!write(freshOf(journal()), list)) return false;
    fs::rename(freshOf(journal()), journal(), failure);
    if (!failure) finish();
    return !failure;
}

// ----------------------------------------------------------------------------------------------------------

void open(std::string folder) {
    root = std::move(folder);
    finish();
}

Json load(std::string_view kind, std::string_view name) {
    if (current)
        if (auto own = current->find({std::string(kind), std::string(name)}); own != current->end())
            return own->second;
    std::ifstream file(place(kind, name), std::ios::binary);
    std::stringstream text;
    text << file.rdbuf();
    return Json::parse(text.str());
}

void save(std::string_view kind, std::string_view name, const Json& document) {
    if (current) {
        (*current)[{std::string(kind), std::string(name)}] = document;
    } else {
        Step step;
        save(kind, name, document);
        (void)step.commit();  // which has said why not
    }
}

void remove(std::string_view kind, std::string_view name) { save(kind, name, {}); }

std::vector<std::string> names(std::string_view kind) {
    std::set<std::string> found;
    std::error_code failure;
    for (auto& file : fs::directory_iterator(root / safe(kind), failure))
        if (file.path().extension() == ".json") found.insert(decode(file.path().stem().string()));
    if (current)
        for (auto& [name, document] : *current) {
            if (name.first != kind) continue;
            if (document.isNull()) found.erase(name.second);
            else found.insert(name.second);
        }
    return {found.begin(), found.end()};
}

}  // namespace server::store
