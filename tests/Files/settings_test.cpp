#include "engine/files/settings.h"

#include "desktop/phone.h"
#include "engine/base/post.h"
#include "engine/files/files.h"
#include "engine/java/java.h"
#include "tests/support/folder.h"

#include <gtest/gtest.h>

#include <atomic>
#include <filesystem>
#include <thread>

namespace {

using namespace std::string_literals;

class SettingsTest : public testing::Test {
protected:
    void SetUp() override { files::setWritable(folder.path); }
    std::string file() { return files::read(path).value_or("none"); }

    TestFolder folder;
    std::string path = folder.path + "settings.properties";
};

// Starts anew with what is in the file.
void forget() {
    TestFolder other;
    files::setWritable(other.path);
    settings::has("");
}

TEST_F(SettingsTest, EveryTypeComesBackFromTheDisk) {
    std::string ascii;
    for (char letter = 0; letter < 127; ++letter) ascii += letter;
    std::string texts[] = {"", " = # ! : \\ ", "żółw 용 🐉 �", "a\nb\r\tc\f", ascii};
    settings::set("on", true);
    settings::set("off", false);
    settings::set("int", -2147483647 - 1);
    settings::set("double", 1419472800.123);
    for (auto& text : texts) settings::set("key " + text, text);
    EXPECT_TRUE(settings::flush());
    forget();
    EXPECT_FALSE(settings::has("on"));
    files::setWritable(folder.path);
    EXPECT_TRUE(settings::get("on", false));
    EXPECT_FALSE(settings::get("off", true));
    EXPECT_EQ(settings::get("int", 0), -2147483647 - 1);
    EXPECT_EQ(settings::get("double", 0.0), 1419472800.123);
    for (auto& text : texts) EXPECT_EQ(settings::get("key " + text, "none"), text);

    EXPECT_EQ(settings::get("double", 7), 7);
    EXPECT_EQ(settings::get("on", 7), 7);
    EXPECT_TRUE(settings::get("int", true));
    EXPECT_EQ(settings::get("missing", "none"), "none");
}

TEST_F(SettingsTest, ReadsWhatJavaStores) {
    files::write(
        path, "#Fri Dec 25 01:54:46 UTC 2026\nPUSH=APA91b\\=\\:x\\u00E9\\uD83D\\uDC09\nwith\\ space=\\ a  b\n"
              "! by hand\r\n  key : value\\\r\n    goes on\r\nlone\nempty=");
    EXPECT_EQ(settings::get("PUSH", ""), "APA91b=:xé🐉");
    EXPECT_EQ(settings::get("with space", ""), " a  b");
    EXPECT_EQ(settings::get("key", ""), "valuegoes on");
    EXPECT_EQ(settings::get("lone", "none"), "");
    EXPECT_EQ(settings::get("empty", "none"), "");
}

TEST_F(SettingsTest, OtherSidesChangesAreSeenAndKept) {
    settings::set("mine", 1);
    runPosted();  // a frame later it is written
    EXPECT_EQ(file(), "mine=1\n");

    files::write(path, "mine=1\nPUSH=key\ngone=1\n");
    runPosted();
    EXPECT_EQ(settings::get("PUSH", ""), "key");
    files::write(path, "mine=1\nPUSH=newer\n");
    settings::set("mine", 2);
    settings::set("also", "mine");
    EXPECT_TRUE(settings::flush());
    EXPECT_EQ(file(), "PUSH=newer\nalso=mine\nmine=2\n");

    settings::removeAll({"PUSH", "never set"});
    EXPECT_FALSE(settings::has("mine"));
    runPosted();
    EXPECT_EQ(file(), "PUSH=newer\n");
    settings::remove("PUSH");
    EXPECT_TRUE(settings::flush());
    EXPECT_EQ(file(), "");
}

TEST_F(SettingsTest, NoKeyIsLostWhenJavaWritesToo) {
    ASSERT_TRUE(phone::start({.folder = folder.path, .drawing = false}));
    std::string key = "용 = #", value = "\\: żółw\t🐉\n";
    std::atomic<int> lost = 0;
    std::thread app([&] {
        for (int i = 0; i < 100; ++i)
            if (!java::call("com/parvolen/lib/Settings", "put", folder.path, key + std::to_string(i), value))
                ++lost;
    });
    for (int i = 0; i < 100; ++i) {
        settings::set("mine" + std::to_string(i), i);
        if (!settings::flush()) ++lost;
    }
    app.join();
    EXPECT_EQ(lost, 0);
    runPosted();
    for (int i = 0; i < 100; ++i) {
        EXPECT_EQ(settings::get("mine" + std::to_string(i), -1), i);
        EXPECT_EQ(settings::get(key + std::to_string(i), ""), value);
    }
}

TEST_F(SettingsTest, DamagedFileIsKeptAside) {
    for (std::string content : {"mine=1\n\0\0\0\0"s, "mine=\\u12"s,
                                "\x7F"
                                "ELF\x02\x01"s}) {
        forget();
        files::setWritable(folder.path);
        files::write(path, content);
        EXPECT_EQ(settings::get("mine", 5), 5);
        settings::set("mine", 2);
        EXPECT_TRUE(settings::flush());
        EXPECT_EQ(file(), "mine=2\n");
        int kept = 0;
        for (auto& entry : std::filesystem::directory_iterator(folder.path)) {
            if (entry.path().string().find(".damaged") == std::string::npos) continue;
            EXPECT_EQ(files::read(entry.path().string()), content);
            std::filesystem::remove(entry.path());
            ++kept;
        }
        EXPECT_EQ(kept, 1);
    }
}

TEST_F(SettingsTest, WriteThatFailsIsToldAndTriedAgain) {
    std::filesystem::create_directory(path + ".new");
    settings::set("mine", 1);
    EXPECT_FALSE(settings::flush());
    EXPECT_EQ(settings::get("mine", 0), 1);
    std::filesystem::remove(path + ".new");
    EXPECT_TRUE(settings::flush());
    EXPECT_EQ(file(), "mine=1\n");
}

}  // namespace
