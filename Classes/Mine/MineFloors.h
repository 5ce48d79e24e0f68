#pragma once

#include "Classes/Mine/FloorInfoWindow.h"
#include "Classes/Mine/MineRaidLayer.h"
#include "engine/ui/tableview.h"

// One floor of the mine, over the lobby's ground: who has done most for it, or the giant that sits there, and
// beside it what the player can do. The server says what goes on here; it may have changed at each reply.
class MineFloors : public Layer {
public:
    static MineFloors* create(int floor, std::function<void()> onLost) {
        return make<MineFloors>(floor, std::move(onLost));
    }
    bool init(int floor, std::function<void()> onLost);  // onLost: there is nothing to show

protected:
    void onEnter() override;

private:
    void connectFloorInfo();
    void recieveFloorData(const Reply& reply);
    void createUI();
    void addRanking();
    void showRanking();
    void act();  // the window's button
    void fight();
    void onGiven(const Reply& reply);

    mine::FloorDetail floor;
    std::function<void()> onLost;
    Ref<TableView> ranking;
    Ref<Node> ownRow, nobody;
    Ref<FloorInfoWindow> info;
    Ref<MineRaidLayer> raid;
    bool isAway = false;  // in a fight
};
