#include "engine/java/java.h"

#include "Classes/Manager/SystemApp.h"
#include "desktop/phone.h"
#include "tests/support/folder.h"

#include <gtest/gtest.h>

#include <thread>

namespace {

class JavaTest : public testing::Test {
protected:
    void SetUp() override { ASSERT_TRUE(phone::start({.folder = folder.path, .drawing = false})); }

    TestFolder folder;
};

// What goes to Java and is remembered there comes back unharmed.
TEST_F(JavaTest, TextsSurviveBothWays) {
    using namespace std::string_literals;
    const std::pair<std::string, std::string> cases[] = {
        {"", ""},
        {"Zażółć 한국어 日本語", "Zażółć 한국어 日本語"},
        {"dragon 🐉 and \U0010FFFF", "dragon 🐉 and \U0010FFFF"},
        {"zero \0 inside"s, "zero \0 inside"s},
        {"100% %s", "100% %s"},
        {"broken \xF0\x9F bytes \xFF", "broken \uFFFD\uFFFD bytes \uFFFD"},
        {std::string(100000, 'x'), std::string(100000, 'x')},
    };
    for (auto& [sent, kept] : cases) {
        SystemApp::requestKakao(sent);
        EXPECT_EQ(phone::asked().back(), "requestKakao " + kept);
    }
}

}  // namespace
