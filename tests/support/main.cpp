// Runs each test in a process of its own: the game, its Java machine and its settings start once in each.
#include <gtest/gtest.h>

#include <fnmatch.h>
#include <iostream>
#include <string>
#include <sys/wait.h>
#include <unistd.h>
#include <vector>

static bool matchesAny(const std::string& name, std::string patterns) {
    for (size_t end; !patterns.empty(); patterns.erase(0, end == std::string::npos ? end : end + 1)) {
        end = patterns.find(':');
        if (fnmatch(patterns.substr(0, end).c_str(), name.c_str(), 0) == 0) return true;
    }
    return false;
}

static std::vector<std::string> chosenTests() {
    std::string filter = GTEST_FLAG_GET(filter), without;
    if (size_t minus = filter.find('-'); minus != std::string::npos) {
        without = filter.substr(minus + 1);
        filter.resize(minus);
    }
    std::vector<std::string> names;
    auto& tests = *testing::UnitTest::GetInstance();
    for (int i = 0; i < tests.total_test_suite_count(); ++i) {
        const testing::TestSuite& suite = *tests.GetTestSuite(i);
        for (int j = 0; j < suite.total_test_count(); ++j) {
            std::string name = std::string(suite.name()) + "." + suite.GetTestInfo(j)->name();
            if (matchesAny(name, filter.empty() ? "*" : filter) && !matchesAny(name, without))
                names.push_back(name);
        }
    }
    return names;
}

int main(int count, char** arguments) {
    GTEST_FLAG_SET(brief, true);
    testing::InitGoogleTest(&count, arguments);
    std::vector<std::string> tests = chosenTests();
    if (GTEST_FLAG_GET(list_tests) || tests.size() < 2) return RUN_ALL_TESTS();

    int failed = 0;
    for (const std::string& test : tests) {
        std::cout << test << std::endl;
        if (pid_t child = fork()) {
            int status = 0;
            waitpid(child, &status, 0);
            if (WIFSIGNALED(status)) std::cout << "ended by signal " << WTERMSIG(status) << '\n';
            failed += status != 0;
        } else {
            GTEST_FLAG_SET(filter, test);
            return RUN_ALL_TESTS();
        }
    }
    std::cout << tests.size() - static_cast<size_t>(failed) << " tests passed, " << failed << " failed\n";
    return failed != 0;
}
