#include "Classes/Common/PageLinks.h"

#include <algorithm>

bool PageLinks::init(int count, int shown, std::function<void(int page)> then) {
    if (!Node::init()) return false;
    pages = count, current = shown, chosen = std::move(then);
    showGroup(current / together);
    if (pages <= together) return true;
    Menu* arrows = add(Menu::of(), {.at = {0, 0}});
    for (int side : {-1, 1}) {
        auto turn = [=, this] { showGroup(std::clamp(group + side, 0, (pages - 1) / together)); };
        MenuItem* arrow = arrows->add(MenuItemCustom::create("guild/guild_board_arrow", turn),
                                      {.at = {181.0f * static_cast<float>(side), 0}});
        if (side > 0) arrow->setRotation(180);
    }
    return true;
}

void PageLinks::showGroup(int to) {
    constexpr float step = 35;
    constexpr int middle = together / 2;
    group = to;
    if (links) links->remove();
    links = add(Menu::of(), {.at = {0, 0}});
    for (int i = 0, page = group * together; i < together && page < pages; ++i, ++page) {
        Point at{step * static_cast<float>(i - middle), 0};
        if (page == current) links->add(Sprite::frame("guild/board_number_box"), {.at = at});
        MenuItem* link = MenuItemCustom::of(Label::create(std::to_string(page + 1), {.color = black}),
                                            [this, page] { chosen(page); });
        link->setContentSize({step, 40});
        link->setEnabled(page != current);
        links->add(link, {.at = at});
    }
}
