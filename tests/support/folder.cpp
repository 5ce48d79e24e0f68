#include "tests/support/folder.h"

#include <gtest/gtest.h>
#include <minizip/zip.h>

#include <cstdlib>
#include <filesystem>

static std::string makeFolder() {
    std::string path = std::filesystem::temp_directory_path() / "wyrmhollow.XXXXXX";
    return std::string(mkdtemp(path.data())) + "/";
}

TestFolder::TestFolder() : path(makeFolder()) {}
TestFolder::~TestFolder() { std::filesystem::remove_all(path); }

void makeArchive(const std::string& path, const std::vector<std::pair<std::string, std::string>>& entries) {
    zipFile archive = zipOpen64(path.c_str(), APPEND_STATUS_CREATE);
    ASSERT_TRUE(archive);
    for (auto& [name, content] : entries) {
        EXPECT_EQ(zipOpenNewFileInZip64(archive, name.c_str(), nullptr, nullptr, 0, nullptr, 0, nullptr,
                                        Z_DEFLATED, Z_DEFAULT_COMPRESSION, 0),
                  ZIP_OK);
        EXPECT_EQ(zipWriteInFileInZip(archive, content.data(), static_cast<unsigned>(content.size())),
                  ZIP_OK);
        EXPECT_EQ(zipCloseFileInZip(archive), ZIP_OK);
    }
    EXPECT_EQ(zipClose(archive, nullptr), ZIP_OK);
}
