#include "Classes/Dungeon/DungeonUnderCastleManager.h"

#include "Classes/Manager/Database.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/World/FightHooks.h"

#include <algorithm>

DungeonUnderCastleManager* DungeonUnderCastleManager::getInstance() {
    static DungeonUnderCastleManager instance;
    return &instance;
}

DungeonUnderCastleManager::DungeonUnderCastleManager() {
    dragonHooks.isUnderCastle = [this] { return isInside; };
    fightHooks.enterCastleRoom = [this] {
        const Room& room = rooms[getRoom()];
        return FightHooks::CastleRoom{static_cast<int>(getRoom()), stage + 1, room.kind == Room::Boss,
                                      room.reward};
    };
    fightHooks.leaveCastleRoom = [this](Dragon& dragon, bool won) { leaveRoom(dragon, won); };
    fightHooks.stunnedInCastle = [this] { isHelped = true; };
}

// A cleared floor is forgotten together with the victory: nobody clears it twice.
void DungeonUnderCastleManager::leaveRoom(Dragon& dragon, bool won) {
    comesFromFight = true;
    clearedRooms = rooms;
    isLost = !won;
    if (won && ++stage % std::ssize(rooms) == 0) rooms = {};
    db::Scope scope;
    dragon.updateDungeonDragonStat();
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

bool DungeonUnderCastleManager::end() {
    bestLevel = std::max(bestLevel, stage);
    stage = 0;
    isLost = isContinued = comesFromFight = false;
    rooms = {};
    return save();
}
