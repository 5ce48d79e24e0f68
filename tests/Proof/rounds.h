#pragma once

#include <chrono>
#include <cstdlib>

// These tests go in rounds, each with its number as the seed. Here they play the first few; by hand they go
// on as long as they are told, from any round:
//     PROOF_MINUTES=30 PROOF_FROM=1000 build/NAME/test_Proof --gtest_filter='*Random*'
class Rounds {
public:
    explicit Rounds(int few) : last(from + few) {}

    bool goOn(int round) const { return minutes > 0 ? std::chrono::steady_clock::now() < end : round < last; }
    static int number(const char* variable, int otherwise) {
        const char* text = std::getenv(variable);
        return text ? std::atoi(text) : otherwise;
    }

    const int from = number("PROOF_FROM", 1);
    const int minutes = number("PROOF_MINUTES", 0);

private:
    int last;
    std::chrono::steady_clock::time_point end =
        std::chrono::steady_clock::now() + std::chrono::minutes(minutes);
};
