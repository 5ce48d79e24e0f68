#include "Classes/Common/Items/ItemShop.h"

#include "Classes/Common/Screens.h"

void openShop(PlaceAtSeeStatus from, UserNeeds needs, Transition transition) {
    Screens::open({"Shop", from, needs}, transition);
}
