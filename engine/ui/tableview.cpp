#include "engine/ui/tableview.h"

#include <algorithm>

bool TableView::init(Size view, Source from) {
    if (!ScrollView::init(view, nullptr, from.direction)) return false;
    source = std::move(from);
    setInset(source.inset);
    reload();
    return true;
}

void TableView::reload() {
    while (!cells.empty()) dropCell(cells.begin());
    int count = source.count ? std::max(0, source.count()) : 0;
    bool down = getDirection() != Scroll::Horizontal;
    Size whole = getContentSize();
    starts.assign(1, 0);
    for (int i = 0; i < count; ++i)
        starts.push_back(starts.back() + (down ? sizeOf(i).height : sizeOf(i).width));
    (down ? whole.height : whole.width) = starts.back();
    setInnerSize(whole);
    showCells();
}

void TableView::update(int index) {
    auto found = cells.find(index);
    if (found == cells.end()) return;
    dropCell(found);
    showCell(index);
}

Node* TableView::cell(int index) const {
    auto found = cells.find(index);
    return found == cells.end() ? nullptr : found->second.get();
}

Size TableView::sizeOf(int index) const {
    Size size = source.sizeAt ? source.sizeAt(index) : source.size;
    return {size.width > 0 ? size.width : width(), size.height > 0 ? size.height : height()};
}

Rect TableView::cellRect(int index) const {
    if (index < 0 || index + 1 >= static_cast<int>(starts.size())) return {};
    auto start = starts.begin() + index;
    if (getDirection() == Scroll::Horizontal) return {start[0], 0, start[1] - start[0], height()};
    return {0, starts.back() - start[1], width(), start[1] - start[0]};
}

// --- only what is in view exists --------------------------------------------------------------------------

void TableView::onScrolled() {
    showCells();
    ScrollView::onScrolled();
}

void TableView::setContentSize(Size view) {
    ScrollView::setContentSize(view);
    if (!starts.empty()) reload();
}

void TableView::showCells() {
    if (starts.empty()) return;
    Point offset = getOffset();
    bool down = getDirection() != Scroll::Horizontal;
    float from = down ? starts.back() + offset.y - height() : -offset.x;
    float to = from + (down ? height() : width());
    int first = std::max(0, indexAt(from));
    int end = static_cast<int>(std::lower_bound(starts.begin(), starts.end() - 1, to) - starts.begin());
    for (auto cell = cells.begin(); cell != cells.end();) {
        auto next = std::next(cell);
        if (cell->first < first || cell->first >= end) dropCell(cell);
        cell = next;
    }
    for (int i = first; i < end; ++i)
        if (!cells.count(i) && i < source.count()) showCell(i);  // may be fewer, with the reload to come
}

void TableView::showCell(int index) {
    Ref<Node> cell = Node::create();
    cell->setContentSize(sizeOf(index));
    source.cell(cell, index);
    Rect at = cellRect(index);
    Point anchor = cell->isPositionAnchor() ? cell->getAnchor() : Point{};
    cell->setCascadeOpacity(true);
    cells[index] = cell;
    content()->add(cell.get(),
                   {.at = {at.x + anchor.x * cell->width(), at.y + anchor.y * cell->height()}, .z = index});
}

void TableView::dropCell(std::map<int, Ref<Node>>::iterator cell) {
    Ref<Node> gone = cell->second;
    cells.erase(cell);
    gone->remove();
}

// Of the cell at a distance from the first one's start; -1 before it, and the count after the last.
int TableView::indexAt(float distance) const {
    return static_cast<int>(std::upper_bound(starts.begin(), starts.end(), distance) - starts.begin()) - 1;
}

void TableView::onTapped(Point inside) {
    bool down = getDirection() != Scroll::Horizontal;
    int index = indexAt(down ? starts.back() - inside.y : inside.x);
    if (index < 0 || index + 1 >= static_cast<int>(starts.size())) return;
    if (auto tell = source.tapped) tell(index);
}
