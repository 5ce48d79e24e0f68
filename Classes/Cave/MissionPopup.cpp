#include "Classes/Cave/MissionPopup.h"

#include "Classes/Common/Alert.h"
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

static void darken(Node* box) {
    box->setCascade(true, true);
    box->setColor({165, 165, 165});
}

void MissionPopup::addMission(Node* cell, int index) {
    constexpr float left = 37, middle = 55;
    const Quest& quest = *shown[index];
    Node* box = cell->add(Sprite::frame("mission/txt_box"), {.at = {left, middle}, .anchor = {0, 0.5f}});
    float center = box->width() / 2, room = box->width() - 40;
    box->add(fitted(quest.title, {.size = 24, .bold = true, .color = {45, 110, 125}}, room),
             {.at = {center, 78}});
    box->add(fitted(quest.comment, {.size = 16, .bold = true, .color = {45, 10, 0}}, room),
             {.at = {center, 48}});
    box->add(gauge("mission/bar_bg", "mission/bar", quest.current, quest.total), {.at = {center, 22}});
    // Beside the box, not in it: the number stays bright when the box is darkened.
    cell->add(
        Label::create(format("%d/%d", quest.current, quest.total), {.size = 16, .bold = true, .outline = 1}),
        {.at = {left + center, middle - box->height() / 2 + 22}, .z = 1});
    Node* prize =
        cell->add(reward(shown[index]), {.at = {cell->width() - left, middle}, .anchor = {1, 0.5f}});
    if (isComplete(quest)) darken(box);
    if (!quest.cleared) return;
    darken(prize);
    cell->add(Sprite::frame("mission/txt_clear"), {.at = {left + 60, middle}, .z = 2});
}

Node* MissionPopup::reward(Ref<Quest> quest) {
    Node* box = Sprite::frame("mission/item_bg");
    Point middle = box->getContentSize().middle();
    box->add(quest->getRewardItemSprite(), {.at = middle, .scale = 0.8f});
    Node* plate = box->add(Sprite::frame("common/item_number"),
                           {.at = {box->width() - 2, 2}, .anchor = {1, 0}, .scale = 0.8f});
    plate->add(Label::create(format("x%d", quest->rewardCount), {.size = 18, .bold = true}),
               {.at = {plate->width() - 12, plate->height() / 2}, .anchor = {1, 0.5f}});
    if (!isOwn || !isComplete(*quest) || quest->cleared) return box;
    MenuItem* take = button(
        "raidBtn3", [this, quest] { claim(*quest); }, ButtonColor::Style5);
    take->setContentSize({take->width() + 20, take->height()});
    take->setScale(std::min(1.0f, (box->width() + 4) / take->width()));
    box->add(Menu::of(take), {.at = {middle.x, 17}, .z = 2});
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
