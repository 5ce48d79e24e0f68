#pragma once

#include "Classes/Common/ListWindow.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Dragon/DragonBook.h"

// The collection book: every species by its element, and how far the player has raised it. A high score
// advances missions when the player opens it.
class BookPopup : public ListWindow {
public:
    static BookPopup* create(const DragonBook* friends = nullptr) { return make<BookPopup>(friends); }
    bool init(const DragonBook* friends);

private:
    void addScore();
    void addRow(Node* cell, int index);
    void addHead(Node* cell, int page);
    MenuItem* entry(const Dragon& dragon);

    // A page's head, or a line of its dragons.
    struct Row {
        int page, line = -1;
        bool isLast = false;
    };

    DragonBook book;
    std::vector<Row> rows;
    bool isOwn = true;
};

// One species: its figure at each stage, the ones not yet reached as shadows.
class BookDetailPopup : public Popup {
public:
    static BookDetailPopup* create(int dragonNo, int stage) { return make<BookDetailPopup>(dragonNo, stage); }
    bool init(int dragonNo, int stage);

private:
    void addForms();
    Dragon* inForm(int stage) const;
    void showForm(int stage);

    int dragonNo = 0, reached = 0;
    Node* figure = nullptr;
};
