#pragma once

#include "Classes/Model/Fight/FightField.h"
#include "Classes/Model/Fight/FightRules.h"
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
    virtual void strike(Blow::Kind kind, double seconds);  // until it rests
    virtual void rest();
    virtual void vanish();
    virtual void raiseShield() {}  // those that have one

protected:
    Sprite* picture(const std::string& name) const;
    virtual Node* silhouette() const;  // another figure of its shape
    void stand(const Monster& monster, const std::string& ground, const std::string& pose);
    void show(const std::string& pose, const std::string& blow, float scale, double seconds);
    // As large in the view, however small the figure is.
    Sprite* addBlow(const std::string& blow, float scale);

    std::string folder, pose;  // of its pictures; the one in which it waits
    Ref<Node> waiting, striking;

private:
    void flash();

    bool isBoss = false, strikesWide = false, hasManyStrikes = false;
};
