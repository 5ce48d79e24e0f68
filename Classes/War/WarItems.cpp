#include "Classes/War/WarItems.h"

#include "Classes/Manager/Database.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Model/Item/ItemNo.h"
#include "Classes/Model/Item/Reward.h"
#include "Classes/Model/World/WarManager.h"
#include "Classes/Model/World/WarMissionManager.h"

#include <algorithm>

namespace WarItems {

static constexpr int lastDummy = 255;

Kind kindOf(const Item& item) {
    int no = item.getNo();
    if (no >= ItemNo::warFlag && no <= ItemNo::flagOfHope) return Kind::Flag;
    if (no > ItemNo::flagOfHope && no <= lastDummy) return Kind::Dummy;
    return item.getStatus() == "Bomb" ? Kind::Bomb : item.getStatus() == "Trap" ? Kind::Trap : Kind::Other;
}

Item::List getOwned() {
    Item::List all = Item::getUserItem(ItemType::War);
    for (const Ref<Item>& drink : Item::getMyDrinkItemList()) all.push_back(drink);
    if (Item* energy = Item::getMyEtcItem(ItemNo::energyDrink)) all.push_back(energy);
    return all;
}

bool isFree(int field) {
    const WarManager* war = WarManager::getInstance();
    auto place = static_cast<size_t>(field - 1);
    return place < WarManager::fields && !war->bombs[place] && !war->traps[place];
}

const char* refusal(const Item& item, bool isAtHome) {
    const WarManager* war = WarManager::getInstance();
    int no = item.getNo();
    Kind kind = kindOf(item);
    if (no == ItemNo::warFlag && war->ranking != 0) return "rankOneUseOnly";
    if ((no == ItemNo::flagOfCourage || no == ItemNo::flagOfHope) && war->ranking > 9)
        return "rankOneTenUseOnly";
    if (item.getTypeStr() == "WAR" && !isAtHome) return "cantUseEnemySide";
    if (item.getTypeStr() == "WAR2" && isAtHome) return "cantUseMySide";
    if (kind != Kind::Bomb && kind != Kind::Trap) return nullptr;
    for (int field = 1; field <= WarManager::fields; ++field)
        if (isFree(field)) return nullptr;
    return "itemCannotSetup";
}

bool replaces(const Item& item) {
    const WarManager* war = WarManager::getInstance();
    const WarManager::Realm& own = war->realm(war->warSide);
    return kindOf(item) == Kind::Flag && (item.getNo() == ItemNo::warFlag ? own.flag : own.bufFlag) > 0;
}

int flagPlace(const Item& item, int field, bool isAtHome) {
    bool isOwnField = item.getNo() == ItemNo::flagOfHope || (item.getNo() == ItemNo::warFlag && isAtHome);
    return field + (isOwnField ? WarManager::fields : 0);
}

bool spend(const Item& item) {
    constexpr int pointsOfWeapon = 10;
    Kind kind = kindOf(item);
    Reason reason("전쟁");
    db::Scope scope;
    if (!Reward{Reward::Item, item.getNo()}.pay()) return false;
    if ((kind == Kind::Bomb || kind == Kind::Trap) && !WarManager::updateWarPoint(pointsOfWeapon))
        return false;
    int mission = kind == Kind::Flag  ? WarMissionManager::Flags
                : kind == Kind::Dummy ? WarMissionManager::Dummies
                : kind == Kind::Bomb  ? WarMissionManager::Bombs
                                      : WarMissionManager::Traps;
    return WarMissionManager::updateMissionCountAtIdx(mission, 1) && scope.commit();
}

}  // namespace WarItems
