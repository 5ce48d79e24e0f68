#pragma once

#include "Classes/Guild/GuildCommonLayer.h"
#include "Classes/Manager/Reply.h"
#include "Classes/Model/Player/Guild.h"

#include <array>

// What the guild's level brings its members: five blessings. A tap tells what one does.
class GuildBufLayer : public GuildCommonLayer {
public:
    static GuildBufLayer* create() { return make<GuildBufLayer>(); }
    bool init();

private:
    void parseBufData(const Reply& list);
    MenuItem* addBuf(int no, int level);
    void onClickBufIcon(Node* icon, int no, int level);

    Ref<Node> hint;
};

// The blessing that has grown with the guild's new level.
class GuildBufUpgradePopup : public Popup {
public:
    static GuildBufUpgradePopup* create(int guildLevel = Guild::getInstance()->level) {
        return make<GuildBufUpgradePopup>(guildLevel);
    }
    bool init(int guildLevel);
};
