#pragma once

#include "engine/scene/node.h"

#include <string>

// A mission in a list: what to do, how far it is, and what it brings.
struct MissionView {
    std::string title, comment;
    int current, total;
    bool isCleared;  // the player has its reward
};
void addMission(Node* cell, const MissionView& mission, Node* prize, bool isDark);

// A box with the reward and its number.
constexpr int prizeCountTag = 1;
Node* missionPrize(Node* picture, int count, const char* frame = "mission/item_bg");
