#pragma once

#include "Classes/Common/Popup.h"
#include "Classes/Guild/War/Guardian.h"

// Chooses the monster that guards the guild, once and for all.
class GuildWarSelectGuardianPopup : public Popup {
public:
    static GuildWarSelectGuardianPopup* create(std::function<void()> chosen) {
        return make<GuildWarSelectGuardianPopup>(std::move(chosen));
    }
    bool init(std::function<void()> chosen);

private:
    void addGuardian(int choice);
    void choose(int choice);

    std::function<void()> chosen;
};

// A guild's guardian. The own one can be raised, that of another guild attacked.
class GuildWarGuardianInfoPopup : public Popup {
public:
    static GuildWarGuardianInfoPopup* create(const WarGuild& guild, std::function<void()> raised = {}) {
        return make<GuildWarGuardianInfoPopup>(guild, std::move(raised));
    }
    bool init(const WarGuild& guild, std::function<void()> raised);

private:
    enum Upgrade { Level = 1, Grade };

    void addClock(Node* panel);
    void addUpgrades(Node* stats);
    void onClickAttackBtn();
    void onClickUpgradeBtn(Upgrade what);
    void upgrade(Upgrade what);

    WarGuild guild;
    std::function<void()> raised;
};

// What a guardian has gained.
class GuildWarUpgradePopup : public Popup {
public:
    static GuildWarUpgradePopup* create(const Reply& reply, std::function<void()> closed) {
        return make<GuildWarUpgradePopup>(reply, std::move(closed));
    }
    bool init(const Reply& reply, std::function<void()> closed);
};
