#include "Classes/Common/GoodsShade.h"

#include "Classes/Common/Widgets.h"

bool GoodsShade::init(MenuItem* cell, GoodsLook look, int amount, std::function<void(int steps)> onStep,
                      std::function<void()> onTrade) {
    cell->setEnabled(false);
    Sprite* shade = add(shadeOf(look.shade), {.at = cell->getContentSize().middle()});
    Menu* buttons = shade->add(Menu::of(), {.at = {0, 0}});
    Point middle{cell->width() / 2, cell->height() * 0.42f};
    MenuItem* trade = buttons->add(MenuItemCustom::create(look.button, std::move(onTrade)), {.at = middle});
    for (int step : {-1, 1}) {
        if (!onStep) break;
        Point at = middle + Point{(trade->width() / 2 + 19) * static_cast<float>(step), 0};
        shade->add(Sprite::frame(look.arrow), {.at = at})->setFlip(step > 0, false);
        buttons->add(MenuItem::area({42, 108}, [=] { onStep(step); }), {.at = at});
    }
    shade->add(PictureLabel::create(std::to_string(amount), "fonts/shop_money.fnt"),
               {.at = middle + Point{0, trade->height() / 2}, .anchor = {0.5f, 0}});
    return true;
}
