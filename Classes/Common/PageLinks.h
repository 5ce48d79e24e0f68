#pragma once

#include "Classes/Common/Buttons.h"

// The numbers of a long list's pages, nine at a time, with arrows to those before and after. The group
// follows the page that is shown. Pages count from 0.
class PageLinks : public Menu {
public:
    static constexpr int together = 9;

    static PageLinks* create(int pages, int current, std::function<void(int page)> chosen) {
        return make<PageLinks>(pages, current, std::move(chosen));
    }
    bool init(int pages, int current, std::function<void(int page)> chosen);
};
