#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Where the game's files are: what came with the app, and what it wrote or downloaded. Names are relative;
// the search paths are tried in their order, then the packaged files. An absolute name is taken as it is, and
// one that climbs ("../") is refused. Any thread may read and write; the set-up belongs to the engine thread.
namespace files {

void setPackage(std::string path);   // the app's packaged files: a folder, or the app's archive
void setWritable(std::string path);  // ends in "/"
const std::string& writable();

void setSearchPaths(std::vector<std::string> paths);  // absolute folders, or folders in the package
const std::vector<std::string>& searchPaths();

std::optional<std::string> read(std::string_view name);  // the whole file, or nothing
bool exists(std::string_view name);
std::optional<std::string> readPackaged(const std::string& name);  // whatever was downloaded since
std::string find(std::string_view name);  // its path on the disk; empty when missing or in an archive

// Writes beside the file and then puts it in its place: it is whole or unchanged. Its folder must be there.
// Waits until a power cut can't harm it either, unless told that a kill is enough: that takes milliseconds.
bool write(const std::string& path, std::string_view content, bool powerSafe = true);
// The same for a file that comes in pieces. Without finish() nothing has changed.
class Writer {
public:
    explicit Writer(std::string path);
    ~Writer();
    Writer(const Writer&) = delete;
    Writer& operator=(const Writer&) = delete;

    bool add(std::string_view piece);
    bool finish(bool powerSafe = true);

private:
    bool fail();
    std::string path, beside;
    int file;
};

bool makeFolder(const std::string& path);  // with those above it; true when it is there
bool remove(const std::string& path);      // a file or an empty folder; true when it is gone
bool isFull();                             // the disk has no room for what the game writes

// Whether a name from outside stays below the folder that it is put behind.
bool staysInside(std::string_view name);

}  // namespace files
