#pragma once

#include "Classes/Common/GridTable.h"
#include "Classes/Common/Popup.h"
#include "Classes/Common/TabGroup.h"

// A window that fills the screen with a list. The list scrolls below a dark band, on which tabs or figures
// stand.
class ListWindow : public Popup2 {
protected:
    static constexpr float bandHeight = 50, inset = 70;  // what the list leaves free for the band

    bool setUp(int color);

    Size listSize() const { return {width(), height() - 10}; }
    template<class List> List* setList(List* list) { return add(list, {.at = {0, 5}}); }
    Point onBand(float x) const { return {x, height() - 5 - bandHeight / 2}; }
    Point tabsAt() const { return {width() / 2, height() - 40}; }
    void addCaption(std::string_view key);  // on the band, where there are no tabs
};

// One that shows things in rows of five, or says that there are none. Who derives from it calls reload()
// after each change.
class GridWindow : public ListWindow {
protected:
    bool setUp(int color, float rowHeight);
    virtual int countThings() const = 0;
    virtual Node* thing(int index) = 0;
    void reload(std::string_view ifEmpty = "nothing");

    GridTable* list = nullptr;

private:
    Node* nothing = nullptr;
};
