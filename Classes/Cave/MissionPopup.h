#pragma once

#include "Classes/Common/MissionList.h"
#include "Classes/Model/Player/Quest.h"

// The cave's missions, how far the player is with each, and their rewards to take.
class MissionPopup : public MissionList {
public:
    static MissionPopup* create(const Quest::List* friends = nullptr) { return make<MissionPopup>(friends); }
    bool init(const Quest::List* friends);

private:
    void refresh();
    void claim(Quest& quest);

    Quest::List quests;
    bool isOwn = true;
};
