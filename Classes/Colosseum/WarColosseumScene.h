#pragma once

#include "Classes/Colosseum/ColosseumPopup.h"
#include "Classes/Colosseum/WarDuelEnd.h"
#include "engine/scene/scene.h"

// A field of the realm war where players meet: by hiding at home, or on the enemy's land.
class WarColosseumScene : public Layer {
public:
    static Scene* createScene(const WarDuel& duel) { return Scene::of(make<WarColosseumScene>(duel)); }
    bool init(const WarDuel& duel);
};

// Waits there for an opponent, and fights. Every way out leads to the war's map.
class WarColosseumSoloFightLayer : public ColosseumPopup {
public:
    static WarColosseumSoloFightLayer* create(const WarDuel& duel, Dragon* dragon) {
        return make<WarColosseumSoloFightLayer>(duel, dragon);
    }
    bool init(const WarDuel& duel, Dragon* dragon);

private:
    Look getLook() const override;
    Paths getPaths() const override { return {"war/quick_war.php", "war/wait_war.php"}; }
    void addParams(Params& params) const override;
    void onMatch(const Reply& reply, Duel& duel, char side) override;
    void showResult(bool won, Dragon* rival) override;
    void goBack() override;
    void onLost() override;

    WarDuel war;
};

// What the duel has brought. A tap leads on.
class WarColosseumResultLayer : public Layer {
public:
    static WarColosseumResultLayer* create(const WarDuelEnd& end, std::function<void()> leave) {
        return make<WarColosseumResultLayer>(end, std::move(leave));
    }
    bool init(const WarDuelEnd& end, std::function<void()> leave);

private:
    void settle(const WarDuelEnd& end, std::function<void()> leave);
    void addCounters(const WarDuelEnd& end);
    void addWords(const WarDuelEnd& end);
};
