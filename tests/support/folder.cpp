#include "tests/support/folder.h"

#include <cstdlib>
#include <filesystem>

static std::string makeFolder() {
    std::string path = std::filesystem::temp_directory_path() / "wyrmhollow.XXXXXX";
    return std::string(mkdtemp(path.data())) + "/";
}

TestFolder::TestFolder() : path(makeFolder()) {}
TestFolder::~TestFolder() { std::filesystem::remove_all(path); }
