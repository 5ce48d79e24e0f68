#pragma once

#include "Classes/Common/ListWindow.h"
#include "Classes/Common/MissionRow.h"

// A window with missions, whose tabs show all of them, those that are complete, and those to do. Who derives
// from it sets them, anew after each change.
class MissionList : public ListWindow {
protected:
    struct Mission {
        MissionView view;
        std::function<Node*()> prize;
        std::function<void()> take = {};  // the reward; none where it isn't the player's own
    };
    enum class ToDo {
        Incomplete,   // in their order
        NearestFirst  // also those whose reward waits
    };
    bool setUp(int color, Tab (*tab)(const char* picture), ToDo toDo);
    void setMissions(std::vector<Mission> missions);

private:
    enum Filter { All, Complete, InProgress };
    bool isToDo(const MissionView& mission) const;
    void filterMission(Filter to);
    void addMission(Node* cell, int index);
    Node* reward(const Mission& mission);

    std::vector<Mission> missions;
    std::vector<size_t> shown;
    ToDo toDo{};
    Filter filter = All;
    TableView* list = nullptr;
    Node* nothing = nullptr;
};
