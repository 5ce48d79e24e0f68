#include "Classes/Common/MissionList.h"

#include "Classes/Common/Widgets.h"

#include <algorithm>

static bool isComplete(const MissionView& mission) { return mission.current >= mission.total; }
static int progress(const MissionView& mission) {
    return mission.total > 0 ? mission.current * 100 / mission.total : 0;
}

bool MissionList::setUp(int color, Tab (*tab)(const char*), ToDo its) {
    if (!ListWindow::setUp(color)) return false;
    toDo = its;
    list = setList(
        TableView::create(listSize(), {.count = [this] { return static_cast<int>(shown.size()); },
                                       .size = {0, 110},
                                       .cell = [this](Node* cell, int index) { addMission(cell, index); },
                                       .inset = inset}));
    nothing = add(emptyList("nothing"), {.at = listSize().middle()});
    auto choose = [this](int to) {
        filterMission(static_cast<Filter>(to));
        list->toStart();
    };
    add(TabGroup::create({tab("mission/tab1"), tab("mission/tab2"), tab("mission/tab3")}, 110, choose),
        {.at = tabsAt(), .z = 1})
        ->choose(All);
    return true;
}

void MissionList::setMissions(std::vector<Mission> to) {
    missions = std::move(to);
    filterMission(filter);
}

bool MissionList::isToDo(const MissionView& mission) const {
    return toDo == ToDo::NearestFirst ? !mission.isCleared : !isComplete(mission);
}

void MissionList::filterMission(Filter to) {
    filter = to;
    shown.clear();
    auto fits = [this](const MissionView& mission) {
        return filter == All || (filter == Complete ? isComplete(mission) : isToDo(mission));
    };
    for (size_t i = 0; i < missions.size(); ++i)
        if (fits(missions[i].view)) shown.push_back(i);
    // What there is to take comes first.
    if (filter == Complete)
        std::stable_partition(shown.begin(), shown.end(),
                              [this](size_t i) { return !missions[i].view.isCleared; });
    if (filter == InProgress && toDo == ToDo::NearestFirst)
        std::ranges::stable_sort(shown, std::greater<>(),
                                 [this](size_t i) { return progress(missions[i].view); });
    nothing->setVisible(shown.empty());
    list->reload();
}

void MissionList::addMission(Node* cell, int index) {
    const Mission& mission = missions[shown[static_cast<size_t>(index)]];
    ::addMission(cell, mission.view, reward(mission), !isToDo(mission.view));
}

Node* MissionList::reward(const Mission& mission) {
    Node* box = mission.prize();
    if (!mission.take || !isComplete(mission.view) || mission.view.isCleared) return box;
    MenuItem* take = button("raidBtn3", mission.take, ButtonColor::Style5);
    take->setContentSize({take->width() + 20, take->height()});
    float scale = std::min(1.0f, (box->width() + 4) / take->width());
    take->setScale(scale);
    take->run(forever(scaleTo(0.2, 1.1f * scale), scaleTo(0.2, scale), wait(0.8)));
    box->add(Menu::of(take), {.at = {box->width() / 2, 17}, .z = 2});
    box->add(Sprite::frame("present/reward_effect2"),
             {.at = box->getContentSize().middle(), .z = -1, .scale = 0.75f})
        ->run(forever(rotateBy(20, 360)));
    if (Node* count = box->child(prizeCountTag)) count->setPosition({box->width() - 2, 38});
    return box;
}
