#pragma once

#include "Classes/Common/Buttons.h"

// The numbers of a long list's pages, nine at a time, between arrows to those before and after.
class PageLinks : public Node {
public:
    static constexpr int together = 9;

    // Pages count from 0.
    static PageLinks* create(int pages, int current, std::function<void(int page)> chosen) {
        return make<PageLinks>(pages, current, std::move(chosen));
    }
    bool init(int pages, int current, std::function<void(int page)> chosen);

private:
    void showGroup(int group);

    int pages = 0, current = 0, group = 0;
    std::function<void(int page)> chosen;
    Menu* links = nullptr;
};
