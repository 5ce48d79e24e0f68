#pragma once

#include "Classes/Common/MissionList.h"

struct WarMission;

// The missions of the war, and their rewards in war money to take.
class WarMissionPopup : public MissionList {
public:
    static WarMissionPopup* create() { return make<WarMissionPopup>(); }
    bool init();

private:
    void refresh();
    void claim(const WarMission& mission);
};
