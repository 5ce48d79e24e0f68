#pragma once

#include "Classes/Common/Pictures/ItemPictures.h"
#include "engine/ui/tableview.h"

// A list that shows several things side by side in each row: bags, cards, shops.
//     grid = add(GridTable::create({740, 400}, {
//         .count = [this] { return static_cast<int>(items.size()); },
//         .columns = 5,
//         .step = {145, 177},
//         .thing = [this](int index) { return MenuItemCustom::of(getItemSpriteWithBox(*items[index], false));
//         },
//     }));
class GridTable : public TableView {
public:
    struct Source {
        std::function<int()> count;
        int columns = 1;
        Size step;                              // from the middle of a thing to that of the next
        std::function<Node*(int index)> thing;  // a button, or a picture only; may be null
        float inset = 0;                        // free space before the first row and after the last
        bool isOnPaper = false;                 // which has a pale mark where it stays free
    };
    static GridTable* create(Size view, Source source) { return make<GridTable>(view, std::move(source)); }
    bool init(Size view, Source source);

    // Where a thing stands, from the upper end of an area's middle.
    static Point placeOf(int index, int columns, Size step);
};
