#pragma once

#include "Classes/Common/Amount.h"
#include "Classes/Common/Buttons.h"

// What lies over a chosen good: arrows for the amount, unless it is always one, and the button of the deal.
//     cell->add(DealShade::create(cell, {"shop/buy_arrow", "language/bt_buy"}, amount.value,
//                                 [this](int steps) { change(steps); }, [this] { buy(); }));
struct DealLook {
    const char *arrow, *button, *shade = "common/item_box";
};

class DealShade : public Node {
public:
    static DealShade* create(MenuItem* cell, DealLook look, int amount, std::function<void(int steps)> onStep,
                             std::function<void()> onDeal) {
        return make<DealShade>(cell, look, amount, std::move(onStep), std::move(onDeal));
    }
    bool init(MenuItem* cell, DealLook look, int amount, std::function<void(int steps)> onStep,
              std::function<void()> onDeal);
};
