#pragma once

#include "Classes/Common/Alert.h"
#include "Classes/Common/Hub/Place.h"
#include "Classes/Model/Dragon/Dragon.h"

// Looks after a dragon before it goes somewhere: a hungry, tired or hurt one is offered what helps, or the
// way to the shop. One thing at a time; who shows the box asks again at the next try.
//     auto care = CommonItemUsePopup::create(Dragon::getVisibleDragon());
//     if (care->checkDragonStatus(false, PlaceAtSeeStatus::Tower, 2)) return care->show(this);
//     ... the dragon may go
class CommonItemUsePopup : public Alert {
public:
    static CommonItemUsePopup* create(Dragon* dragon) { return make<CommonItemUsePopup>(dragon); }
    bool init(Dragon* dragon);  // may be null

    // True: something is wrong, and the box says what. The dragon on its run under the castle eats what is in
    // the run's bag, and is never hurt. More energy is needed than `energyNeeded`.
    bool checkDragonStatus(bool isDungeonDragon, PlaceAtSeeStatus place, int energyNeeded);
    bool checkDragonStatusInSky(PlaceAtSeeStatus place);  // where no energy is needed

    // One of them, whatever else is wrong: the status bar's warnings. The reason is the movement log's.
    void offerFood(PlaceAtSeeStatus place, const char* reason, bool isDungeonDragon = false);
    void offerCure(PlaceAtSeeStatus place, const char* reason);

private:
    bool needsFood(PlaceAtSeeStatus place, bool isDungeonDragon);  // or there is no dragon
    bool needsCure(PlaceAtSeeStatus place);
    void offerEnergy(PlaceAtSeeStatus place);
    void offer(std::string_view message, std::function<void()> ifOk);

    Ref<Dragon> dragon;
};
