#include "engine/files/files.h"

#include "engine/base/text.h"
#include "engine/files/zip.h"

#include <cerrno>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <shared_mutex>
#include <utility>

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

namespace files {

static std::shared_mutex lock;
static std::string package, writableFolder;
static std::unique_ptr<Zip> archive;  // the package, when it is one
static std::vector<std::string> paths;

// Where a name was found: on the disk, or in the package's archive.
struct Place {
    std::string path;
    bool packed = false;
};

static bool isFile(const std::string& path) {
    struct stat entry;
    return stat(path.c_str(), &entry) == 0 && S_ISREG(entry.st_mode);
}

static bool isAbsolute(std::string_view path) { return path.substr(0, 1) == "/"; }

static std::string join(std::string_view folder, std::string_view name) {
    std::string path(folder);
    if (!path.empty() && path.back() != '/') path += '/';
    return path += name;
}

static std::optional<Place> inPackage(const std::string& name) {
    Place place{join(archive ? "assets" : package, name), archive != nullptr};
    if (place.packed ? archive->has(place.path) : isFile(place.path)) return place;
    return {};
}

static std::optional<Place> locate(std::string_view name) {
    if (isAbsolute(name)) {
        Place place{std::string(name)};
        return staysInside(name.substr(1)) && isFile(place.path) ? std::optional(place) : std::nullopt;
    }
    if (!staysInside(name)) return {};
    for (auto& folder : paths) {
        Place place{join(folder, name)};
        if (!isAbsolute(folder)) {
            if (auto packaged = inPackage(place.path)) return packaged;
        } else if (isFile(place.path)) {
            return place;
        }
    }
    return inPackage(std::string(name));
}

static std::optional<std::string> readFromDisk(const std::string& path) {
    std::ifstream file(path, std::ios::binary | std::ios::ate);
    std::string content(file ? static_cast<size_t>(file.tellg()) : 0, '\0');
    if (file.seekg(0) && file.read(content.data(), static_cast<std::streamsize>(content.size())))
        return content;
    logLine("can't read " + path);
    return {};
}

static std::optional<std::string> contentOf(const std::optional<Place>& place) {
    if (!place) return {};
    return place->packed ? archive->read(place->path) : readFromDisk(place->path);
}

void setPackage(std::string path) {
    std::lock_guard guard(lock);
    archive = isFile(path) ? Zip::open(path) : nullptr;
    package = std::move(path);
}

void setWritable(std::string path) {
    std::lock_guard guard(lock);
    writableFolder = std::move(path);
}

const std::string& writable() { return writableFolder; }

void setSearchPaths(std::vector<std::string> folders) {
    std::lock_guard guard(lock);
    paths = std::move(folders);
}

const std::vector<std::string>& searchPaths() { return paths; }

std::optional<std::string> read(std::string_view name) {
    std::shared_lock guard(lock);
    return contentOf(locate(name));
}

std::optional<std::string> readPackaged(const std::string& name) {
    std::shared_lock guard(lock);
    return contentOf(inPackage(name));
}

bool exists(std::string_view name) {
    std::shared_lock guard(lock);
    return locate(name).has_value();
}

std::string find(std::string_view name) {
    std::shared_lock guard(lock);
    auto place = locate(name);
    return place && !place->packed ? place->path : "";
}

Writer::Writer(std::string to) :
    path(std::move(to)),
    beside(path + ".new"),
    file(::open(beside.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0666)) {
    if (file < 0) fail();
}

Writer::~Writer() {
    if (file < 0) return;
    close(file);
    unlink(beside.c_str());
}

bool Writer::fail() {
    logLine("can't write " + path + ": " + std::strerror(errno));
    return false;
}

bool Writer::add(std::string_view piece) {
    while (file >= 0 && !piece.empty()) {
        ssize_t written = ::write(file, piece.data(), piece.size());
        if (written > 0) piece.remove_prefix(static_cast<size_t>(written));
        else if (errno != EINTR) return fail();
    }
    return file >= 0;
}

bool Writer::finish(bool powerSafe) {
    if (file < 0) return false;
    if ((powerSafe && fsync(file) != 0) || rename(beside.c_str(), path.c_str()) != 0) return fail();
    close(std::exchange(file, -1));
    return true;
}

bool write(const std::string& path, std::string_view content, bool powerSafe) {
    Writer file(path);
    return file.add(content) && file.finish(powerSafe);
}

bool makeFolder(const std::string& path) {
    std::error_code failure;
    std::filesystem::create_directories(path, failure);
    if (!failure) return true;
    logLine("can't make the folder " + path + ": " + failure.message());
    return false;
}

bool remove(const std::string& path) { return ::remove(path.c_str()) == 0 || errno == ENOENT; }

bool isFull() {
    constexpr uintmax_t needed = 1 << 20;  // a new player's file takes most of it
    std::error_code unknown;               // then there is as much as can be
    return std::filesystem::space(writable(), unknown).available < needed;
}

bool staysInside(std::string_view name) {
    if (name.empty() || isAbsolute(name) || name.find('\0') != name.npos) return false;
    while (!name.empty()) {
        size_t end = std::min(name.find_first_of("/\\"), name.size());  // some packers write "\"
        if (name.substr(0, end) == "..") return false;
        name.remove_prefix(std::min(end + 1, name.size()));
    }
    return true;
}

}  // namespace files
