#include "tests/support/folder.h"

#include <cstdlib>
#include <filesystem>

static std::string makeFolder() {
    std::string path = std::filesystem::temp_directory_path() / "wyrmhollow.XXXXXX";
    return std::string(mkdtemp(path.data())) + "/";
}

TestFolder::TestFolder() : path(makeFolder()) {}

// The game's threads may still write there.
TestFolder::~TestFolder() {
    std::error_code failure;
    for (int tries = 0; tries < 1000; ++tries)
        if (std::filesystem::remove_all(path, failure); !failure) return;
}
