#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Scrambled.h"
#include "Classes/Manager/SoundManager.h"
#include "Classes/Manager/Util.h"
#include "engine/base/text.h"
#include "engine/files/files.h"
#include "engine/files/settings.h"
#include "engine/sound/sound.h"
#include "tests/support/game.h"

#include <limits>

namespace {

TEST(Texts, FillTheirPlacesWithWhatFits) {
    struct {
        const char* text;
        std::vector<TextValue> values;
        std::string filled;
    } cases[] = {
        {"%d of %s", {3, "eggs"}, "3 of eggs"},
        {"100%% sure, %d%% off", {5}, "100% sure, 5% off"},
        {"%02d:%02d", {7, 5}, "07:05"},
        {"%.1f", {2.25}, "2.2"},
        {"%d", {7000000000}, "7000000000"},
        {"%d and %s and %n", {"text", 12}, "text and 12 and %n"},  // never what the stack holds
        {"%s%s%s", {"one"}, "one"},
        {"50% and %", {}, "50% and %"},
        {"%*d %999999d", {1}, "%*d 1"},
        {"%.999999999f", {0.5}, "0.5" + std::string(396, '0')},
        {"%0.313l333333f", {0.5}, "0.5" + std::string(312, '0')},  // would take a gigabyte
    };
    for (auto& [text, values, filled] : cases) {
        std::string result = fillText(text, values);
        if (std::string_view(text).starts_with("%*d")) EXPECT_LE(result.size(), 500u);
        else EXPECT_EQ(result, filled);
    }
}

TEST(Texts, TableIsReadAsItIsWritten) {
    TestFolder folder;
    files::setPackage(folder.path);
    ASSERT_TRUE(files::makeFolder(folder.path + "Strings"));
    ASSERT_TRUE(files::write(folder.path + "Strings/stringsData.csv",
                             "key,KR,EN,PLD\r\n"
                             "hello,안녕,\"Hello, \"\"you\"\"\",Hej\r\n"
                             "\n// hello,x,a comment,x\r\n"
                             " hello ,x,the first one wins,x\r\n"
                             "warm,x, <red>5</red> < <pink>6 ,x\r\n"
                             "short,x\r\n"
                             "found,x,%d gold and %s\r\n"));
    EXPECT_EQ(text("hello"), "Hello, \"you\"");
    EXPECT_EQ(text("warm"), "&lt;red&gt;5&lt;/red&gt; < <pink>6");
    EXPECT_EQ(text("short"), "");
    EXPECT_EQ(text("missing", 5), "");
    EXPECT_EQ(text("found", 10000, 999), "10,000 gold and 999");

    KCSVParse row;
    EXPECT_EQ(row.split("a,\"b\"c,"), (std::vector<std::string>{"a", "bc", ""}));
    EXPECT_EQ(row.split("a,\"open, b"), (std::vector<std::string>{"a", "open, b"}));
}

TEST(Texts, DownloadedTableTakesNoneAway) {
    TestFolder folder;
    files::setPackage(folder.path);
    files::setSearchPaths({folder.path + "newest"});
    for (auto [place, table] : {std::pair{"", "key,EN,PLD\nold,An egg,x\nown,A nest,x\n"},
                                {"newest/", "key,EN,PLD\nold,A fine egg,x\n"}}) {
        ASSERT_TRUE(files::makeFolder(folder.path + place + "Strings"));
        ASSERT_TRUE(files::write(folder.path + place + "Strings/stringsData.csv", table));
    }
    EXPECT_EQ(text("old"), "A fine egg");
    EXPECT_EQ(text("own"), "A nest");
}

// As the signs in the pictures of their language folder.
TEST_F(RulesTest, EveryChineseDeviceReadsChinese) {
    startJava({.language = "zh-CN"});
    EXPECT_EQ(text("toBeUpdated"), "即將開放。");
}

TEST(Util, Texts) {
    for (auto [plain, commas] : {std::pair{"", ""},
                                 {"100", "100"},
                                 {"1000", "1,000"},
                                 {"1234567", "1,234,567"},
                                 {"-123", "-123"},
                                 {"-1234", "-1,234"}})
        EXPECT_EQ(Util::util_add_comma_to_num(plain), commas);
    for (auto [bytes, encoded] :
         {std::pair{"", ""}, {"a", "YQ=="}, {"ab", "YWI="}, {"abc", "YWJj"}, {"abcd", "YWJjZA=="}}) {
        EXPECT_EQ(Util::base64_encode(bytes), encoded);
        EXPECT_EQ(Util::base64_decode(encoded), bytes);
    }
    EXPECT_EQ(Util::base64_decode("YW\nJj\x80"), "abc");
    EXPECT_EQ(Util::StringSplit(",a,,b,", ","), (std::vector<std::string>{"", "a", "", "b"}));
    EXPECT_EQ(Util::strSplit("a|b,,c", ",|"), (std::vector<std::string>{"a", "b", "c"}));
    EXPECT_EQ(Util::getStringUTF8Len("abc한글"), 7);
    EXPECT_EQ(Util::md5("abc"), "900150983cd24fb0d6963f7d28e17f72");
    EXPECT_EQ(Util::sha1("abc"), "a9993e364706816aba3e25717850c26c9cd0d89d");
}

TEST(Util, DatesGoOnWhereThePhonesCalendarEnds) {
    setenv("TZ", "Europe/Warsaw", 1);
    for (auto [seconds, text] : {std::pair{int64_t{0}, "1970-1-1 1"},
                                 {int64_t{2147483647}, "2038-1-19 4"},
                                 {int64_t{2227622400}, "2040-8-3 18"},
                                 {int64_t{4107542400}, "2100-3-1 1"},
                                 {std::numeric_limits<int64_t>::max(), "9999-1-1 1"}}) {
        std::tm date = Util::calendar(seconds);
        EXPECT_EQ(format("%d-%d-%d %d", date.tm_year + 1900, date.tm_mon + 1, date.tm_mday, date.tm_hour),
                  text);
    }
}

TEST(Scrambling, GivesEveryNumberBack) {
    constexpr std::string_view key = "AbCdEfGh";
    using Limits = std::numeric_limits<int>;
    for (int value : {0, -1, 7, 123456789, Limits::max(), Limits::min()}) {
        std::string scrambled = encodeXOR(value, key);
        EXPECT_EQ(decodeXOR(scrambled, key), value);
        EXPECT_EQ(scrambled.size(), std::to_string(value).size());
        EXPECT_EQ(scrambled.find('\0'), std::string::npos);
    }
    EXPECT_EQ(decodeXORfloat(encodeXORfloat(1.5f, key), key), 1.5f);
    EXPECT_EQ(decodeXOR("", key), 0);
    EXPECT_EQ(decodeXOR("12", key), 0) << "not made with this key";
}

TEST(Sounds, AreHeardOnlyWhenWanted) {
    TestFolder folder;
    files::setWritable(folder.path);
    SoundManager* sounds = SoundManager::getInstance();
    EXPECT_TRUE(sounds->getIsSoundOn());
    sounds->playEffect("click1.mp3");
    sounds->setIsSoundOn(false);
    sounds->playEffect("click2.mp3");
    sounds->playBackgroundMusic("village.mp3", true);
    EXPECT_EQ(sound::played(), (std::vector<std::string>{"Sounds/click1.mp3"}));
    sounds->initialize();
    EXPECT_FALSE(sounds->getIsSoundOn());
}

}  // namespace
