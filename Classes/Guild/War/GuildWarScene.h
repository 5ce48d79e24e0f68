#pragma once

#include "Classes/Common/Fight/SquadFight.h"
#include "Classes/Common/Fight/TeamPicker.h"
#include "Classes/Guild/War/Guardian.h"

// Five of the player's dragons against another guild's guardian:
//     TeamPicker -> setPlayer -> requestData -> blows -> reward, or the lobby
class GuildWarScene : public SquadFight {
public:
    static Scene* createScene(const WarGuild& enemy) { return sceneOf<GuildWarScene>(enemy); }
    bool init(const WarGuild& enemy);

    static constexpr int price = 6;  // of a fight, in the guild's rubies
    // Asks again for a fight whose answer was lost, and tells how it has ended; `otherwise` follows when no
    // answer comes now either. False: there is none.
    static bool resumeFight(Node* lobby, std::function<void()> otherwise);

    void setMonsterInfo() override;
    void showFightWin() override;
    void showFightLose() override;

protected:
    const Dragon* memberAt(size_t place) const override;
    void showLosses(const SquadBlow& blow) override;
    void openMap() override;

private:
    struct Member {
        Ref<TeamCard> card;
        int full = 0;  // hit points, with all that it wears
    };
    void chooseTeam();
    void setPlayer(const TeamPicker::Cards& cards);
    void requestData();
    void parseData(const Reply& reply);

    WarGuild enemy;
    Ref<TeamPicker> picker;
    std::vector<Member> team;
    Reply result;  // with what the fight brings
};

// What a beaten guardian leaves: something for the guild, and an egg for who has beaten it.
class GuildWarRewardPopup : public Popup {
public:
    static GuildWarRewardPopup* create(const Reply& fight) { return make<GuildWarRewardPopup>(fight); }
    bool init(const Reply& fight);
};
