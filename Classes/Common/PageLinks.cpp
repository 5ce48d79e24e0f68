#include "Classes/Common/PageLinks.h"

#include <algorithm>

bool PageLinks::init(int pages, int current, std::function<void(int page)> chosen) {
    if (!Menu::init()) return false;
    int first = current / together * together, end = std::min(first + together, pages);
    auto addLink = [&](const std::string& name, int page) {
        Color color = page == current ? Color{205, 45, 45} : black;
        Label* label = Label::create(name, {.size = 22, .bold = true, .color = color});
        MenuItem* link = add(MenuItemCustom::of(label, [=] { chosen(page); }));
        link->setContentSize({std::max(link->width() + 10, 32.0f), 40});
        link->setEnabled(page != current);
    };
    if (first > 0) addLink("<", first - 1);
    for (int page = first; page < end; ++page) addLink(std::to_string(page + 1), page);
    if (end < pages) addLink(">", end);
    alignRow(4);
    return true;
}
