#pragma once

#include "Classes/Common/Popup.h"
#include "Classes/Model/Player/Guild.h"

// The guild has reached its present level. Then its members choose which blessing grows.
class GuildLevelupPopup : public Popup {
public:
    static GuildLevelupPopup* create(const Guild* guild = Guild::getInstance()) {
        return make<GuildLevelupPopup>(guild);
    }
    bool init(const Guild* guild);
};

// The guild's trophies.
class GuildTrophyLayer : public Popup {
public:
    static GuildTrophyLayer* create() { return make<GuildTrophyLayer>(); }
    bool init();
};
