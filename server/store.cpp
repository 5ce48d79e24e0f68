#include "server/store.h"

#include "server/form.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <fstream>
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

void open(std::string folder) { root = std::move(folder); }

Json load(std::string_view kind, std::string_view name) {
    std::ifstream file(place(kind, name), std::ios::binary);
    std::stringstream text;
    text << file.rdbuf();
    return Json::parse(text.str());
}

bool save(std::string_view kind, std::string_view name, const Json& document) {
    fs::path path = place(kind, name), fresh = path;
    fresh += ".new";
    std::error_code failure;
    fs::create_directories(path.parent_path(), failure);
    std::ofstream file(fresh, std::ios::binary);
    file << document.text();
    file.close();
    if (file) fs::rename(fresh, path, failure);
    if (file && !failure) return true;
    std::fprintf(stderr, "server: can't write %s\n", path.c_str());
    return false;
}

bool remove(std::string_view kind, std::string_view name) {
    std::error_code failure;
    return fs::remove(place(kind, name), failure);
}

std::vector<std::string> names(std::string_view kind) {
    std::vector<std::string> found;
    std::error_code failure;
    for (auto& file : fs::directory_iterator(root / safe(kind), failure))
        if (file.path().extension() == ".json") found.push_back(decode(file.path().stem().string()));
    std::sort(found.begin(), found.end());
    return found;
}

}  // namespace server::store
