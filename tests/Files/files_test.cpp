#include "engine/files/files.h"

#include "desktop/archive.h"
#include "engine/files/zip.h"
#include "tests/support/folder.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

namespace {

class FilesTest : public testing::Test {
protected:
    void put(const std::string& name, const std::string& content) {
        std::string path = folder.path + name;
        ASSERT_TRUE(files::makeFolder(path.substr(0, path.rfind('/'))));
        ASSERT_TRUE(files::write(path, content));
    }
    std::string onDisk(const std::string& name) {
        std::ifstream file(folder.path + name, std::ios::binary);
        return {std::istreambuf_iterator<char>(file), {}};
    }

    TestFolder folder;
};

TEST_F(FilesTest, FirstSearchPathWinsThenThePackage) {
    put("outside.txt", "secret");
    put("app/Images/language/ko/title.txt", "packaged, Korean");
    put("app/Images/title.txt", "packaged");
    put("app/Images/map.txt", "packaged map");
    put("app/table.csv", "table");
    makeArchive(folder.path + "app.zip", {{"assets/Images/language/ko/title.txt", "packaged, Korean"},
                                          {"assets/Images/title.txt", "packaged"},
                                          {"assets/Images/map.txt", "packaged map"},
                                          {"assets/table.csv", "table"},
                                          {"secret.txt", "not an asset"}});
    std::string data = folder.path + "data";
    files::setSearchPaths({data + "/Images/language/ko", data + "/Images/", "Images/language/ko", "Images"});
    for (std::string package : {"app/", "app", "app.zip"}) {
        SCOPED_TRACE(package);
        files::setPackage(folder.path + package);
        EXPECT_EQ(files::read("title.txt"), "packaged, Korean");
        EXPECT_EQ(files::read("map.txt"), "packaged map");
        EXPECT_EQ(files::read("table.csv"), "table");
        EXPECT_EQ(files::find("map.txt").empty(), package == "app.zip");

        put("data/Images/map.txt", "downloaded map");
        EXPECT_EQ(files::read("map.txt"), "downloaded map");
        EXPECT_EQ(files::find("map.txt"), data + "/Images/map.txt");
        EXPECT_TRUE(files::remove(data + "/Images/map.txt"));
        EXPECT_TRUE(files::exists("map.txt"));

        for (auto name :
             {"", ".", "none.txt", "language", "../outside.txt", "language/../../../../outside.txt",
              "../secret.txt", "language/ko/../../title.txt"}) {
            EXPECT_FALSE(files::exists(name)) << name;
            EXPECT_EQ(files::read(name), std::nullopt) << name;
            EXPECT_EQ(files::find(name), "") << name;
        }
    }
    EXPECT_EQ(files::read(folder.path + "outside.txt"), "secret");
    EXPECT_EQ(files::read(folder.path + "data/../outside.txt"), std::nullopt);
}

TEST_F(FilesTest, WritesWholeOrNotAtAll) {
    std::string binary("\0\xFF\r\n", 4);
    put("a", "before, and longer");
    put("a", binary);
    EXPECT_EQ(onDisk("a"), binary);
    put("empty", "");
    EXPECT_EQ(files::read(folder.path + "empty"), "");

    EXPECT_FALSE(files::write(folder.path + "none/a", "x"));
    std::filesystem::create_directory(folder.path + "taken");
    EXPECT_FALSE(files::write(folder.path + "taken", "x"));
    EXPECT_FALSE(files::makeFolder(folder.path + "a/b"));
    EXPECT_FALSE(std::filesystem::exists(folder.path + "taken.new"));
    EXPECT_TRUE(files::remove(folder.path + "never there"));
}

TEST_F(FilesTest, FullDiskIsKnown) {
    EXPECT_FALSE(files::isFull());
    files::setWritable("/proc/");  // has no room by nature
    EXPECT_TRUE(files::isFull());
}

TEST_F(FilesTest, ArchiveGivesWhatWasPacked) {
    std::string big(300000, 'x');
    big[200000] = 'y';
    makeArchive(folder.path + "pack.zip",
                {{"img/", ""}, {"img/a.png", big}, {"deep/er/b", "b"}, {"empty", ""}});
    auto zip = Zip::open(folder.path + "pack.zip");
    ASSERT_TRUE(zip);
    EXPECT_EQ(zip->names(), (std::vector<std::string>{"img/", "img/a.png", "deep/er/b", "empty"}));
    EXPECT_EQ(zip->read("img/a.png"), big);
    EXPECT_EQ(zip->read("empty"), "");
    EXPECT_EQ(zip->read("A"), std::nullopt);

    std::vector<float> percents;
    EXPECT_TRUE(
        zip->unpack(folder.path + "out", [&](float percent) { return percents.push_back(percent), true; }));
    EXPECT_EQ(percents, (std::vector<float>{25, 50, 75, 100}));
    EXPECT_EQ(onDisk("out/img/a.png"), big);
    EXPECT_EQ(onDisk("out/deep/er/b"), "b");
    EXPECT_TRUE(std::filesystem::exists(folder.path + "out/empty"));

    EXPECT_FALSE(zip->unpack(folder.path + "half", [](float percent) { return percent < 50; }));
    EXPECT_TRUE(std::filesystem::exists(folder.path + "half/img/a.png"));
    EXPECT_FALSE(std::filesystem::exists(folder.path + "half/deep"));
}

TEST_F(FilesTest, NothingLeavesTheFolder) {
    for (std::string name : {"../x", "a/../../x", "/x", "a/..", "..\\x", ".."}) {
        SCOPED_TRACE(name);
        makeArchive(folder.path + "pack.zip", {{"good", "1"}, {name, "evil"}, {"later", "2"}});
        EXPECT_FALSE(Zip::open(folder.path + "pack.zip")->unpack(folder.path + "deep/out"));
        EXPECT_EQ(onDisk("deep/out/good"), "1");
        EXPECT_FALSE(std::filesystem::exists(folder.path + "deep/out/later"));
        EXPECT_FALSE(std::filesystem::exists(folder.path + "deep/x"));
    }
}

TEST_F(FilesTest, WhatWouldFillTheDiskIsRefused) {
    makeArchive(folder.path + "pack.zip", {{"good", "1"}, {"grows", std::string(100000, 'x')}});
    std::string whole = onDisk("pack.zip");
    // The directory tells the unpacked size 24 bytes after its mark.
    size_t size = whole.rfind("PK\1\2") + 24;
    for (uint32_t told : {0u, 99999u, 100001u, 65u << 20, 600u << 20, 0xFFFFFFFEu}) {
        SCOPED_TRACE(told);
        std::string changed = whole;
        for (size_t i = 0; i < 4; ++i) changed[size + i] = static_cast<char>(told >> (8 * i));
        put("pack.zip", changed);
        auto zip = Zip::open(folder.path + "pack.zip");
        ASSERT_TRUE(zip);
        EXPECT_EQ(zip->read("grows"), std::nullopt);
        std::string out = "out" + std::to_string(told);
        EXPECT_FALSE(zip->unpack(folder.path + out));
        EXPECT_EQ(std::filesystem::exists(folder.path + out), told < (512u << 20)) << "nothing is begun";
        EXPECT_FALSE(std::filesystem::exists(folder.path + out + "/grows"));
        EXPECT_FALSE(std::filesystem::exists(folder.path + out + "/grows.new"));
    }
}

TEST_F(FilesTest, DamagedArchiveIsAFailure) {
    std::string noise;
    for (unsigned i = 1; noise.size() < 5000;) noise += static_cast<char>((i = i * 1103515245 + 12345) >> 16);
    makeArchive(folder.path + "pack.zip", {{"a", noise}, {"b", "b"}});
    std::string whole = onDisk("pack.zip");

    std::string changed = whole;
    changed[2000] ^= 1;
    put("pack.zip", changed);
    auto zip = Zip::open(folder.path + "pack.zip");
    ASSERT_TRUE(zip);
    EXPECT_EQ(zip->read("a"), std::nullopt);
    EXPECT_EQ(zip->read("b"), "b");
    EXPECT_FALSE(zip->unpack(folder.path + "out"));
    EXPECT_FALSE(std::filesystem::exists(folder.path + "out/a"));

    for (size_t length : {size_t(0), size_t(3000), whole.size() - 30}) {
        put("pack.zip", whole.substr(0, length));
        EXPECT_FALSE(Zip::open(folder.path + "pack.zip")) << length;
    }
    EXPECT_FALSE(Zip::open(folder.path + "none.zip"));
}

}  // namespace
