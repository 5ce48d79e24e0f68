#include "Classes/Common/Pictures/RankPictures.h"

#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Player/UserStatus.h"
#include "engine/base/text.h"
#include "engine/draw/label.h"
#include "engine/draw/sprite.h"

namespace {

struct Badge {
    std::string frame;
    int copies = 1;
};

// From these points on, the class's badge is shown once, twice, three times.
struct Class {
    int once, twice, thrice;
    const char* badge;
};
constexpr Class classes[] = {
    {10250000, 12810000, 15370000, "class1_1"}, {5130000, 6410000, 7690000, "class1_2"},
    {2570000, 3210000, 3850000, "class1_3"},    {1290000, 1610000, 1930000, "class2_1"},
    {650000, 810000, 970000, "class2_2"},       {330000, 410000, 490000, "class2_3"},
    {170000, 210000, 250000, "class3_1"},       {70000, 100000, 130000, "class3_2"},
    {INT32_MIN, 20000, 40000, "class3_3"},
};

Badge badgeFor(int points, int rank) {
    if (points >= classes[0].once && rank <= 1000)
        return {rank == 0 ? "common/crown_1" : rank <= 100 ? "common/crown_2" : "common/crown_3"};
    for (const Class& one : classes)
        if (points >= one.once)
            return {std::string("common/") + one.badge, points >= one.thrice  ? 3
                                                        : points >= one.twice ? 2
                                                                              : 1};
    return {};
}

// Puts the copies in a row, each `step` of its width after the last, and sizes the node to hold them.
void fill(Node* node, const Badge& badge, float step, float anchor = 0) {
    for (int i = 0; i < badge.copies; ++i) {
        Sprite* copy = Sprite::frame(badge.frame);
        Size one = copy->getContentSize();
        node->setContentSize({one.width * (1 + step * static_cast<float>(badge.copies - 1)), one.height});
        node->add(copy, {.at = {one.width * step * static_cast<float>(i), one.height / 2},
                         .anchor = {anchor, 0.5f}});
    }
}

}  // namespace

Node* getRankImg(int points, int rank) {
    Node* node = Node::create();
    fill(node, badgeFor(points, rank), 0.5f);
    return node;
}

Size setRankIcon(Node* parent, Point at, Point anchor, bool others, int rank, int points) {
    Node* node = Node::create();
    node->setCascadeOpacity(true);
    fill(node, others ? badgeFor(points, rank) : badgeFor(UserStatus::getPoint(), UserStatus::getRank()), 1);
    parent->add(node, {.at = at, .anchor = anchor});
    return node->getContentSize();
}

void getRankingInfo(Node* row, int index, Point at) {
    if (index < 0 || index >= rankRows) return;
    constexpr int crowns = 3;
    bool isCrown = index < crowns;
    Badge badge{format("common/crown_%d", index + 1)};
    std::string points = text(format("rank_Rating_comment%d", index + 2));
    if (!isCrown) {
        const Class& one = classes[(index - crowns) / 3];
        badge = {std::string("common/") + one.badge, 3 - index % 3};
        int from = badge.copies == 3 ? one.thrice : badge.copies == 2 ? one.twice : one.once;
        points = from == INT32_MIN ? "-" : Util::withCommas(from);
    }
    Node* badges = Node::create();
    badges->setCascadeOpacity(true);
    fill(badges, badge, 1, 0.5f);
    row->add(badges, {.at = at - Point{isCrown ? 0.f : 7.f, 0}, .anchor = {0.5f, 0.5f}});
    TextStyle style{.size = 18, .bold = true};
    row->add(Label::create(text("rank_Rating_comment1", index + 1), style), {.at = at + Point{106, 0}});
    row->add(Label::create(points, style), {.at = at + Point{256, 0}});
}
