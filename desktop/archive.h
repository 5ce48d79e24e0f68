#pragma once

#include <string>
#include <utility>
#include <vector>

// Packs the named contents into a zip archive, whatever the names are; those ending in "/" are folders.
bool makeArchive(const std::string& path, const std::vector<std::pair<std::string, std::string>>& entries);
