#pragma once

#include "Classes/Common/Amount.h"
#include "Classes/Common/Buttons.h"

// What lies over a chosen good: arrows for the amount, unless it is always one, and the button that buys or
// sells.
//     cell->add(GoodsShade::create(cell, {"shop/buy_arrow", "language/bt_buy"}, amount.value,
//                                 [this](int steps) { change(steps); }, [this] { buy(); }));
struct GoodsLook {
    const char *arrow, *button, *shade = "common/item_box";
};

class GoodsShade : public Node {
public:
    static GoodsShade* create(MenuItem* cell, GoodsLook look, int amount,
                              std::function<void(int steps)> onStep, std::function<void()> onTrade) {
        return make<GoodsShade>(cell, look, amount, std::move(onStep), std::move(onTrade));
    }
    bool init(MenuItem* cell, GoodsLook look, int amount, std::function<void(int steps)> onStep,
              std::function<void()> onTrade);
};
