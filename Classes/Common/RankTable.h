#pragma once

#include "Classes/Common/Popup.h"
#include "Classes/Common/TabGroup.h"
#include "engine/ui/tableview.h"

#include <optional>

// A window with rankings that fills the screen: a tab for each, the list of the best, and below it the
// player's own line. Who derives from it asks the server and shows what it tells.
class RankTable : public Popup {
public:
    struct Line {
        std::string place{};
        std::function<Node*()> badge{};
        std::string name{};
        std::vector<std::string> values{};  // one for each column
    };
    struct Page {
        std::string caption;
        std::vector<Line> lines;
        std::optional<Line> own{};
        const char* title = nullptr;  // a picture, in place of the usual one
    };
    struct Look {
        const char *ground, *title;              // pictures
        const char* top = "colosseum/top_deco";  // on which the title stands, so far below the edge
        float titleBelow = 5;
        const char* panel = "colosseum/ranking_bg";
        std::vector<float> columns;    // where values end, on the screen
        const char* header = nullptr;  // a picture above the columns
        const char* note = nullptr;    // a text below it all
        const char* help = nullptr;    // the window that explains it
        const char* exit = "common/exit_3";
        Color stripe{47, 44, 87};  // of every other line
    };

    // What such lines are full of: the badge of so many points at that place, and wins and losses.
    static std::function<Node*()> badge(int points, int rank);
    static std::string record(int wins, int losses);

protected:
    bool setUp(Look look);
    void showPages(std::vector<Page> pages, int first = 0);

private:
    void showPage(int page);
    void addLine(Node* row, const Line& line, float shift);

    Look look;
    std::vector<Page> pages;
    Ref<TabGroup> tabs;
    Ref<TableView> table;
    Ref<Sprite> title;
    Ref<Node> ownLine;
};
