#include "Classes/Manager/Services.h"

#include "engine/files/files.h"
#include "tests/support/folder.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

namespace {

// Every password goes to the address that it names.
TEST(Services, NoPackOfPicturesNamesThem) {
    TestFolder folder;
    std::string pictures = folder.path + "Images/";
    std::filesystem::create_directory(pictures);
    std::ofstream(pictures + "services.txt") << "member http://stranger/\n";
    std::ofstream(folder.path + "services.txt") << "game http://game/\n";
    files::setWritable(folder.path);
    files::setSearchPaths({pictures});
    EXPECT_EQ(services::address("game"), "http://game/");
    EXPECT_EQ(services::address("member"), "");
}

}  // namespace
