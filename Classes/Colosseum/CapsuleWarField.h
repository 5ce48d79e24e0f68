#pragma once

#include "Classes/Colosseum/CapsuleWar.h"
#include "Classes/Common/Pictures/DragonPictures.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "engine/draw/label.h"
#include "engine/scene/layer.h"
#include "engine/ui/menu.h"
#include "engine/ui/progress.h"

// One of the twenty: the first ten are the red team.
struct CapsuleWarPlayer {
    int number = 0, userNo = 0;
    Ref<Dragon> dragon;  // its initial hit points are all that it has at first
    std::array<int, 5> buffs{};
    int eyePiece = 0;
    int damage = 0;  // that it has done
    bool isOut = false;

    bool isRed() const { return number < capsulewar::teamSize; }
};

// The panel that tells how strong a player's dragon is.
class CapsuleWarUserInfo : public Layer {
public:
    static CapsuleWarUserInfo* create(const CapsuleWarPlayer& player) {
        return make<CapsuleWarUserInfo>(player);
    }
    bool init(const CapsuleWarPlayer& player);
    void setHpBarAndLabel(int hp, int full, int added);

private:
    void addValues(Node* panel, Dragon& dragon);
    void addBuffs(Node* panel, const CapsuleWarPlayer& player);

    Ref<ProgressBar> bar;
    Ref<Label> label;
};

// Where a capsule war takes place: the dragons, and below them a plate for each player, which opens the
// panel.
class CapsuleWarField : public Layer {
public:
    // Who waits stands in one row; who fights faces the other team.
    enum Stance { Waiting, Fighting };
    static CapsuleWarField* create(Stance stance) { return make<CapsuleWarField>(stance); }
    bool init(Stance stance);

    // Adds those who are new.
    void showPlayers(const Reply& players);
    std::vector<CapsuleWarPlayer>& getPlayers() { return players; }
    int getOwn() const { return own; }  // the number of who plays here; -1: nobody

    // Only numbers of players that are there.
    DragonSpine* figureOf(int player) const { return places[index(player)].figure; }
    Point middleOf(int player) const;  // of its dragon
    void showHp(int player, int hp);
    void showOut(int player, double delay);

    static constexpr float ground = 140;  // the height of the panel with the plates

private:
    struct Place {
        Ref<MenuItem> plate;
        Ref<Label> name;
        Ref<ProgressBar> gauge;
        Ref<DragonSpine> figure;
        Ref<Node> arrow;
    };
    static size_t index(int player) { return static_cast<size_t>(player); }
    void addPlate(Place& place, const CapsuleWarPlayer& player);
    void addFigure(Place& place, const CapsuleWarPlayer& player);
    void onClickInfo(int player);

    Stance stance = Waiting;
    std::vector<CapsuleWarPlayer> players;
    std::vector<Place> places;
    int own = -1, shown = -1;  // whose panel is open
    Ref<Menu> plates;
    Ref<CapsuleWarUserInfo> info;
};
