#include "Classes/Model/World/WarMissionManager.h"

#include "Classes/Model/World/Catalogue.h"

bool WarMissionManager::updateMissionDataSet(const Reply& rows) {
    static const CatalogueTable table("TB_WAR_MISSION", {{"mission_no", CatalogueTable::Number, "MISSION_NO"},
                                                         {"total"},
                                                         {"type"},
                                                         {"item_no"},
                                                         {"item_cnt"}});
    return table.store("WarMissionManager::updateMissionDataSet", rows);
}
