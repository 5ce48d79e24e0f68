#include "Classes/Tower/TowerManager.h"

#include "Classes/Manager/Database.h"
#include "Classes/Manager/Random.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Item/ItemNo.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Model/World/Monster.h"

#include <algorithm>
#include <array>

static constexpr int knightMaster = 136, chainedBear = 159, crazedBear = 140;
// Who helps whom.
static constexpr struct {
    int knight, priest;
} pairs[] = {{146, 137}, {147, 151}, {148, 152}, {149, 153}, {150, 154}};

TowerManager* TowerManager::getInstance() {
    static auto* only = new TowerManager;
    return only;
}

void TowerManager::removeTowerManager() { *getInstance() = {}; }

void TowerManager::hear(const Reply& state) {
    beaten.clear();
    for (Reply number : state["mNos"]) beaten.insert(number.asInteger());
    skulls = knights = 0;
    for (auto [knight, priest] : pairs) knights += isAlive(knight), skulls += isAlive(priest);
    clearedLevel = std::clamp(state.integer("cLevel"), 0, floors);
    resetTime = state.big("resetTime");
    now = state.big("now");
    thirdDefeats = state.integer("f3kills");
    fourthDefeats = state.integer("f4kills");
}

bool TowerManager::buyGhostWater() {
    constexpr const char* reason = "유령수 구매";
    db::Scope scope;
    return UserStatus::updateCash(-waterPrice, reason) &&
           Item::updateUserItemByNo(ItemNo::ghostWater, 5, reason) && scope.commit();
}

// --- who waits --------------------------------------------------------------------------------------------

void TowerManager::setFloorDict(int toFloor) {
    floor = std::clamp(toFloor, 1, floors);
    static const std::vector<int> all[] = {{135},
                                           {knightMaster, 137, 146, 147, 148, 149, 150, 151, 152, 153, 154},
                                           {138, 155, 156, 157, 158},
                                           {chainedBear},
                                           {141}};
    std::vector<int> left = all[floor - 1];
    std::erase_if(left, [this](int who) { return !isAlive(who); });
    monster = pick(left.empty() ? all[floor - 1] : left);
    isSplashed = false;
}

FieldType TowerManager::field() const {
    return static_cast<FieldType>(static_cast<int>(FieldType::Tower1) + floor - 1);
}

bool TowerManager::isPriest() const {
    return std::ranges::any_of(pairs, [this](auto& pair) { return pair.priest == monster; });
}

bool TowerManager::canBeSplashed() const {
    return !isSplashed && (isPriest() || monster == chainedBear) && Item::getMyTowerItem(ItemNo::ghostWater);
}

// A crazed bear is another monster, also for the server.
void TowerManager::splash() {
    isSplashed = true;
    if (monster == chainedBear) monster = crazedBear;
}

void TowerManager::setMonsterStat(Monster& who) const {
    int all = 100, att = 100, def = 100;  // percent
    auto pair = std::ranges::find(pairs, monster, [](auto& of) { return of.knight; });
    if (monster == knightMaster) all += 50 * knights;
    else if (isPriest()) all = isSplashed ? 100 : 300;
    else if (pair != std::end(pairs)) all = isAlive(pair->priest) ? 200 : 100;
    else if (monster == chainedBear) att = 150, def = 75;
    who.setHp(who.getHp() * all / 100);
    who.setInitialHp(who.getHp());
    who.setAtt(who.getAtt() * all / 100 * att / 100);
    who.setDef(who.getDef() * all / 100 * def / 100);
    who.setLevel(cobraLevel);
}

// --- what victories bring ---------------------------------------------------------------------------------

std::string spellOf(int wizard) {
    static constexpr struct {
        int wizard;
        const char* spell;
    } spells[] = {{155, "O"}, {156, "Y"}, {157, "G"}, {158, "B"}};
    auto found = std::ranges::find(spells, wizard, [](auto& of) { return of.wizard; });
    return found == std::end(spells) ? "R" : found->spell;
}

bool putSpell(Dragon& dragon, const std::string& spell) {
    constexpr const char* none = "N";
    int slot = dragon.getMagic(1) == none ? 1 : 2;
    if (dragon.getMagic(slot) != none || dragon.getMagic(1) == spell) return false;
    if (!dragon.isLent()) dragon.updateBlackMagic(slot, spell);
    return true;
}

bool driveCrazy(Dragon& dragon) {
    if (dragon.getCrazy()) return false;
    if (!dragon.isLent()) dragon.updateCrazy(1);
    return true;
}
