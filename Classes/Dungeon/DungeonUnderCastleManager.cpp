#include "Classes/Dungeon/DungeonUnderCastleManager.h"

#include "Classes/Dungeon/RoomDraw.h"
#include "Classes/Manager/Database.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Dragon/DragonRun.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/UserStatus.h"

#include <algorithm>
#include <cmath>

DungeonUnderCastleManager* DungeonUnderCastleManager::getInstance() {
    static DungeonUnderCastleManager instance;
    return &instance;
}

DungeonUnderCastleManager::DungeonUnderCastleManager() {
    dragonHooks.isUnderCastle = [this] { return isInside; };
}

// A cleared floor is forgotten together with the victory: nobody clears it twice.
void DungeonUnderCastleManager::leaveRoom(Dragon& dragon, bool won, const std::function<void()>& take) {
    comesFromFight = true;
    clearedRooms = rooms;
    isLost = !won;
    if (won && ++stage % std::ssize(rooms) == 0) rooms = {};
    db::Scope scope;
    if (won && take) take();
    updateDungeonDragonStat(dragon);
    if (save()) (void)scope.commit();
}

void DungeonUnderCastleManager::load() {
    stage = bestLevel = 0;
    isLost = isContinued = false;
    rooms = {};
    (void)db::each("DungeonUnderCastleManager::load",
                   "SELECT STAGE, FIGHT_RESULT, CONTINUE, BEST_LEVEL, STAGE_BG1, STAGE_BG2, STAGE_BG3, "
                   "STAGE_BG4, REWARD_ITEM1, REWARD_ITEM2, REWARD_ITEM3, REWARD_ITEM4 FROM TB_DUNGEON_INFO",
                   [&](const db::Row& row) {
                       int column = row.read(0, stage, isLost, isContinued, bestLevel);
                       for (Room& room : rooms) column = row.read(column, room.kind);
                       for (Room& room : rooms) column = row.read(column, room.reward);
                   });
}

bool DungeonUnderCastleManager::save() const {
    const auto& [a, b, c, d] = rooms;
    return db::storeOnly(
        "DungeonUnderCastleManager::save",
        "INSERT INTO TB_DUNGEON_INFO (STAGE) SELECT 0 WHERE NOT EXISTS (SELECT 1 FROM TB_DUNGEON_INFO)",
        "UPDATE TB_DUNGEON_INFO SET STAGE = ?, FIGHT_RESULT = ?, CONTINUE = ?, BEST_LEVEL = ?, "
        "STAGE_BG1 = ?, STAGE_BG2 = ?, STAGE_BG3 = ?, STAGE_BG4 = ?, "
        "REWARD_ITEM1 = ?, REWARD_ITEM2 = ?, REWARD_ITEM3 = ?, REWARD_ITEM4 = ?",
        stage, isLost ? 1 : 0, isContinued ? 1 : 0, bestLevel, a.kind, b.kind, c.kind, d.kind, a.reward,
        b.reward, c.reward, d.reward);
}

// --- the run ----------------------------------------------------------------------------------------------

bool DungeonUnderCastleManager::begin() {
    Dragon* dragon = Dragon::getVisibleDragon();
    db::Scope scope;
    if (!dragon || !insertDungeonDragonStat(*dragon)) return false;
    Dragon::changeVisible();
    return scope.commit();
}

void DungeonUnderCastleManager::heal(int percent) {
    Dragon* dragon = selectDungeonDragonStat();
    if (!dragon) return;
    int whole = dragon->getHp() + dragon->getBonusHp();
    dragon->setHpRemain(std::min(dragon->getHpRemain() + whole * percent / 100, whole));
    updateDungeonDragonStat(*dragon);
}

void DungeonUnderCastleManager::drinkPotion() {
    Dragon* dragon = selectDungeonDragonStat();
    if (!dragon || Item::getMyDungeonItemCnt(roomdraw::potion) < 1 ||
        dragon->getHpRemain() >= dragon->getHp() + dragon->getBonusHp())
        return;
    db::Scope scope;
    Item::updateMyDungeonList(-1, roomdraw::potion);
    heal(10);
    (void)scope.commit();
}

bool DungeonUnderCastleManager::goOn() {
    if (UserStatus::getCash() < 1) return false;
    db::Scope scope;
    Dragon::updateDVisible(getDungeonDragonTag());
    deleteDungeonDragonStat();
    isLost = false;
    isContinued = true;
    if (UserStatus::updateCash(-1, "지하 성체 이어하기") && save() && begin() && scope.commit()) {
        isHelped = false;
        return true;
    }
    isLost = true;
    isContinued = false;
    return false;
}

std::optional<DungeonUnderCastleManager::Result> DungeonUnderCastleManager::finish() {
    Reason reason("지하성체");
    Result result{stage > bestLevel, stage + 1, static_cast<int>(std::pow(stage, 1.5) * 50)};
    DungeonUnderCastleManager before = *this;
    bestLevel = std::max(bestLevel, stage);
    stage = 0;
    isLost = isContinued = false;
    rooms = {};
    db::Scope scope;
    Dragon::updateDVisible(getDungeonDragonTag());
    deleteDungeonDragonStat();
    resetBuf();
    Item::removeMyDungeonItem(roomdraw::ticket);
    if (UserStatus::increaseTotalRankPoint(result.points) && save() && scope.commit()) return result;
    *this = before;
    return {};
}
