#pragma once

#include "Classes/Common/ListWindow.h"
#include "Classes/Model/Player/Quest.h"

// The cave's missions, how far the player is with each, and their rewards to take.
class MissionPopup : public ListWindow {
public:
    static MissionPopup* create(const Quest::List* friends = nullptr) { return make<MissionPopup>(friends); }
    bool init(const Quest::List* friends);

private:
    enum Filter { All, Complete, InProgress };
    void filterMission(Filter filter);
    void addMission(Node* cell, int index);
    Node* reward(Ref<Quest> quest);
    void claim(Quest& quest);

    Quest::List quests, shown;
    bool isOwn = true;
    TableView* list = nullptr;
    Node* nothing = nullptr;
};
