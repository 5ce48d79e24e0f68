#include "Classes/Common/Pictures/RankPictures.h"

#include "engine/draw/label.h"
#include "tests/support/game.h"

namespace {

class RankingRows : public RulesTest {};

TEST_F(RankingRows, TellWhatEachClassTakes) {
    struct {
        int index;
        size_t badges;
        const char *name, *points;
    } cases[] = {{0, 1, "Class 1", "Number one"},  {2, 1, "Class 3", "Top 1,000"},
                 {3, 3, "Class 4", "15,370,000"},  {12, 3, "Class 13", "1,930,000"},
                 {14, 1, "Class 15", "1,290,000"}, {29, 1, "Class 30", "-"}};
    for (auto& [index, badges, name, points] : cases) {
        Node* row = Node::create();
        getRankingInfo(row, index, {83, 10});
        ASSERT_EQ(row->children().size(), 3u) << index;
        EXPECT_EQ(row->children()[0]->children().size(), badges) << index;
        EXPECT_EQ(dynamic_cast<Label&>(*row->children()[1]).getText(), name);
        EXPECT_EQ(dynamic_cast<Label&>(*row->children()[2]).getText(), points);
    }
    for (int index : {-1, 30}) {
        Node* row = Node::create();
        getRankingInfo(row, index, {83, 10});
        EXPECT_TRUE(row->children().empty());
    }
}

}  // namespace
