#include "Classes/Common/Pictures/DragonPictures.h"

#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Dragon/DragonFolds.h"
#include "Classes/Model/Dragon/DragonGrowth.h"
#include "engine/base/text.h"
#include "engine/draw/label.h"

#include <algorithm>
#include <cmath>

// --- which pictures -----------------------------------------------------------------------------------

// Stronger ones of the arena have their own numbers, and the effects of the plain ones.
static int plain(int no) { return no > 2000 ? no - 2000 : no > 1000 ? no - 1000 : no; }

std::string getEggPicture(int no) {
    const Dragon* dragon = Dragon::getDragon(no);
    return dragon ? format("dragon/%d/profile/1", getSpriteNo(*dragon)) : "item/medium/0";
}

int getSpriteNo(const Dragon& dragon) { return pictureOf(dragon.getNo()); }

std::string getEffectUrl(const Dragon& dragon) {
    return dragon.getNo() == 0 ? "" : format("dragon/%d/effect", pictureOf(plain(dragon.getNo())));
}

int getSpriteStep(const Dragon& dragon) {
    if (dragon.getCapsule() > 0) return dragon.getCapsule() == 2 ? 6 : 5;
    return dragon.getLevel() >= 20 ? 4 : dragon.getLevel() >= 10 ? 3 : 2;
}

static Point forStep(const Species::Offsets& of, int step) {
    const Point* points[] = {&of.child1, &of.child2, &of.adult, &of.capsule, &of.capsule2};
    return *points[step - 2];
}

Point getSpritePadding(const Dragon& dragon) {
    return dragon.getLevel() > 0 ? forStep(dragon.getSpecies().padding, getSpriteStep(dragon)) : Point();
}
Point getSpriteTeamPadding(const Dragon& dragon) {
    return dragon.getLevel() > 0 ? forStep(dragon.getSpecies().teamPadding, getSpriteStep(dragon)) : Point();
}
Point getSpritePaddingColosseum(const Dragon& dragon) {
    const Species& species = dragon.getSpecies();
    return dragon.getCapsule() == 2 ? species.colosseumCapsule2Padding
         : dragon.getCapsule() == 1 ? species.colosseumCapsulePadding
                                    : species.colosseumPadding;
}

// --- the figure ---------------------------------------------------------------------------------------

void DragonSpine::animateWait() {
    if (!hurt || !play(0, "hurt", true)) play(0, skin ? "acc" : "wait", true);
}

void DragonSpine::animateAttack() {
    play(0, skin ? "acc_att" : "att", true);
    cancel(waiting);
    waiting = once(1, [this] { animateWait(); });
}

DragonSpine* getDragonSpine(const Dragon& dragon) {
    static constexpr const char* names[] = {"child1", "child2", "adult", "capsule", "capsule2"};
    std::string file = format("dragon/%d/%s", getSpriteNo(dragon), names[getSpriteStep(dragon) - 2]);
    DragonSpine* spine = DragonSpine::createWithFile(file + ".json", file + ".atlas", 1);
    if (!spine) return nullptr;
    spine->setSkin(dragon.getSkin() != 0);
    spine->setHurt(dragon.getStun());
    spine->animateWait();
    return spine;
}

// --- portrait and badges ------------------------------------------------------------------------------

Sprite* getThumbnailSprite(const Dragon& dragon, bool withFrame, bool flip, bool known) {
    constexpr int egg = 1, adult = 4, specialFrame = 7;
    if (dragon.getNo() == 0) return nullptr;
    int level = dragon.getLevel();
    int picture = dragon.getCapsule() > 0 || level > 0 ? getSpriteStep(dragon) : level == 0 ? egg : adult;
    Sprite* portrait = Sprite::frame(format("dragon/%d/profile/%d", getSpriteNo(dragon), picture));
    if (!known || level < 0) {
        portrait->setColor(unmet);
        portrait->setOpacity(unmet.a);
    }
    portrait->setFlip(flip, false);
    portrait->setPosition(portrait->getContentSize().middle());
    if (!withFrame) return portrait;
    Sprite* frame = Sprite::frame(format("common/dragonthumb_%d", dragon.getSpecies().bookSpecial
                                                                      ? specialFrame
                                                                      : static_cast<int>(dragon.getType())));
    frame->add(portrait, {.at = frame->getContentSize().middle()});
    return frame;
}

Sprite* getClassBadge(const Dragon& dragon, bool large) {
    constexpr double best = 7;
    int capsule = dragon.getCapsule(), level = dragon.getLevel();
    double rating = capsule == 1 ? getChangeCompensationDouble_upgrade(dragon, level)
                  : capsule == 2 ? getChangeCompensationDouble_upgrade2(dragon, level)
                                 : getChangeCompensationDouble(dragon, level);
    int grade = rating >= best ? 1 : rating >= 6.5 ? 2 : rating >= 4.5 ? 3 : 4;
    Sprite* badge = Sprite::frame(format(large ? "common/class%d" : "common/class_s%d", grade));
    badge->setCascadeOpacity(true);
    badge->add(PictureLabel::create(format("%.1f", std::min(rating, best)), "fonts/dragon_rate.fnt"),
               {.at = badge->getContentSize().middle() - Point{1, 0}, .scale = large ? 1 : 0.75f});
    return badge;
}

Sprite* getMybufDrinkSpr(const Dragon& dragon) {
    constexpr int strong = 199;  // from there on they work on an evolved dragon in the war only
    int item = dragon.getMyBufDrinkNum(), capsule = dragon.getCapsule();
    if (dragon.getAcc(1) == 0 || item == 0 || capsule == 2 || (capsule == 1 && item > strong)) return nullptr;
    Sprite* badge = Sprite::frame("common/buff_txt_bg");
    badge->add(Sprite::frame(format("common/%d", item)), {.at = {8, 13}, .z = 1});
    badge->add(Label::create(format("x%d", dragon.getAcc(2) % 100), {.size = 15, .bold = true}),
               {.at = badge->getContentSize().middle() - Point{3, 0}, .anchor = {0, 0.5f}});
    return badge;
}

// --- the effect of its skill --------------------------------------------------------------------------

EffectObject* spriteAttAction(char kind, int no, Sprite* target, int capsule) {
    const Dragon* dragon = Dragon::getDragon(plain(no));
    if (!dragon) dragon = Dragon::create();
    const Species& species = dragon->getSpecies();
    auto& [first, second] = capsule > 1 ? species.capsule2Effects : species.adultEffects;
    EffectObject* effect = EffectObject::create();
    effect->kind = kind;
    effect->target = target;
    effect->x1 = first.x, effect->y1 = first.y;
    effect->x2 = second.x, effect->y2 = second.y;
    effect->distances = {70, 100, 130, 30, 80, 50};
    return effect;
}
