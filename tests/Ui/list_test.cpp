/*
 * Scrolls, taps and throws a table view on a simulated screen and checks which rows exist, where
 * they lie and which of them hear a tap. The fixture's source reads its rows from `numbers`, so a
 * test changes that vector and then reloads the table. Each cell carries its number as a tag,
 * which `visible` reads back, and `topOf` turns offsets into distances from the view's top. Taps
 * end in `say`, which first runs `then`, so a test can change the list in the middle of a tap.
 */
#include "engine/ui/menu.h"
#include "engine/ui/tableview.h"

#include "tests/Ui/player.h"

#include <numeric>

namespace {

class ListTest : public Player {
protected:
    // 1,000 rows of 50 in a view of 200, with a button at the left of each.
    TableView* rows(TableView::Source more = {}) {
        more.count = [this] { return numbers.size(); };
        // A width of 0 lets the row fill the view, here 300. Tests that give sizes of their own
        // keep them only if `size` itself is set.
        if (more.size == Size{}) more.size = {0, 50};
        more.cell = [this](Node* cell, int index) {
            ++built;
            cell->setTag(numbers[static_cast<size_t>(index)]);
            cell->add(Menu::of())
                ->add(MenuItem::area({100, 50}, [this, index] { say(pressed, index); }), {.at = {50, 25}});
        };
        more.tapped = [this](int index) { say(tapped, index); };
        table = screen->add(TableView::create({300, 200}, more), {.at = {200, 100}});
        return table;
    }
    void say(std::vector<int>& where, int index) {
        // The change comes first, so the list and the button that called may be gone by the next
        // line. `index` was passed by value and `where` belongs to the fixture, so both are still
        // good.
        if (then) then();
        where.push_back(index);
    }
    std::vector<int> visible() {
        std::vector<int> tags;
        for (auto& cell : table->content()->children()) tags.push_back(cell->getTag());
        return tags;
    }
    // Of the row's top left corner, seen from the view's.
    float topOf(int index) { return table->height() - (table->getOffset().y + table->cellRect(index).top()); }

    std::vector<int> numbers = [] {
        std::vector<int> all(1000);
        std::iota(all.begin(), all.end(), 0);
        return all;
    }();
    // Holds the table after it is removed, so tests may still call it.
    Ref<TableView> table;
    std::vector<int> pressed, tapped;
    std::function<void()> then;  // what a tap does
    int built = 0;
};
using Ints = std::vector<int>;

TEST_F(ListTest, OnlyCellsInViewExist) {
    rows();
    EXPECT_EQ(visible(), (Ints{0, 1, 2, 3}));
    EXPECT_EQ(topOf(0), 0);
    table->setOffset(table->getOffset() + Point{0, 510});
    // The view now shows 510 to 710 from the top, which cuts rows 10 and 14 and so needs five
    // cells.
    EXPECT_EQ(visible(), (Ints{10, 11, 12, 13, 14}));
    // Row 0 lies highest: 50,000 - 11 * 50 = 49,450.
    EXPECT_EQ(table->cell(10)->getPosition().y, 49450);
    EXPECT_EQ(table->cell(10)->getContentSize(), (Size{300, 50}));
    EXPECT_EQ(table->cell(9), nullptr);
    table->toEnd();
    EXPECT_EQ(visible(), (Ints{996, 997, 998, 999}));
    // 4 at first, 5 after the scroll and 4 at the end. A row that only touches the edge isn't
    // built.
    EXPECT_EQ(built, 13);
}

TEST_F(ListTest, HorizontalListsFillFromTheLeftAndCellsMayDiffer) {
    rows({.sizeAt =
              [](int index) {
                  return Size{index % 2 ? 100.0f : 60.0f, 0};
              },
          .direction = Scroll::Horizontal,
          .inset = 20});
    EXPECT_EQ(visible(), (Ints{0, 1, 2, 3}));
    EXPECT_EQ(table->getOffset(), (Point{20, 0}));
    // 60 + 100 + 60 lie before it. The inset is part of the offset, not of the cell's place.
    EXPECT_EQ(table->cell(3)->getPosition(), (Point{220, 0}));
    EXPECT_EQ(table->cell(3)->getContentSize(), (Size{100, 200}));
    tap({200 + 20 + 60 + 50, 290});
    EXPECT_EQ(tapped, Ints{1});
    drag({400, 200}, {250, 200});
    EXPECT_EQ(table->getOffset(), (Point{-130, 0}));
    EXPECT_EQ(visible(), (Ints{1, 2, 3, 4, 5}));
    table->toEnd();
    // 500 pairs of 60 and 100 make 80,000, and the inset of 20 is kept at the far end too.
    EXPECT_EQ(table->getOffset().x, 300 - 80000 - 20);
}

TEST_F(ListTest, FewCellsStayAtTheStart) {
    numbers = {0, 1};
    rows({.inset = 25});
    EXPECT_EQ(topOf(0), 25);
    drag({400, 200}, {400, 290}, 0);
    EXPECT_LT(topOf(0), 0);
    wait(1);
    EXPECT_EQ(topOf(0), 25);
    table->setInset(50);  // half of what is free: in the middle
    EXPECT_EQ(table->getOffset(), (Point{0, 50}));
    // Two rows take 100 of 200, so insets of 50 use up the rest and leave a single possible
    // offset.
    EXPECT_EQ(table->lowestOffset(), table->highestOffset());
}

TEST_F(ListTest, ReloadStaysWhereItWasSeenFromTheFirstCell) {
    rows();
    table->setOffset(table->getOffset() + Point{0, 510});
    numbers.resize(500);
    table->reload();
    EXPECT_EQ(visible(), (Ints{10, 11, 12, 13, 14}));
    // The content is 25,000 shorter, so the offset itself has changed; what stays is the distance
    // from the first row.
    EXPECT_EQ(topOf(10), -10);
    numbers.resize(12);
    table->reload();
    // 12 rows are 600 high and can scroll by 400 at most, so the old place of 510 is pulled back
    // to the end.
    EXPECT_EQ(visible(), (Ints{8, 9, 10, 11}));
    numbers.clear();
    table->reload();
    EXPECT_EQ(visible(), Ints{});
    tap({400, 250});
    EXPECT_EQ(tapped, Ints{});
}

TEST_F(ListTest, ShorterListThatWasNotToldYetIsSurvived) {
    rows();
    numbers.resize(5);
    // There is room for rows 2 to 6, but the source would read past the end of `numbers` if it
    // were asked for row 5.
    table->setOffset(table->getOffset() + Point{0, 120});
    EXPECT_EQ(visible(), (Ints{2, 3, 4}));
}

TEST_F(ListTest, TapsReachTheirRowButNothingOutsideTheView) {
    rows();
    table->setOffset(table->getOffset() + Point{0, 20});  // rows 0 and 4 are half in view
    // On the screen the view spans 200 to 500 across and 100 to 300 up. Row 0 now reaches from 270
    // to 320, row 1 from 220 to 270 and row 4 from 70 to 120.
    struct {
        Point at;
        Ints pressed, tapped;
    } cases[] = {
        {{250, 295}, {0}, {}},  // a button, on the visible half of the row
        {{250, 305}, {}, {}},   // and on the hidden one
        {{250, 105}, {4}, {}}, {{250, 95}, {}, {}},  {{400, 295}, {}, {0}},  // beside the button
        {{400, 265}, {}, {1}}, {{400, 305}, {}, {}}, {{510, 265}, {}, {}},
    };
    for (auto& [at, buttons, cells] : cases) {
        pressed.clear();
        tapped.clear();
        tap(at);
        EXPECT_EQ(pressed, buttons) << at.x << ", " << at.y;
        EXPECT_EQ(tapped, cells) << at.x << ", " << at.y;
    }

    // A list that was switched off doesn't take taps for its buttons either, whenever they were made.
    table->setTouchEnabled(false);
    table->reload();
    pressed.clear();
    tap({250, 265});
    EXPECT_EQ(pressed, Ints{});
}

TEST_F(ListTest, DragThatStartsOnAButtonMovesTheList) {
    rows();
    down({250, 270});
    // A move of 8 is still a tap.
    move({250, 278});
    up({250, 278});
    EXPECT_EQ(pressed, Ints{0});
    EXPECT_EQ(topOf(0), 0);

    drag({250, 120}, {250, 220});
    EXPECT_EQ(pressed, Ints{0});
    EXPECT_EQ(tapped, Ints{});
    EXPECT_EQ(topOf(0), -90);  // less the part that could still have become a tap

    // One long move from the last row to far above the list.
    down({250, 120});
    move({250, 450});
    // A single long move counts in full: -90 - 330 = -420. The lift adds its own last 10.
    EXPECT_EQ(topOf(0), -420);
    up({250, 460});
    EXPECT_EQ(topOf(0), -430);

    // Lifted elsewhere with no move before.
    down({250, 120});
    // 20 is too far for a tap, even when only the lift tells of it.
    up({250, 140});
    EXPECT_EQ(pressed, Ints{0});
}

TEST_F(ListTest, ThrownListRunsOnAndSpringsBackAtItsEnds) {
    rows();
    drag({400, 120}, {400, 270}, 0);
    float lifted = topOf(0);
    frame();
    EXPECT_LT(topOf(0), lifted);
    wait(3);
    float rested = topOf(0);
    EXPECT_LT(rested, lifted - 100);
    EXPECT_GT(rested, lifted - 500);
    wait(1);
    EXPECT_EQ(topOf(0), rested);

    // A finger that rests before it lifts throws nothing.
    drag({400, 120}, {400, 270}, 0.5);
    lifted = topOf(0);
    wait(1);
    EXPECT_EQ(topOf(0), lifted);

    for (int i = 0; i < 8; ++i) drag({400, 120}, {400, 290}, 0);
    // The throws have left the list far down. The pull below must begin at the start to go past
    // it.
    table->toStart();
    drag({400, 290}, {400, 150}, 0);
    EXPECT_GT(topOf(0), 20);
    EXPECT_LT(topOf(0), 100);  // follows only in part
    wait(1);
    EXPECT_EQ(topOf(0), 0);
}

TEST_F(ListTest, TouchStopsAThrownList) {
    rows();
    drag({400, 120}, {400, 290}, 0);
    frame();
    down({400, 200});
    float now = topOf(0);
    frame(0.2);
    EXPECT_EQ(topOf(0), now);
    // Lifting without a move doesn't give the list its speed back.
    up({400, 200});
    wait(1);
    EXPECT_EQ(topOf(0), now);

    drag({400, 120}, {400, 290}, 0);
    frame();
    down({250, 200});  // also one on a button
    now = topOf(0);
    frame(0.2);
    EXPECT_EQ(topOf(0), now);
}

TEST_F(ListTest, ButtonsMayChangeTheListTheyLieIn) {
    struct {
        const char* what;
        std::function<void()> change;
    } cases[] = {
        {"reload", [this] { table->reload(); }},
        {"own row", [this] { table->update(1); }},
        {"fewer rows", [this] { numbers.clear(), table->reload(); }},
        {"list", [this] { table->remove(); }},
    };
    // The closures read `table` when they run, so each works on both lists made below: first from
    // a button, then from a tapped row.
    for (auto& [what, change] : cases) {
        numbers = {0, 1, 2};
        pressed.clear();
        tapped.clear();
        then = change;
        rows();
        tap({250, 225});
        EXPECT_EQ(pressed, Ints{1}) << what;
        table->remove();
        // The case with fewer rows has emptied the vector.
        numbers = {0, 1, 2};
        rows();
        tap({400, 225});
        EXPECT_EQ(tapped, Ints{1}) << what;
        table->remove();
    }
}

TEST_F(ListTest, ScrollsToPlacesInTime) {
    int told = 0;
    rows();
    table->onScroll = [&] { ++told; };
    table->reveal(table->cellRect(10), 0.2);
    EXPECT_EQ(topOf(0), 0);
    wait(0.1);
    EXPECT_LT(topOf(0), 0);
    EXPECT_GT(topOf(10), 150);
    wait(0.2);
    // It scrolls only as far as needed: the row's lower edge meets the view's, and 200 - 50 = 150.
    EXPECT_NEAR(topOf(10), 150, 0.01);
    EXPECT_GE(told, 10);
    table->reveal(table->cellRect(9), 0.2);  // in view already
    wait(0.3);
    EXPECT_NEAR(topOf(10), 150, 0.01);
    table->setOffset({0, 1e6});
    // Offsets are clamped, and 0 is the end of the list.
    EXPECT_EQ(table->getOffset(), (Point{0, 0}));
    table->toStart(1);
    wait(0.5);
    down({400, 200});  // a finger ends it
    float now = topOf(0);
    wait(0.1);
    EXPECT_EQ(topOf(0), now);
}

TEST_F(ListTest, ScrollViewShowsTheTopOfWhatItIsGiven) {
    Node* picture = Node::create();
    picture->setContentSize({700, 1000});
    picture->setAnchor({0.5f, 0.5f});
    ScrollView* view = screen->add(ScrollView::create({500, 400}, picture, Scroll::Both), {.at = {10, 10}});
    view->setScale(0.5f);  // about its middle: the finger moves it twice as far
    EXPECT_EQ(view->getOffset(), (Point{0, -600}));
    drag({250, 200}, {200, 250});
    // 50 on the screen are 100 inside the view at half scale, and 90 of them reach the offset.
    EXPECT_NEAR(view->getOffset().x, -90, 0.1);
    EXPECT_NEAR(view->getOffset().y, -510, 0.1);
    view->setInnerSize({700, 1200});
    // The view was 90 below the top and stays so: 400 - 1200 + 90 = -710.
    EXPECT_NEAR(view->getOffset().y, -710, 0.1);
}

}  // namespace
