/*
 * Turns a dragon's number, level and capsule into the names of its pictures and animations, and
 * builds the sprites that show them. Much hangs on getSpriteStep: its step, 2 to 6, picks the
 * skeleton file, the padding outside the colosseum and the portrait of a hatched dragon, so the
 * tables indexed by it must share one order. The functions that build a sprite return null when
 * its main picture can't be loaded.
 */
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Dragon/DragonFolds.h"
#include "Classes/Model/Dragon/DragonSpine.h"
#include "Classes/Model/Dragon/EffectObject.h"
#include "engine/base/text.h"
#include "engine/draw/label.h"
#include "engine/draw/sprite.h"

#include <algorithm>
#include <cmath>

// --- which pictures -----------------------------------------------------------------------------------

// Stronger ones of the arena have their own numbers, and the effects of the plain ones.
static int plain(int no) { return no > 2000 ? no - 2000 : no > 1000 ? no - 1000 : no; }

std::string Dragon::getEggPicture(int no) {
    const Dragon* dragon = getDragon(no);
    return dragon ? format("dragon/%d/profile/1", dragon->getSpriteNo()) : "item/medium/0";
}

int Dragon::getSpriteNo() const { return pictureOf(number); }

// Dragon 1005 shares the effect of dragon 5, since plain takes the thousand off. getSpriteNo
// passes the full number instead, so the figure can differ where the effect doesn't.
std::string Dragon::getEffectUrl() const {
    return number == 0 ? "" : format("dragon/%d/effect", pictureOf(plain(number)));
}

// A capsule outranks the level: capsule 2 gives 6, any other above 0 gives 5. Without one, level 9
// gives 2, level 10 gives 3 and level 20 gives 4.
int Dragon::getSpriteStep() const {
    if (capsule > 0) return capsule == 2 ? 6 : 5;
    return level >= 20 ? 4 : level >= 10 ? 3 : 2;
}

// The order has to match the steps: step 2 reads the first entry and step 6 the last, and any
// other step would read outside the array.
static Point forStep(const Species::Offsets& of, int step) {
    const Point* points[] = {&of.child1, &of.child2, &of.adult, &of.capsule, &of.capsule2};
    return *points[step - 2];
}

Point Dragon::getSpritePadding() const {
    return level > 0 ? forStep(species->padding, getSpriteStep()) : Point();
}
Point Dragon::getSpriteTeamPadding() const {
    return level > 0 ? forStep(species->teamPadding, getSpriteStep()) : Point();
}
Point Dragon::getSpritePaddingColosseum() const {
    return capsule == 2 ? species->colosseumCapsule2Padding
         : capsule == 1 ? species->colosseumCapsulePadding
                        : species->colosseumPadding;
}

// --- the figure ---------------------------------------------------------------------------------------

void DragonSpine::animateWait() { play(0, hurt ? "hurt" : skin ? "acc" : "wait", true); }

void DragonSpine::animateAttack() {
    play(0, skin ? "acc_att" : "att", true);
    // Dropping the earlier timer lets a second attack within the same second run its full time,
    // instead of being cut short by the end of the first.
    cancel(waiting);
    waiting = once(1, [this] { animateWait(); });
}

DragonSpine* Dragon::getDragonSpine() const {
    static constexpr const char* names[] = {"child1", "child2", "adult", "capsule", "capsule2"};
    std::string file = format("dragon/%d/%s", getSpriteNo(), names[getSpriteStep() - 2]);
    DragonSpine* spine = DragonSpine::createWithFile(file + ".json", file + ".atlas", 1);
    if (!spine) return nullptr;
    // Skin and hurt come before animateWait, which reads both to choose the first animation.
    spine->setSkin(getSkin() != 0);
    spine->setHurt(stun);
    spine->animateWait();
    return spine;
}

// --- portrait and badges ------------------------------------------------------------------------------

Sprite* Dragon::getThumbnailSprite(bool withFrame, bool flip, bool known) const {
    constexpr int egg = 1, adult = 4, specialFrame = 7;
    if (number == 0) return nullptr;
    // Without a capsule, a level 12 dragon shows picture 3, an egg picture 1, and one below level
    // 0 the adult 4, which then comes from the hidden pictures even if known is true.
    int picture = capsule > 0 || level > 0 ? getSpriteStep() : level == 0 ? egg : adult;
    bool isKnown = known && level >= 0;
    Sprite* portrait = Sprite::frame(
        format(isKnown ? "dragon/%d/profile/%d" : "dragon/%d/hidden/%d", getSpriteNo(), picture));
    if (!portrait) return nullptr;
    portrait->setFlip(flip, false);
    portrait->setPosition(portrait->getContentSize().middle());
    if (!withFrame) return portrait;
    Sprite* frame = Sprite::frame(
        format("common/dragonthumb_%d", species->bookSpecial ? specialFrame : static_cast<int>(getType())));
    if (frame) frame->add(portrait, {.at = frame->getContentSize().middle()});
    return frame;
}

Sprite* Dragon::getClassBadge(bool large) const {
    constexpr double best = 7;
    double rating = capsule == 1 ? getChangeCompensationDouble_upgrade(level)
                  : capsule == 2 ? getChangeCompensationDouble_upgrade2(level)
                                 : getChangeCompensationDouble(level);
    // A rating of 6.8 gets class 2 and reads 6.8, while 7.4 gets class 1 and reads 7.0, because
    // the text stops at best.
    int grade = rating >= best ? 1 : rating >= 6.5 ? 2 : rating >= 4.5 ? 3 : 4;
    Sprite* badge = Sprite::frame(format(large ? "common/class%d" : "common/class_s%d", grade));
    if (!badge) return nullptr;
    badge->setCascadeOpacity(true);
    badge->add(PictureLabel::create(format("%.1f", std::min(rating, best)), "fonts/dragon_rate.fnt"),
               {.at = badge->getContentSize().middle() - Point{1, 0}, .scale = large ? 1 : 0.75f});
    return badge;
}

Sprite* Dragon::getMybufDrinkSpr() const {
    constexpr int strong = 199;  // from there on they work on an evolved dragon in the war only
    int item = getMyBufDrinkNum();
    // No badge without a drink or for capsule 2. Capsule 1 still shows item 199 but not 200.
    if (accessories[1] == 0 || item == 0 || capsule == 2 || (capsule == 1 && item > strong)) return nullptr;
    Sprite* badge = Sprite::frame("common/buff_txt_bg");
    if (!badge) return nullptr;
    badge->add(Sprite::frame(format("common/%d", item)), {.at = {8, 13}, .z = 1});
    // Only the last two digits are shown: 312 reads x12.
    badge->add(Label::create(format("x%d", accessories[2] % 100), {.size = 15, .bold = true}),
               {.at = badge->getContentSize().middle() - Point{3, 0}, .anchor = {0, 0.5f}});
    return badge;
}

// --- the effect of its skill --------------------------------------------------------------------------

EffectObject* Dragon::spriteAttAction(char kind, int no, Sprite* target, int capsule) {
    const Dragon* dragon = getDragon(plain(no));
    if (!dragon) dragon = create();
    const Species& species = *dragon->species;
    // Capsule 1 shares the adult offsets; only values above 1 use the others.
    auto& [first, second] = capsule > 1 ? species.capsule2Effects : species.adultEffects;
    EffectObject* effect = EffectObject::create();
    effect->kind = kind;
    effect->target = target;
    effect->x1 = first.x, effect->y1 = first.y;
    effect->x2 = second.x, effect->y2 = second.y;
    effect->distances = {70, 100, 130, 30, 80, 50};
    return effect;
}
