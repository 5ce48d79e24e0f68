#include "Classes/Common/Items/CommonItemUsePopup.h"

#include "Classes/Common/Items/ItemShop.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Model/Dragon/DragonRun.h"
#include "Classes/Model/Item/Deals.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Item/ItemNo.h"
#include "Classes/Model/Item/ItemUse.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Model/World/WarManager.h"

static constexpr auto reasonOnMaps = "월드맵-던전맵-레오나맵-지하성채";

// An item of the player's goes for what it does.
static void use(int item, const char* why, const std::function<void()>& help) {
    Reason reason(why);
    auto gain = [&] { return help(), true; };
    if (!deals::spend(*Item::getItemByNo(item), gain)) notice("systemError");
}

bool CommonItemUsePopup::init(Dragon* toCheck) {
    dragon = toCheck;
    return setUp("", "");
}

bool CommonItemUsePopup::checkDragonStatus(bool isDungeonDragon, PlaceAtSeeStatus place, int energyNeeded) {
    if (needsFood(place, isDungeonDragon)) return true;
    (void)UserStatus::getInstance()->healthTimer();  // not every place shows it
    if (UserStatus::getHealth() <= energyNeeded) {
        offerEnergy(place);
        return true;
    }
    return !isDungeonDragon && needsCure(place);
}

bool CommonItemUsePopup::checkDragonStatusInSky(PlaceAtSeeStatus place) {
    return needsFood(place, false) || needsCure(place);
}

bool CommonItemUsePopup::needsFood(PlaceAtSeeStatus place, bool isDungeonDragon) {
    if (dragon && dragon->getFood() > 0) return false;
    if (dragon) offerFood(place, reasonOnMaps, isDungeonDragon);
    else setTitleText("", text("noDragon"));
    return true;
}

bool CommonItemUsePopup::needsCure(PlaceAtSeeStatus place) {
    if (!dragon->getStun()) return false;
    offerCure(place, reasonOnMaps);
    return true;
}

// --- what helps, or the way to the shop ---------------------------------------------------------------

void CommonItemUsePopup::offer(std::string_view message, std::function<void()> ifOk) {
    setTitleText("", message);
    auto accept = [this, ifOk = std::move(ifOk)] {
        hide();
        ifOk();
    };
    auto refuse = [this] { hide(); };
    setMenuItems(button("ok", accept), button("cancel", refuse, ButtonColor::Cancel));
}

void CommonItemUsePopup::offerFood(PlaceAtSeeStatus place, const char* reason, bool isDungeonDragon) {
    Item* food = Item::getUsableFoodForType(dragon->getTypeStr());
    if (!food)
        return offer(text("dragonIsHungry", dragon->getName()), [=] { openShop(place, UserNeeds::Food); });
    offer(text("giveDragonFood", food->getName()), [=, this, no = food->getNo()] {
        use(no, reason, [&] {
            if (isDungeonDragon) updateDDFood(mealOf(no));
            else dragon->updateDFood(mealOf(no));
        });
    });
}

void CommonItemUsePopup::offerEnergy(PlaceAtSeeStatus place) {
    if (Item::getMyEtcItem(ItemNo::energyDrink))
        return offer(text("giveDragonEnergyDrink"), [] {
            use(ItemNo::energyDrink, reasonOnMaps, [] {
                UserStatus::getInstance()->setHealth(UserStatus::fullHealth - UserStatus::getHealth());
            });
        });
    offer(text("notEnoughFatigue", dragon->getName()), [place] {
        if (place == PlaceAtSeeStatus::Warmap) Screens::open("WarShop");
        else openShop(place, UserNeeds::Energy);
    });
}

void CommonItemUsePopup::offerCure(PlaceAtSeeStatus place, const char* reason) {
    if (Item::getMyEtcItem(ItemNo::cure))
        return offer(text("giveDragonCure", dragon->getName()),
                     [=, this] { use(ItemNo::cure, reason, [this] { dragon->updateDStun(0); }); });
    bool isWar = WarManager::getInstance()->isFought();
    offer(text(isWar ? "dragonIsInjuredWar" : "dragonIsInjured", dragon->getName()),
          [place] { openShop(place, UserNeeds::Cure); });
}
