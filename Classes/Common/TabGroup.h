#pragma once

#include "Classes/Common/Buttons.h"

#include <string>
#include <vector>

// Tabs, one of which is chosen.
//     tabs = add(TabGroup::create({Tab::framed("common/top", "common/top_food"),
//                                  Tab::framed("common/top", "common/top_gem", "showNewGem")},
//                                 65, [this](int tab) { show(tab); }), {.at = {400, 430}});
//     tabs->choose(0);
struct Tab {
    // A picture in a frame, which is another one ("_off") while it is chosen ("common/top_on").
    static Tab framed(const std::string& frames, const std::string& picture, std::string newKey = "");

    Node *usual, *chosen;     // what it looks like
    std::string newKey = {};  // of the mark on what the player hasn't looked at yet
};

class TabGroup : public Menu {
public:
    using Chosen = std::function<void(int tab)>;
    // The middles of two tabs are a step apart. The group's own place is that of its middle.
    static TabGroup* create(std::vector<Tab> tabs, Point step, Chosen chosen) {
        return make<TabGroup>(std::move(tabs), step, std::move(chosen));
    }
    static TabGroup* create(std::vector<Tab> tabs, float step, Chosen chosen) {  // side by side
        return create(std::move(tabs), Point{step, 0}, std::move(chosen));
    }
    bool init(std::vector<Tab> tabs, Point step, Chosen chosen);

    void choose(int tab);  // as a tap does
    int getChosen() const { return current; }

private:
    std::vector<MenuItem*> buttons;
    std::vector<std::string> newKeys;
    Chosen chosen;
    int current = -1;
};
