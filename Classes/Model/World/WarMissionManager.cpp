#include "Classes/Model/World/WarMissionManager.h"

#include "Classes/Manager/CSVManager.h"
#include "Classes/Model/World/Catalogue.h"
#include "Classes/Model/World/WarManager.h"
#include "engine/base/text.h"

#include <algorithm>

bool WarMissionManager::updateMissionDataSet(const Reply& rows) {
    static const CatalogueTable table("TB_WAR_MISSION", {{"mission_no", CatalogueTable::Number, "MISSION_NO"},
                                                         {"total"},
                                                         {"type"},
                                                         {"item_no"},
                                                         {"item_cnt"}});
    return table.store("WarMissionManager::updateMissionDataSet", rows);
}

bool WarMissionManager::deleteUserWarMission() {
    return db::exec("WarMissionManager::deleteUserWarMission", "DELETE FROM TB_WAR_USER_MISSION");
}

static WarMission readMission(const db::Row& row) {
    int no = 0, current = 0;
    WarMission mission{};
    row.read(0, no, mission.total, current, mission.clear, mission.itemCnt);
    mission.index = no - 1;
    mission.current = std::min(current, mission.total);
    mission.title = text(format("war_mission_title_%d", no));
    std::string comment = format("war_mission_comment_%d", no);
    mission.comment =
        mission.index == WarMissionManager::LuckyField
            ? text(comment, text(WarManager::nameOf(WarManager::getInstance()->luckyField())), mission.total)
            : text(comment, mission.total);
    return mission;
}

std::vector<WarMission> WarMissionManager::getAllMission() {
    return db::list("WarMissionManager::getAllMission",
                    "SELECT mission_no, total, ifnull(current, 0), ifnull(clear, 0) = 1, item_cnt FROM "
                    "TB_WAR_MISSION LEFT JOIN TB_WAR_USER_MISSION USING (mission_no)",
                    readMission);
}

bool WarMissionManager::updateMissionCountAtIdx(int index, int more) {
    const db::Op op = "WarMissionManager::updateMissionCountAtIdx";
    db::Scope scope;
    return db::exec(op, "INSERT OR IGNORE INTO TB_WAR_USER_MISSION (mission_no) VALUES (?)", index + 1) &&
           db::exec(op, "UPDATE TB_WAR_USER_MISSION SET current = current + ? WHERE mission_no = ?", more,
                    index + 1) &&
           scope.commit();
}

bool WarMissionManager::receiveReward(int index) {
    const db::Op op = "WarMissionManager::receiveReward";
    db::Scope scope;
    int reward = db::value(op,
                           "SELECT item_cnt FROM TB_WAR_MISSION JOIN TB_WAR_USER_MISSION USING (mission_no) "
                           "WHERE mission_no = ? AND current >= total AND clear = 0",
                           -1, index + 1);
    if (reward < 0 || !WarManager::updateWarMoney(reward)) return false;
    bool isStored =
        index == Drinks
            ? db::exec(op, "DELETE FROM TB_WAR_USER_MISSION WHERE mission_no = ?", index + 1)
            : db::exec(op, "UPDATE TB_WAR_USER_MISSION SET clear = 1 WHERE mission_no = ?", index + 1);
    return isStored && scope.commit();
}
