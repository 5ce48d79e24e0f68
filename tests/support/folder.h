#pragma once

#include <string>
#include <utility>
#include <vector>

// A folder of a test's own, gone with it.
class TestFolder {
public:
    TestFolder();
    ~TestFolder();
    TestFolder(const TestFolder&) = delete;

    const std::string path;  // ends in "/"
};

// Packs the named contents into a zip archive, whatever the names are; those ending in "/" are folders.
void makeArchive(const std::string& path, const std::vector<std::pair<std::string, std::string>>& entries);
