#include "Classes/Cave/MissionPopup.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Items/PrizePopup.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Model/Player/UserStatus.h"

static const Window window{"MissionPopup", [] { return MissionPopup::create(); }};

bool MissionPopup::init(const Quest::List* friends) {
    auto tab = [](const char* picture) { return Tab::framed("mission/top", picture); };
    if (!setUp(2, tab, ToDo::Incomplete)) return false;
    isOwn = !friends;
    quests = friends ? *friends : Quest::getQuestList();
    refresh();
    return true;
}

static Sprite* getRewardItemSprite(const Quest& quest) {
    const std::string& picture = quest.rewardPicture;
    return Sprite::frame(picture.empty() ? "mission/mission_item" : "item/medium/" + picture);
}

void MissionPopup::refresh() {
    std::vector<Mission> missions;
    for (const Ref<Quest>& quest : quests) {
        Mission mission{{quest->title, quest->comment, quest->current, quest->total, quest->cleared},
                        [quest] { return missionPrize(getRewardItemSprite(*quest), quest->rewardCount); }};
        if (isOwn) mission.take = [this, quest] { claim(*quest); };
        missions.push_back(std::move(mission));
    }
    setMissions(std::move(missions));
}

void MissionPopup::claim(Quest& quest) {
    if (!quest.receiveReward()) {
        notice("cardSelectError3");
        return;
    }
    Reason reason("동굴 미션 보상");
    (void)UserStatus::increaseTotalRankPoint(1000);
    std::string message = text("questCompleteReward", "", quest.getRewardItemName(), quest.rewardCount);
    PrizePopup::create(PrizePopup::title(quest.title), {quest.getReward()}, message)->show(this);
    refresh();
}
