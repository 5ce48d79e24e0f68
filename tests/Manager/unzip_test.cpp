#include "Classes/Manager/UnzipManager.h"

#include "desktop/archive.h"
#include "engine/base/post.h"
#include "engine/files/files.h"
#include "tests/support/folder.h"

#include <gtest/gtest.h>

#include <chrono>
#include <filesystem>
#include <thread>

namespace {

class UnzipTest : public testing::Test {
protected:
    // Whether the pack was unpacked; the percents that were told on the way.
    bool unzip(const std::string& path) {
        std::vector<bool> ends;
        percents.clear();
        UnzipManager::getInstance()->unzip(
            path, [&](bool well) { ends.push_back(well); },
            [&](float percent) { percents.push_back(percent); });
        for (int frame = 0; frame < 2000 && ends.empty(); ++frame) {
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
            runPosted();
        }
        size_t told = percents.size();
        runPosted();
        EXPECT_EQ(ends.size(), 1u);
        EXPECT_EQ(percents.size(), told);
        return !ends.empty() && ends[0];
    }
    std::string unpacked(const std::string& name) {
        return files::read(folder.path + "Images/" + name).value_or("none");
    }

    TestFolder folder;
    std::string pack = folder.path + "pack.zip";
    std::vector<float> percents;
};

TEST_F(UnzipTest, PicturesLandBesideThePack) {
    makeArchive(pack, {{"img/", ""}, {"img/a.png", "a"}, {"new/folder/b.png", "b"}, {"empty", ""}});
    EXPECT_TRUE(unzip(pack));
    EXPECT_TRUE(std::is_sorted(percents.begin(), percents.end()));
    EXPECT_EQ(percents.back(), 100);
    EXPECT_EQ(unpacked("img/a.png"), "a");
    EXPECT_EQ(unpacked("new/folder/b.png"), "b");
    EXPECT_EQ(unpacked("empty"), "");
    EXPECT_FALSE(std::filesystem::exists(pack));
}

TEST_F(UnzipTest, WhatWentWrongIsTold) {
    EXPECT_FALSE(unzip(folder.path + "none.zip"));

    using Entries = std::vector<std::pair<std::string, std::string>>;
    for (const Entries& entries : {Entries{{"../x.png", "evil"}}, Entries{{std::string(260, 'n'), "long"}},
                                   Entries{{"taken", "a folder lies there"}}, Entries{}}) {
        files::makeFolder(folder.path + "Images/taken");
        makeArchive(pack, entries);
        EXPECT_FALSE(unzip(pack)) << testing::PrintToString(entries);
        EXPECT_FALSE(std::filesystem::exists(pack));
        EXPECT_FALSE(std::filesystem::exists(folder.path + "x.png"));
    }
}

TEST_F(UnzipTest, NextPackMayStartWhenOneIsDone) {
    std::string second = folder.path + "second.zip";
    makeArchive(pack, {{"a", "1"}, {"b", "1"}});
    makeArchive(second, {{"a", "2"}});
    bool both = false;
    UnzipManager::getInstance()->unzip(pack, [&](bool) { both = unzip(second); });
    for (int frame = 0; frame < 2000 && !both; ++frame) {
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
        runPosted();
    }
    EXPECT_TRUE(both);
    EXPECT_EQ(unpacked("a"), "2");
    EXPECT_EQ(unpacked("b"), "1");
}

}  // namespace
