#pragma once

#include "Classes/Common/Popup.h"

struct Dungeon;
class Menu;

// The door of a dungeon: who waits behind it, what can be had there, and the way in.
class UnderPopup : public Popup {
public:
    static UnderPopup* createFor(const Dungeon& dungeon);  // the run below the castle has a window of its own
    static UnderPopup* create(const Dungeon& dungeon) { return make<UnderPopup>(dungeon); }
    bool init(const Dungeon& dungeon);

protected:
    void explain(const std::string& label);
    virtual void onClickExploreBtn();

    const Dungeon* dungeon = nullptr;
    Ref<Node> panel;
    Menu* buttons = nullptr;
};

// Shows how deep the player has been, and who was deeper.
class CastleDungeonPopup : public UnderPopup {
public:
    static CastleDungeonPopup* create(const Dungeon& dungeon) { return make<CastleDungeonPopup>(dungeon); }
    bool init(const Dungeon& dungeon);

protected:
    void onClickExploreBtn() override;

private:
    void onClickExplainTab();
    void onClickRankingTab();
};

// The first darkness waits behind a portal, which a stone or a diamond opens.
class PortalPopup : public UnderPopup {
public:
    static PortalPopup* create(const Dungeon& dungeon) { return make<PortalPopup>(dungeon); }

protected:
    void onClickExploreBtn() override;
};
