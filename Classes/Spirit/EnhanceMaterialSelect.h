#pragma once

#include "Classes/Common/Buttons.h"
#include "Classes/Model/Dragon/Spirit.h"

class GridTable;

// The player's spirits to choose from, sorted as the player likes. What a choice means is its owner's matter.
class EnhanceMaterialSelect : public Node {
public:
    struct Source {
        std::function<const char*(const Spirit& spirit)> badge;  // the picture over it, or null
        std::function<void(const Spirit& spirit)> tapped;
        bool isLow = false;  // leaves room for what is chosen, in place of the offer of more room for spirits
    };
    static constexpr Point firstBox{66, 350};  // what is chosen: boxes in a row, so far apart
    static constexpr float boxStep = 85;

    static EnhanceMaterialSelect* create(Source source) {
        return make<EnhanceMaterialSelect>(std::move(source));
    }
    bool init(Source source);

    void reload();
    Point placeOf(int index) const;  // of a spirit in the first row, on the screen

private:
    void addTabs(Point at);
    void sortBy(int tab);
    void addRoom();
    void pressChargeInven();

    Source source;
    Spirit::List spirits;
    GridTable* list = nullptr;
    Node* nothing = nullptr;  // in the list's place
    Label* count = nullptr;
    Node* tabs = nullptr;
    int sortedBy = -1;  // by key number
    bool isAscending[3] = {true, true, true};
};
