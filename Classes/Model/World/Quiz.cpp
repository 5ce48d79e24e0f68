#include "Classes/Model/World/Quiz.h"

#include "Classes/Manager/CSVManager.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/World/Monster.h"
#include "engine/base/random.h"

namespace {

struct Word {
    const char *code, *name;
};
constexpr Word areas[] = {{"F", "forest"}, {"M", "firem"},      {"R", "rainbow-field"}, {"S", "beach"},
                          {"T", "snowm"},  {"T2", "skycastle"}, {"ND", "castle"},       {"TD", "tree"},
                          {"UD", "tomb"},  {"DD", "altar"}};
constexpr Word elements[] = {{"E", "earth"}, {"F", "fire"}, {"W", "water"},
                             {"w", "wind"},  {"D", "dark"}, {"L", "light"}};

enum Source { Monsters, Dragons, RaidDragons, Effects };
// Beside the area or element that the question is about: the next one, or two that are both others.
enum Where { Here, Next, Other, Another };

struct Pattern {
    const char* question;
    enum { Nothing, Area, Element, Answer } names;
    struct {
        Source source;
        Where where;
    } options[3];
};
constexpr Pattern patterns[Quiz::kinds] = {
    {"mini_question1", Pattern::Nothing, {{Monsters, Next}, {Monsters, Here}, {Monsters, Here}}},
    {"mini_question2", Pattern::Area, {{Monsters, Here}, {Monsters, Other}, {Monsters, Another}}},
    {"mini_question3", Pattern::Nothing, {{RaidDragons, Here}, {Dragons, Here}, {Dragons, Next}}},
    {"mini_question4", Pattern::Nothing, {{Dragons, Here}, {RaidDragons, Here}, {RaidDragons, Here}}},
    {"mini_question5", Pattern::Nothing, {{Dragons, Next}, {Dragons, Here}, {Dragons, Here}}},
    {"mini_question6", Pattern::Element, {{Dragons, Here}, {Dragons, Other}, {Dragons, Another}}},
    {"mini_question7", Pattern::Nothing, {{Dragons, Here}, {Monsters, Here}, {Monsters, Next}}},
    {"mini_question8", Pattern::Answer, {{Dragons, Here}, {Dragons, Other}, {Dragons, Another}}},
    {"mini_question8", Pattern::Answer, {{Monsters, Here}, {Monsters, Other}, {Monsters, Another}}},
    {"mini_question9", Pattern::Nothing, {{Dragons, Here}, {Monsters, Here}, {Monsters, Next}}},
    {"mini_question9", Pattern::Nothing, {{Monsters, Here}, {Dragons, Here}, {Dragons, Next}}},
    {"mini_question10", Pattern::Answer, {{Effects, Here}, {Effects, Other}, {Effects, Another}}},
};

int indexAt(Where where, int index, int last) {
    int steps = where == Here ? 0 : where == Another ? 2 : 1;
    int turn = where == Next ? last - 1 : last - 2;  // behind it, the others lie before
    return index <= turn ? index + steps : index - steps;
}

}  // namespace

Quiz::Question Quiz::onLoadQuiz(int kind) {
    return onLoadQuiz(kind, randomInt(1, std::ssize(areas)), randomInt(1, std::ssize(elements)));
}

Quiz::Question Quiz::onLoadQuiz(int kind, int area, int element) {
    if (kind < 1 || kind > kinds) return {};
    const Pattern& pattern = patterns[kind - 1];
    // Where the question names an element, wind stands beside fire and water, not beside light and dark.
    int lastElement = int{std::ssize(elements)} - (pattern.names == Pattern::Element);
    Question question;
    std::string answer;
    struct {
        int last = 0, before = 0;
    } monsters, dragons;  // in the question so far: none comes twice
    for (Option& option : question.options) {
        auto [source, where] = pattern.options[&option - question.options.data()];
        std::string name;
        if (source == Monsters) {
            const char* code = areas[indexAt(where, area, std::ssize(areas)) - 1].code;
            Monster* monster = Monster::createRandomMonster(code, monsters.last, monsters.before);
            option = {Option::Monster, monster->getNo()};
            name = monster->getName();
            monsters = {option.no, monsters.last};
        } else {
            const char* code = elements[indexAt(where, element, lastElement) - 1].code;
            Dragon* dragon = source == RaidDragons
                               ? Dragon::getRandomRaidDragon(dragons.last)
                               : Dragon::getRandomDragon(code, dragons.last, dragons.before);
            option = {source == Effects ? Option::Effect : Option::Dragon, dragon ? dragon->getNo() : 0};
            if (dragon) name = dragon->getName();
            dragons = {option.no, dragons.last};
        }
        if (answer.empty()) answer = name;
    }
    switch (pattern.names) {
    case Pattern::Nothing: question.text = text(pattern.question); break;
    case Pattern::Area: question.text = text(pattern.question, text(areas[area - 1].name)); break;
    case Pattern::Element: question.text = text(pattern.question, text(elements[element - 1].name)); break;
    case Pattern::Answer: question.text = text(pattern.question, answer); break;
    }
    return question;
}
