#include "Classes/Common/GridTable.h"

#include "Classes/Common/Widgets.h"

#include "engine/ui/menu.h"

Point GridTable::placeOf(int index, int columns, Size step) {
    float column = static_cast<float>(index % columns) - static_cast<float>(columns - 1) / 2;
    return {column * step.width, -(static_cast<float>(index / columns) + 0.5f) * step.height};
}

bool GridTable::init(Size view, Source source) {
    auto rows = [source] { return (source.count() + source.columns - 1) / source.columns; };
    auto fill = [=](Node* row, int index) {
        Point top{row->width() / 2, row->height()};
        Menu* buttons = row->add(Menu::of(), {.at = {0, 0}});
        int first = index * source.columns, end = std::min(first + source.columns, source.count());
        for (int i = first; i < end; ++i) {
            Node* thing = source.thing(i);
            Node* parent = dynamic_cast<MenuItem*>(thing) ? buttons : row;
            parent->add(thing, {.at = top + placeOf(i - first, source.columns, source.step)});
        }
        if (!source.isOnPaper || end < source.count()) return;
        float free = view.height - source.inset - static_cast<float>(rows()) * source.step.height;
        row->add(paperMark(free), {.at = {top.x, -free / 2}});
    };
    return TableView::init(
        view, {.count = rows, .size = {0, source.step.height}, .cell = fill, .inset = source.inset});
}
