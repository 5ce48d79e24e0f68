#include "Classes/War/WarMissionPopup.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/WarRequest.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Model/World/WarMissionManager.h"
#include "engine/draw/sprite.h"

static const Window window{"WarMissionPopup", [] { return WarMissionPopup::create(); }};

bool WarMissionPopup::init() {
    auto tab = [](const char* picture) { return Tab::framed("war/war_mission_top", picture); };
    if (!setUp(1, tab, ToDo::NearestFirst)) return false;
    refresh();
    return true;
}

void WarMissionPopup::refresh() {
    std::vector<Mission> missions;
    for (const WarMission& one : WarMissionManager::getAllMission())
        missions.push_back({{one.title, one.comment, one.current, one.total, one.clear},
                            [count = one.itemCnt] {
                                return missionPrize(Sprite::frame("war/img_money_result"), count,
                                                    "war/war_mission_item_bg");
                            },
                            [this, one] { claim(one); }});
    setMissions(std::move(missions));
}

void WarMissionPopup::claim(const WarMission& mission) {
    if (!WarMissionManager::receiveReward(mission.index)) return notice("systemError");
    updateUserWarData(this);
    Alert::create(mission.title, text("questCompleteReward", "", text("warMoney"), mission.itemCnt))
        ->show(this);
    refresh();
}
