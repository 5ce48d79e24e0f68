#pragma once

#include "Classes/Colosseum/CapsuleWarField.h"
#include "Classes/Common/Popup.h"
#include "engine/ui/tableview.h"

// Replays a capsule war, up to ten duels at once, until a team is out. Who leaves before that finds it again.
class CapsuleWarFightResultLayer : public Popup {
public:
    static CapsuleWarFightResultLayer* create(const Reply& war, int room) {
        return make<CapsuleWarFightResultLayer>(war, room);
    }
    bool init(const Reply& war, int room);
    void hide() override;

private:
    struct Team {
        int full = 0, left = 0;  // of its life
        int standing = 0;
        Ref<ProgressBar> bar;
        Ref<Label> hp, count;
    };
    using Duel = std::shared_ptr<capsulewar::Duel>;  // what is still to come of it

    void initFullHp();
    void addTeam(Team& team, bool isRed);
    void addLog();
    void onBattleStart(double delay);
    void onBattleScene(const Duel& duel);
    void onBattleNext(const Duel& duel, const capsulewar::Blow& shown);
    void showSkillEffect(const CapsuleWarPlayer& striker, const CapsuleWarPlayer& struck, double delay);
    void showDamage(const capsulewar::Blow& blow, int striker, int struck, double delay);
    void showOut(const CapsuleWarPlayer& striker, const CapsuleWarPlayer& struck, double delay);
    void end();

    CapsuleWarPlayer& playerOf(bool isRed, int number);
    Team& teamOf(const CapsuleWarPlayer& player) { return player.isRed() ? red : blue; }

    int room = 0;
    capsulewar::Order order;
    Ref<CapsuleWarField> field;
    Team red, blue;
    std::vector<std::string> lines;
    Ref<TableView> log;
    bool isOver = false;
};
