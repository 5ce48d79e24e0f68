#include "Classes/Common/Fight/GiantFigure.h"

#include "Classes/Model/World/Monster.h"
#include "engine/base/text.h"
#include "engine/draw/sprite.h"
#include "engine/scene/scene.h"

// --- of pictures -----------------------------------------------------------------------------------------

static std::string in(const std::string& folder, const std::string& name) {
    return folder.empty() ? name : folder + '/' + name;
}

bool GiantFigure::init(const Monster& monster, FieldType field, Pictures its) {
    pictures = std::move(its);
    if (pictures.ground.empty()) return MonsterFigure::init(monster, field, true);
    stand(monster, "monster/" + monster.getPhotoUrl() + "/" + in(pictures.ground, "bg"),
          in(pictures.poses, "1"));
    return true;
}

void GiantFigure::strike(Blow::Kind kind, double seconds) {
    int blow = kind == Blow::Triple ? 4 : kind == Blow::Double ? 3 : 2;
    std::string last = in(pictures.effects, "at5");
    if (blow == 2 && isShielded && !pictures.ground.empty())
        return show(in(pictures.ground, "5"), last, 2, seconds);
    show(in(pictures.poses, std::to_string(blow)), in(pictures.effects, format("at%d", blow)), 2, seconds);
    if (kind != Blow::Triple) return;
    Sprite* second = addBlow(last, 2);
    second->setOpacity(0);
    second->run(sequence(wait(seconds / 3), fadeIn(0), fadeOut(seconds * 2 / 3)));
}

void GiantFigure::raiseShield() {
    isShielded = true;
    Sprite* shield = waiting->add(picture(in(pictures.ground, pictures.shield)), {.z = 1});
    if (!pictures.ground.empty()) return;
    // It fills the view, however far away the giant is.
    float whole = 1 / getScale();
    shield->setScale(whole);
    shield->setPosition((Director::designSize.middle() + Point{0, 20} - getPosition()) * whole);
}

// --- of bones --------------------------------------------------------------------------------------------

bool SpineFigure::init(const Monster& monster, bool boss) {
    folder = "monster/" + monster.getPhotoUrl() + "/";
    isBoss = boss;
    setCascadeOpacity(true);
    waiting = add(Node::create());
    waiting->setCascade(true, true);
    spine = waiting->add(MonsterSpine::of(monster));
    if (!spine) waiting->add(picture(pose = "1"));
    rest();
    return true;
}

Node* SpineFigure::silhouette() const {
    if (!spine) return MonsterFigure::silhouette();
    MonsterSpine* shape = spine->copy();
    if (shape) shape->play(0, spine->playing(0), true);
    return shape;
}

void SpineFigure::strike(Blow::Kind kind, double seconds) {
    int attack = kind == Blow::Normal || kind == Blow::Critical ? 1 : isBoss && kind == Blow::Triple ? 3 : 2;
    strike(attack, attack + 1, seconds);
}

void SpineFigure::strike(int attack, int effect, double seconds) {
    if (!spine) return show("2", "at", 2, seconds);
    play(format("att%d", attack), false);
    striking = add(Node::create());
    addEffect(format("at%d", effect), 2)->run(fadeOut(seconds));
}

Sprite* SpineFigure::addEffect(const std::string& blow, float scale) {
    return addBlow(in("effect", blow), scale);
}

void SpineFigure::rest() {
    MonsterFigure::rest();
    play(isTired ? "groggy" : "wait");
}

void SpineFigure::play(std::string_view name, bool loop) {
    if (spine) spine->play(0, name, loop);
}

void SpineFigure::setTired(bool on) {
    isTired = on;
    rest();
}
