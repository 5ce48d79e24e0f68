#pragma once

#include "engine/ui/scrollview.h"

#include <map>

// A list of any length, of which only the cells in view exist.
//     table = add(TableView::create({500, 400}, {
//         .count = [this] { return friends.size(); },
//         .size = {0, 80},
//         .cell = [this](Node* cell, int index) { cell->add(portrait(friends[index]), {.at = {40, 40}}); },
//         .tapped = [this](int index) { visit(friends[index]); },
//     }), {.at = {20, 10}});
class TableView : public ScrollView {
public:
    struct Source {
        std::function<int()> count;
        Size size;                                        // of a cell; 0 is as wide or high as the table
        std::function<Size(int)> sizeAt;                  // where they differ
        std::function<void(Node* cell, int index)> cell;  // fills an empty one
        std::function<void(int)> tapped;                  // where no button took the tap
        Scroll direction = Scroll::Vertical;  // Vertical fills from the top, Horizontal from the left
        float inset = 0;                      // free space before the first cell and after the last
    };
    static TableView* create(Size view, Source source) { return make<TableView>(view, std::move(source)); }
    bool init(Size view, Source source);

    // Asks for everything anew. The list stays where it is, seen from its first cell, or goes to its end when
    // it has become too short.
    void reload();
    void update(int index);       // the one cell, if it is in view
    Node* cell(int index) const;  // null when it is out of view
    template<class T> T* cell(int index) const { return dynamic_cast<T*>(cell(index)); }
    Rect cellRect(int index) const;  // in the content, for reveal()

    void setContentSize(Size view) override;

protected:
    void onScrolled() override;
    void onTapped(Point inside) override;

private:
    Size sizeOf(int index) const;
    int indexAt(float distance) const;
    void showCells();
    void showCell(int index);
    void dropCell(std::map<int, Ref<Node>>::iterator cell);

    Source source;
    std::vector<float> starts;  // of each cell, from the first one's; and the end of the last
    std::map<int, Ref<Node>> cells;
};
