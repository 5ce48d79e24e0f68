#pragma once

#include "Classes/Common/Fight/MonsterFigure.h"
#include "Classes/Common/Pictures/MonsterSpine.h"

// A giant made of pictures, with blows for one and for all. Some raise a shield, which then takes the blows.
class GiantFigure : public MonsterFigure {
public:
    struct Pictures {
        std::string shield;
        // The folders in the monster's own; empty: that itself. Who has a ground there strikes otherwise from
        // behind the shield.
        std::string poses = "", effects = "", ground = "";
    };
    static GiantFigure* create(const Monster& monster, FieldType field, Pictures pictures) {
        return make<GiantFigure>(monster, field, std::move(pictures));
    }
    bool init(const Monster& monster, FieldType field, Pictures pictures);

    void strike(Blow::Kind kind, double seconds) override;
    void raiseShield() override;

private:
    Pictures pictures;
    bool isShielded = false;
};

// A monster of moving bones: it has "wait", "groggy", "hit" and "att1" to "att5". Older ones have none, and
// are shown by their pictures.
class SpineFigure : public MonsterFigure {
public:
    static SpineFigure* create(const Monster& monster, bool isBoss = false) {
        return make<SpineFigure>(monster, isBoss);
    }
    bool init(const Monster& monster, bool isBoss);

    void strike(Blow::Kind kind, double seconds) override;
    void strike(int attack, int effect, double seconds);  // "att1", "effect/at2"
    void rest() override;
    void play(std::string_view name, bool loop = true);
    void setTired(bool on);  // it rests so from then on

protected:
    Node* silhouette() const override;
    Sprite* addEffect(const std::string& blow, float scale);

private:
    Ref<MonsterSpine> spine;
    bool isBoss = false, isTired = false;
};
