#include "Classes/Common/Fight/MonsterFigure.h"

#include "Classes/Common/SmallActions.h"
#include "Classes/Manager/Random.h"
#include "Classes/Model/World/Monster.h"
#include "engine/base/text.h"
#include "engine/draw/clip.h"
#include "engine/draw/sprite.h"
#include "engine/scene/scene.h"

using enum FieldType;

static constexpr double flashTime = 0.08;
static constexpr int kraken = 46, hydra = 67, giant = 80;

// Dungeons have grounds for all their monsters, and some monsters share one. The first darkness floats there.
static std::string groundOf(const Monster& monster, FieldType field, bool isBoss) {
    static constexpr const char* dungeons[] = {"altar1_s", "tomb1_s", "tree1_s"};
    static constexpr struct { int monster, as; } shared[] = {{25, 1}, {29, 4}, {38, 8}, {39, 11}};
    int no = monster.getNo();
    if (isBetween(field, Altar, Tree) && !isBoss)
        return format("monster/%s.png", dungeons[static_cast<int>(field) - static_cast<int>(Altar)]);
    if (isBetween(field, UnderCastle, StoryUnderDungeon) && no != kraken && no != giant)
        return no == hydra ? "" : format("monster/castle%d_s.png", 1 + roll(5));
    for (auto& [which, as] : shared)
        if (which == no) return format("monster/%d/bg", as);
    return "monster/" + monster.getPhotoUrl() + "/bg";
}

bool MonsterFigure::init(const Monster& monster, FieldType field, bool boss) {
    isBoss = boss;
    strikesWide = !boss || field == Rainbow || isBetween(field, WarRainbow, Tree);
    hasManyStrikes = monster.getNo() == kraken || monster.getNo() == hydra;

    stand(monster, groundOf(monster, field, boss), "1");
    if (monster.getNo() == hydra) waiting->run(forever(moveBy(1.5, {0, -20}), moveBy(1.5, {0, 20})));
    return true;
}

void MonsterFigure::stand(const Monster& monster, const std::string& ground, const std::string& itsPose) {
    pose = itsPose;
    folder = "monster/" + monster.getPhotoUrl() + "/";
    setCascadeOpacity(true);
    if (!ground.empty()) add(ground.ends_with(".png") ? Sprite::file(ground) : Sprite::frame(ground));
    waiting = add(Node::create());
    waiting->setCascade(true, true);
    waiting->add(picture(pose));
}

Sprite* MonsterFigure::picture(const std::string& name) const { return Sprite::frame(folder + name); }

Node* MonsterFigure::silhouette() const { return picture(pose); }

// It flashes white, and then red.
void MonsterFigure::hurt(double delay, double seconds) {
    waiting->run(sequence(wait(delay), Shake::create(seconds, 10)));
    waiting->run(sequence(wait(delay), call([this] { flash(); }), wait(flashTime), tintTo(0.1, {200, 0, 0}),
                          tintTo(0.2, white)));
}

void MonsterFigure::flash() {
    MaskNode* mask = waiting->add(MaskNode::create(silhouette()), {.z = 1});
    mask->setAlphaThreshold(0.5f);
    mask->add(ColorLayer::create(white), {.at = Point{} - Director::designSize.middle()});
    mask->run(sequence(wait(flashTime), removeSelf()));
}

void MonsterFigure::strike(Blow::Kind kind, double seconds) {
    bool isCritical = kind == Blow::Critical;
    std::string pose = "2", blow = "at";
    if (isBoss && !isCritical) pose = "3", blow = "at3";
    else if (isBoss) blow = "at2";
    else if (hasManyStrikes) blow = format("at%d", 2 + roll(3));
    show(pose, blow, strikesWide ? 2 : 1, seconds);
}

void MonsterFigure::show(const std::string& pose, const std::string& blow, float scale, double seconds) {
    waiting->setVisible(false);
    striking = add(Node::create());
    striking->add(picture(pose));
    addBlow(blow, scale)->run(fadeOut(seconds));
}

Sprite* MonsterFigure::addBlow(const std::string& blow, float scale) {
    float whole = 1 / getScale();
    Point middle = (Director::designSize.middle() - getPosition()) * whole;
    return striking->add(picture(blow), {.at = middle, .scale = scale * whole});
}

void MonsterFigure::rest() {
    if (striking) striking->remove();
    striking = nullptr;
    waiting->setVisible(true);
}

void MonsterFigure::vanish() { run(fadeOut(0.5)); }
