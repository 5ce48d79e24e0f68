#include "engine/java/java.h"

#include "Classes/Manager/AESManager.h"
#include "Classes/Manager/AnaliticsManager.h"
#include "Classes/Manager/JNIManager.h"
#include "Classes/Manager/SystemApp.h"
#include "desktop/phone.h"
#include "engine/files/settings.h"
#include "tests/support/folder.h"

#include <gtest/gtest.h>

#include <thread>

namespace {

class JavaTest : public testing::Test {
protected:
    void SetUp() override {
        ASSERT_TRUE(phone::start({.folder = folder.path,
                                  .versionCode = 31,
                                  .phoneNumber = "+48 600",
                                  .pushKey = "klucz = \"ż\"",
                                  .drawing = false}));
    }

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

TEST_F(JavaTest, ServicesAnswerAndAreAsked) {
    EXPECT_EQ(SystemApp::getVersionCode(), 31);
    EXPECT_EQ(JNIManager::getPhoneNumber(), "+48 600");
    EXPECT_GT(SystemApp::getMemorySize(), 0);
    EXPECT_FALSE(SystemApp::checkrequestPackage("com.other"));
    EXPECT_EQ(settings::get("PUSH", ""), "klucz = \"ż\"");

    SystemApp::requestAlarm("a", "b", "c", 4, 5);
    AnaliticsManager::logError("tag", "function", "detail");
    JNIManager::onLoadVideo();
    EXPECT_EQ(phone::asked(),
              (std::vector<std::string>{"requestAlarm a b c 4 5", "logError tag detail", "onLoadVideo"}));
}

// Java's failures cost no more than the answer: each gives nothing and one line, and the next call works.
TEST_F(JavaTest, FailuresGiveNothingAndOneLine) {
    const std::pair<const char*, std::function<bool()>> cases[] = {
        {"missing method", [] { return java::call<int>(java::activity, "getMissing").has_value(); }},
        {"missing void method", [] { return java::call(java::activity, "getMissing", "x", 1.5f); }},
        {"other types", [] { return java::call<int64_t>(java::activity, "getVersionCode").has_value(); }},
        {"missing class", [] { return java::call<bool>("com/parvolen/lib/Missing", "is").has_value(); }},
        {"exception", [] { return AESManager::AES256DecryptWithKey("garbage", "key").has_value(); }},
    };
    for (auto& [name, gives] : cases) {
        testing::internal::CaptureStderr();
        EXPECT_FALSE(gives()) << name;
        std::string log = testing::internal::GetCapturedStderr();
        EXPECT_EQ(std::count(log.begin(), log.end(), '\n'), 1) << name << ": " << log;
        EXPECT_EQ(SystemApp::getVersionCode(), 31) << name;
    }
}

TEST_F(JavaTest, EncryptsForWhoHasTheKey) {
    std::string text = "{\"dragon\": \"불꽃 🐉\"}";
    std::string sealed = AESManager::AES256EncryptWithKey(text, "key");
    EXPECT_EQ(sealed.find_first_of("&=+% \n"), sealed.npos) << "would not survive a form: " << sealed;
    EXPECT_EQ(AESManager::AES256DecryptWithKey(sealed, "key"), text);
    EXPECT_EQ(AESManager::AES256DecryptWithKey(sealed, "other"), std::nullopt);
    EXPECT_NE(AESManager::AES256EncryptWithKey(text, "key"), sealed) << "the same text shows twice";
}

// Threads of our own find the app's classes, and Java forgets them when they end.
TEST_F(JavaTest, AnyThreadMayCall) {
    auto threadsOfJava = [] { return java::call<int>("java/lang/Thread", "activeCount").value_or(-1); };
    int before = threadsOfJava();
    std::vector<std::thread> threads;
    for (int i = 0; i < 8; ++i)
        threads.emplace_back([] {
            for (int n = 0; n < 20; ++n) AnaliticsManager::logEvent("from a thread");
        });
    for (auto& thread : threads) thread.join();
    EXPECT_EQ(phone::asked().size(), 160u);
    EXPECT_EQ(threadsOfJava(), before);
}

}  // namespace
