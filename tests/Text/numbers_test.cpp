#include "engine/base/numbers.h"

#include <gmock/gmock.h>

namespace {

TEST(NumbersTest, AreReadFromTheBeginningOfAText) {
    struct {
        std::string_view text;
        std::optional<double> number;
        std::string_view rest;
    } cases[] = {
        {"12", 12, ""},
        {"-12.5e3 left", -12500, " left"},
        {"1419472800.123", 1419472800.123, ""},
        {"0.1", 0.1, ""},
        {"2.5e-05,", 2.5e-5, ","},
        {"1e+20", 1e20, ""},
        {"\n .5.5", 0.5, ".5"},
        {"7em", 7, "em"},
        {"-0", 0, ""},
        {"", {}, ""},
        {"-", {}, "-"},
        {".", {}, "."},
        {"x1", {}, "x1"},
        {"nan", {}, "nan"},
        {"9e999999999999", 9, "e999999999999"},
        {"10e308", {}, "10e308"},
        {"1e-2147483648", 0, ""},
    };
    for (auto& [text, number, rest] : cases) {
        SCOPED_TRACE(text);
        std::string_view left = text;
        std::optional<double> read = nextNumber(left);
        EXPECT_EQ(read.has_value(), number.has_value());
        EXPECT_DOUBLE_EQ(read.value_or(0), number.value_or(0));
        EXPECT_EQ(left, rest);
    }
    EXPECT_THAT(numbersIn<4>("{{1,-2.5}, {30,4}}"), testing::ElementsAre(1, -2.5, 30, 4));
    EXPECT_THAT(numbersIn<3>("12, x"), testing::ElementsAre(12, 0, 0));
}

}  // namespace
