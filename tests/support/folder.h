#pragma once

#include <string>

// A folder of a test's own, gone with it.
class TestFolder {
public:
    TestFolder();
    ~TestFolder();
    TestFolder(const TestFolder&) = delete;

    const std::string path;  // ends in "/"
};
