#pragma once

#include "Classes/Cave/FriendCave.h"
#include "Classes/Common/Buttons.h"

#include <optional>

// The cave, where the player looks after the dragons: whom a tap in the list chooses is the main dragon. From
// here all that was collected is looked at. Another player's cave is shown with the same layer, to be looked
// at only.
class CaveScene : public Layer {
public:
    // Of the player, or of whom the reply to "social/friend_detail.php" tells.
    static Scene* createScene(const Reply& detail = {});
    static CaveScene* create(const Reply& detail) { return make<CaveScene>(detail); }
    bool init(const Reply& detail);
    void onBackKey() override { onClickCloseBtn(); }

private:
    struct Way;
    void countVisit(const Reply& detail);
    void addWays();
    void addSlots();
    void exchangePortalItems();

    void reloadDragonInfo();
    void addName(const Dragon& dragon);
    void addValues();
    void addEquipment(const Dragon& dragon);
    void removeGem(int slot);
    void onClickCloseBtn();

    bool isOwn() const { return !host; }

    std::optional<FriendCave> host;
    Ref<Dragon> dragon;    // that is shown; null when there is none
    Node* info = nullptr;  // all that depends on it
    std::array<MenuItem*, 5> gemSlots{};
    bool leaving = false;
};
