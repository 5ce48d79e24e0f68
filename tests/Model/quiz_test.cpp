#include "Classes/Common/Pictures/DragonPictures.h"
#include "Classes/Model/World/Quiz.h"

#include "Classes/Model/World/Monster.h"
#include "tests/Model/collector.h"

#include <set>

namespace {

using Option = Quiz::Option;

constexpr const char* areas[] = {"F", "M", "R", "S", "T", "T2", "ND", "TD", "UD", "DD"};

class Questions : public Collector {
protected:
    // Three monsters an area, and many dragons of each element.
    void SetUp() override {
        Collector::SetUp();
        knowDragons(190);
        std::string rows;
        for (int no = 1; no <= 30; ++no)
            rows += format(R"(,{"MONSTER_NO":"%d","MONSTER_NAME":"monster %d","MONSTER_FIELD":"%s"})", no, no,
                           areas[(no - 1) % 10]);
        ASSERT_TRUE(Monster::updateMonsterDataSet(Reply::parse("[" + rows.substr(1) + "]")));
    }

    // Where it lives ("in F"), its element, or "raid".
    static std::string group(const Option& option) {
        static const std::set<int> raids{41, 167, 168, 173, 174, 175, 178};
        if (option.kind == Option::Monster)
            return "in " + Monster::createWithMonsterNo(option.no)->getField();
        return raids.count(option.no) ? "raid" : Dragon::getDragon(option.no)->getTypeStr();
    }
};

TEST_F(Questions, OnlyTheFirstPictureIsRight) {
    for (int kind = 1; kind <= Quiz::kinds; ++kind)
        for (int i = 0; i < 60; ++i) {
            int area = i % 10 + 1, element = i % 6 + 1;
            Quiz::Question question = Quiz::onLoadQuiz(kind, area, element);
            std::set<std::pair<Option::Kind, int>> different;
            std::set<std::string> others;
            for (const Option& option : question.options) {
                EXPECT_NE(option.no, 0);
                bool isMonster = option.kind == Option::Monster;  // dragons may share their pictures
                different.emplace(option.kind,
                                  isMonster ? option.no : getSpriteNo(*Dragon::getDragon(option.no)));
                if (&option != &question.options[0]) others.insert(group(option));
            }
            EXPECT_EQ(different.size(), 3u) << kind << " of " << area << " and " << element;
            EXPECT_FALSE(others.count(group(question.options[0])))
                << kind << " of " << area << " and " << element;
        }
    for (int kind : {0, 13}) EXPECT_EQ(Quiz::onLoadQuiz(kind).options[0].no, 0);
}

TEST_F(Questions, OptionsComeFromTheAreaAndElementAndTheirNeighbours) {
    struct {
        int kind, area, element;
        std::array<std::string, 3> groups;
    } cases[] = {
        {1, 10, 1, {"in UD", "in DD", "in DD"}},
        {1, 9, 1, {"in DD", "in UD", "in UD"}},
        {2, 8, 1, {"in TD", "in UD", "in DD"}},
        {2, 9, 1, {"in UD", "in TD", "in ND"}},
        {3, 1, 6, {"raid", "L", "D"}},
        {4, 1, 3, {"W", "raid", "raid"}},
        {5, 1, 5, {"L", "D", "D"}},
        {6, 1, 4, {"w", "W", "F"}},
        {6, 1, 3, {"W", "w", "D"}},
        {8, 1, 4, {"w", "D", "L"}},
        {12, 1, 5, {"D", "w", "W"}},
        {7, 4, 2, {"F", "in S", "in T"}},
        {11, 10, 6, {"in DD", "L", "D"}},
    };
    for (auto& [kind, area, element, groups] : cases) {
        auto question = Quiz::onLoadQuiz(kind, area, element);
        for (size_t i = 0; i < 3; ++i)
            EXPECT_EQ(group(question.options[i]), groups[i]) << kind << " option " << i;
    }
    EXPECT_EQ(Quiz::onLoadQuiz(12).options[2].kind, Option::Effect);
    EXPECT_EQ(Quiz::onLoadQuiz(2, 6, 1).text, "Which monster lives here: Cloud meadow?");
    EXPECT_EQ(Quiz::onLoadQuiz(6, 1, 5).text, "Which dragon is of this element: darkness?");
    auto named = Quiz::onLoadQuiz(9, 3, 1);
    EXPECT_EQ(named.text, format("Which one is monster %d?", named.options[0].no));
}

}  // namespace
