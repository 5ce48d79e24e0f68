#pragma once

#include "Classes/Common/Popup.h"

// A window of the mine. Of its two buttons one goes on, and the other closes it.
class MinePopup : public Popup {
protected:
    void addChoice(const char* key, std::function<void()> onTap);
};

// Asks the master of a guild whether to mark anew where its members meet.
class GuildRallyPopup : public MinePopup {
public:
    static GuildRallyPopup* create(std::function<void()> then) {
        return make<GuildRallyPopup>(std::move(then));
    }
    bool init(std::function<void()> then);
};
