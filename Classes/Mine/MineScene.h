#pragma once

#include "Classes/Mine/MineFloor.h"
#include "engine/scene/layer.h"
#include "engine/ui/menu.h"
#include "engine/ui/tableview.h"

class FocusLayer;
class MineFloors;
class Scene;
class Sprite;

// The mine in the sky, for which guilds fight: a list of its floors, and three signs on a rope that lead
// along it. A tap goes down to a floor. The master of a guild marks the floors where its members meet.
class MineScene : public Layer {
public:
    static Scene* scene();
    bool init();

protected:
    void onEnter() override;

private:
    void addSigns();
    void addList();
    void tellStory();

    void reflesh();
    void refleshData(const Reply& reply);
    void moveFloorOffset(int floor, MenuItem* sign);

    void tapFloor(int index);
    void moveFloorAction(int floor);
    void floorInfo(int floor);
    void closeFloor();
    void showLobby(bool on);
    void topMenuBtnCallback();

    // --- where the guild meets
    void guildRallyBtn();
    void beginEditing();
    void mark(int floor);
    void saveRallyPoints();

    mine::Lobby lobby;
    size_t nextOwn = 0, nextRally = 0;  // that their signs lead to
    Ref<Sprite> background, rope, listBox;
    Ref<TableView> list;
    Ref<Menu> signs;
    Ref<MenuItem> rallySign, exit;
    WeakRef<MineFloors> openFloor;
    Ref<FocusLayer> editing;  // null when not
};
