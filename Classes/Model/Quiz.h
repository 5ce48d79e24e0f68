#pragma once

#include "engine/base/geometry.h"

#include <array>
#include <string>
#include <string_view>

class Node;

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

    static void getQuizSprite(Node* parent, Point at, Point anchor, const Option& option);

    struct Named {
        int no = 0;
        std::string name;
    };
    static Named getMonsterName(std::string_view area);  // one that lives there
    static Named getDragonName(std::string_view element);

    // Areas count from 1 to 10, elements from 1 to 6. Anything else is empty.
    static std::string_view getDropArea(int area);  // as the monsters' catalogue has it
    static std::string getFieldName(int area);      // as the player reads it
    static std::string_view getType(int element);   // as the dragons' catalogue has it
    static std::string getTypeString(int element);
};
