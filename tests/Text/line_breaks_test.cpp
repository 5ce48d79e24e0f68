#include "engine/draw/line_breaks.h"

#include <gtest/gtest.h>

#include <string>

namespace {

// Sets each character 10 wide and shows the lines with a '|' between them.
template<class Break> std::u32string shown(std::u32string_view text, Break&& inLines) {
    std::vector<SetCharacter> set;
    for (char32_t character : text) set.push_back({character, 10 * static_cast<float>(set.size()), 10});
    std::vector<TextLine> lines;
    inLines(set, lines);
    std::u32string shown;
    for (const TextLine& line : lines) {
        if (&line != lines.data()) shown += U'|';
        shown += text.substr(line.begin, line.end - line.begin);
        EXPECT_EQ(line.width, 10 * static_cast<float>(line.end - line.begin));
    }
    return shown;
}
std::u32string broken(std::u32string_view text, float width, Breaks at = Breaks::Anywhere) {
    return shown(text, [=](auto& set, auto& lines) { breakLines(set, width, at, lines); });
}
std::u32string even(std::u32string_view text, float width, Breaks at = Breaks::Anywhere) {
    return shown(text, [=](auto& set, auto& lines) { breakEvenly(set, width, at, lines); });
}

TEST(LineBreaksTest, BreaksEachScriptWhereItsReadersExpect) {
    struct Case {
        const char* what;
        std::u32string_view text;
        float width;
        std::u32string_view lines;
    } cases[] = {
        {"nothing", U"", 50, U""},
        {"any width", U"one two", 0, U"one two"},
        {"own lines", U"one\n\ntwo\n", 0, U"one||two|"},
        {"at spaces", U"one two three", 70, U"one two|three"},
        {"exactly as wide", U"one two", 70, U"one two"},
        {"several spaces", U"one   two", 50, U"one|two"},
        {"spaces at the end hang", U"one two ", 70, U"one two"},
        {"spaces at the end count where they fit", U"one ", 70, U"one "},
        {"own and made breaks", U"one two\nthree four", 60, U"one|two|three|four"},
        {"a long word", U"a dragonfly flies", 50, U"a|drago|nfly|flies"},
        {"a long word behind spaces", U"  dragon", 40, U"drag|on"},
        {"narrower than a letter", U"ab", 5, U"a|b"},
        {"Korean at spaces", U"용이 알을 품고", 60, U"용이 알을|품고"},
        {"Japanese anywhere", U"龍の卵を温める", 40, U"龍の卵を|温める"},
        {"no line begins with a full stop", U"龍の卵を。温める", 40, U"龍の卵|を。温め|る"},
        {"or ends with an opening bracket", U"龍の卵「火龍」", 40, U"龍の卵|「火龍」"},
        {"words stay whole among signs", U"龍のLevel卵", 50, U"龍の|Level|卵"},
    };
    for (auto& [what, text, width, lines] : cases) EXPECT_EQ(broken(text, width), lines) << what;
}

TEST(LineBreaksTest, KeepsNumbersWhole) {
    EXPECT_EQ(broken(U"12,450", 20, Breaks::Words), U"12,450");
    EXPECT_EQ(broken(U"x 12450 +3", 40, Breaks::Words), U"x|12450|+3");
}

TEST(LineBreaksTest, LeavesNoWordAlone) {
    EXPECT_EQ(even(U"one two six ten", 110), U"one two|six ten");
    EXPECT_EQ(even(U"龍の卵を温める", 60), U"龍の卵を|温める");
    EXPECT_EQ(even(U"竜の巣が増えますよ", 80), U"竜の巣が|増えますよ") << "phrases stay whole";
    EXPECT_EQ(even(U"「火の羽」「ほこりの玉」", 80), U"「火の羽」|「ほこりの玉」")
        << "and so does what is quoted";
    EXPECT_EQ(even(U"look at a dragon", 100), U"look at|a dragon") << "no phrase ends with \"a\"";
    EXPECT_EQ(even(U"buy 12 eggs", 100), U"buy|12 eggs") << "or with a number";
    EXPECT_EQ(even(U"one\n\none two six ten\n", 110), U"one||one two|six ten|");
    EXPECT_EQ(even(U"dragonfly a b c", 110), U"dragonfly|a b c") << "no word is torn for it";
    EXPECT_EQ(even(U"dragonflies", 80), U"dragonfl|ies") << "unless it must be";
    EXPECT_EQ(even(U"dragonflies", 80, Breaks::Words), U"dragonflies") << "and may";
}

}  // namespace
