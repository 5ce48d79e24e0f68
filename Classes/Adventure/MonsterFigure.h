#pragma once

#include "Classes/Adventure/FightField.h"
#include "engine/scene/node.h"

#include <string>

class Monster;
class Sprite;

// A monster on its ground: it waits, is hurt, and strikes. Fights whose monsters move otherwise replace it.
class MonsterFigure : public Node {
public:
    static MonsterFigure* create(const Monster& monster, FieldType field, bool isBoss) {
        return make<MonsterFigure>(monster, field, isBoss);
    }
    bool init(const Monster& monster, FieldType field, bool isBoss);

    virtual void hurt(double delay, double seconds);
    virtual void strike(bool isCritical, double seconds);  // until it rests
    virtual void rest();
    virtual void vanish();

private:
    Sprite* picture(const std::string& name) const;

    std::string folder;
    bool isBoss = false, strikesWide = false, hasManyStrikes = false;
    Ref<Node> waiting, striking;
};
