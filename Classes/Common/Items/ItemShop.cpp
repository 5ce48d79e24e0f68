#include "Classes/Common/Items/ItemShop.h"

#include "Classes/Common/Screens.h"

void openShop(PlaceAtSeeStatus from, UserNeeds needs, Transition transition) {
    Screens::open({"Shop", 10 * static_cast<int>(from) + static_cast<int>(needs)}, transition);
}
