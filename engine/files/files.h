#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Where the game's files are: what came with the app, and what it wrote or downloaded. Names are relative;
// the search paths are tried in their order, then the packaged files.
namespace files {

void setPackage(std::string path);   // the app's packaged files: a folder, or the app's archive
void setWritable(std::string path);  // ends in "/"
const std::string& writable();

void setSearchPaths(std::vector<std::string> paths);  // absolute folders, or folders in the package
const std::vector<std::string>& searchPaths();

std::optional<std::string> read(std::string_view name);  // the whole file, or nothing
bool exists(std::string_view name);
std::string find(std::string_view name);  // its path on the disk; empty when missing or in an archive

// Writes beside the file and then puts it in its place: it is whole or unchanged.
bool write(const std::string& path, std::string_view content);
bool makeFolder(const std::string& path);  // with those above it
bool remove(const std::string& path);

}  // namespace files
