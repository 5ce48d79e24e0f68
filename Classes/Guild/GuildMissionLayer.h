#pragma once

#include "Classes/Guild/GuildCommonLayer.h"
#include "Classes/Manager/Reply.h"

#include <array>

// The guild's missions, one of each kind at a time. The device counts them; each look at them tells the
// server how far they are. After one there is a wait for the next.
class GuildMissionLayer : public GuildCommonLayer {
public:
    enum Kind { Collect, Adventure, Dungeon, Raid };
    static constexpr std::array letters{"I", "A", "M", "R"};  // of the kinds, for the server

    // What the last mission has brought to the guild.
    enum News { Nothing, NewLevel, NewLevelAndMessage };

    static GuildMissionLayer* create() { return make<GuildMissionLayer>(); }
    bool init();
    void requestMissionData(News news = Nothing, const std::string& message = "");

private:
    struct Slot {
        int64_t end = 0;  // of the wait
        bool isCleared = false, isAbandoned = false;
        bool isOpen() const { return !isAbandoned && !end; }
    };
    void initMission(const Reply& reply);
    void tell(News news, const std::string& message);
    void showSlots();
    MenuItem* createSlot(Kind kind);
    void addWait(Node* item, Kind kind);
    void refresh(Kind kind);
    void onClickMission(Kind kind);
    void openMission(Kind kind);
    void shortenWait(Kind kind);

    std::array<Slot, 4> slots;
    Node* shown = nullptr;
};
