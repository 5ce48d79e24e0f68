#pragma once

#include <array>
#include <string>

// Makes the picture questions of the undersea temple: which of three dragons or monsters is it?
class Quiz {
public:
    struct Option {
        enum Kind { Monster, Dragon, Effect } kind;  // the last: what a dragon attacks with
        int no = 0;
    };
    struct Question {
        std::string text;               // empty: there is no such kind
        std::array<Option, 3> options;  // the first is right: who shows them shuffles them
    };
    static constexpr int kinds = 12;
    static Question onLoadQuiz(int kind);
    static Question onLoadQuiz(int kind, int area, int element);  // about these
};
