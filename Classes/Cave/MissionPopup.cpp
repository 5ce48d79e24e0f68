#include "Classes/Cave/MissionPopup.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/MissionRow.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Model/Player/UserStatus.h"
#include "engine/base/text.h"

#include <algorithm>

static const Window window{"MissionPopup", [] { return MissionPopup::create(); }};

static bool isComplete(const Quest& quest) { return quest.current >= quest.total; }

bool MissionPopup::init(const Quest::List* friends) {
    if (!setUp(2)) return false;
    isOwn = !friends;
    quests = friends ? *friends : Quest::getQuestList();
    list = setList(
        TableView::create(listSize(), {.count = [this] { return static_cast<int>(shown.size()); },
                                       .size = {0, 110},
                                       .cell = [this](Node* cell, int index) { addMission(cell, index); },
                                       .inset = inset}));
    nothing = add(emptyList("nothing"), {.at = listSize().middle()});
    auto tab = [](const char* picture) { return Tab::framed("mission/top", picture); };
    auto tabs = TabGroup::create({tab("mission/tab1"), tab("mission/tab2"), tab("mission/tab3")}, 110,
                                 [this](int filter) { filterMission(static_cast<Filter>(filter)); });
    add(tabs, {.at = onBand(width() / 2), .z = 1})->choose(All);
    return true;
}

void MissionPopup::filterMission(Filter filter) {
    shown.clear();
    for (auto& quest : quests)
        if (filter == All || isComplete(*quest) == (filter == Complete)) shown.push_back(quest);
    // What there is to take comes first.
    if (filter == Complete)
        std::stable_partition(shown.begin(), shown.end(), [](auto& quest) { return !quest->cleared; });
    nothing->setVisible(shown.empty());
    list->reload();
    list->toStart();
}

void MissionPopup::addMission(Node* cell, int index) {
    const Quest& quest = *shown[index];
    ::addMission(cell, {quest.title, quest.comment, quest.current, quest.total, quest.cleared},
                 reward(shown[index]));
}

Node* MissionPopup::reward(Ref<Quest> quest) {
    Node* box = missionPrize(quest->getRewardItemSprite(), quest->rewardCount);
    if (!isOwn || !isComplete(*quest) || quest->cleared) return box;
    MenuItem* take = button(
        "raidBtn3", [this, quest] { claim(*quest); }, ButtonColor::Style5);
    take->setContentSize({take->width() + 20, take->height()});
    take->setScale(std::min(1.0f, (box->width() + 4) / take->width()));
    box->add(Menu::of(take), {.at = {box->width() / 2, 17}, .z = 2});
    return box;
}

void MissionPopup::claim(Quest& quest) {
    if (!quest.receiveReward()) {
        notice("cardSelectError3");
        return;
    }
    Reason reason("동굴 미션 보상");
    (void)UserStatus::increaseTotalRankPoint(1000);
    list->reload();
    std::string message = text("questCompleteReward", "", quest.getRewardItemName(), quest.rewardCount);
    Alert::create(quest.title, message)->show(this);
}
