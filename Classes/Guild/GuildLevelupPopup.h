#pragma once

#include "Classes/Common/Popup.h"

// The guild has reached its present level. Then its members choose which blessing grows.
class GuildLevelupPopup : public Popup {
public:
    static GuildLevelupPopup* create() { return make<GuildLevelupPopup>(); }
    bool init();
};

// The guild's trophies.
class GuildTrophyLayer : public Popup {
public:
    static GuildTrophyLayer* create() { return make<GuildTrophyLayer>(); }
    bool init();
};
