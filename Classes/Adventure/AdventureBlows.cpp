// How a fight in a field looks and sounds, blow by blow.
#include "Classes/Adventure/Adventure.h"

#include "Classes/Common/SmallActions.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Random.h"
#include "Classes/Manager/ScreenHooks.h"
#include "Classes/Manager/SoundManager.h"
#include "Classes/Model/Player/GiftPoint.h"
#include "Classes/Model/Player/Honor.h"
#include "Classes/Model/Player/TutorialManager.h"
#include "engine/base/text.h"
#include "engine/draw/sprite.h"
#include "engine/scene/scene.h"

using enum FieldType;

// --- a blow -------------------------------------------------------------------------------------------

// Some monsters have a trick that one element doesn't fall for.
bool Adventure::isPoisoned() const { return monster->getNo() == 74 && dragon->getTypeStr() != "E"; }
bool Adventure::isEvaded() const { return monster->getNo() == 76 && dragon->getTypeStr() != "F"; }

void Adventure::getFightSequence() {
    if (!rules) {
        Fighter opponent = Fighter::of(*monster, *dragon);
        opponent.poisons = isPoisoned();
        opponent.heals = monster->getNo() == 75 || (isBoss && fieldType == CloudCastle);
        if (isEvaded()) opponent.dodge = 20;
        rules = std::make_unique<FightRules>(Fighter::of(*dragon), opponent);
    }
    present(rules->next());
}

void Adventure::present(const Blow& blow) {
    fightStep = Busy;
    dragon->setHp(blow.dragonHp);
    monster->setHp(blow.monsterHp);
    if (blow.guard != Blow::Hit)
        SoundManager::getInstance()->playEffect(blow.guard == Blow::Dodged ? "miss.mp3" : "block.mp3");
    showDamage(blow);
    say(wordsFor(blow));
    fight(blow);
}

std::string Adventure::wordsFor(const Blow& blow) const {
    bool isCritical = blow.kind == Blow::Critical || blow.kind == Blow::Triple;
    bool isDodged = blow.guard == Blow::Dodged;
    std::string poison = blow.poison > 0 ? "\n" + text("poisonDamageLabel", blow.poison) : "";
    if (blow.damage == 0 && blow.by == Blow::ByDragon)
        return isDodged ? monster->getTalkFee() : monster->getTalkDef();
    if (blow.damage == 0)
        return monster->getTalkAtt() + " " + text(isDodged ? "dragonDodged" : "dragonUnhurt") + poison;
    if (blow.by == Blow::ByDragon)
        return text(isCritical ? "dragonAttackCritical" : "dragonAttack", blow.damage);
    if (blow.heals)
        return blow.spilled > 0 ? text("attackAfterHealMsg", monster->getName(), blow.damage)
                                : text("healMsg", blow.damage);
    if (isCritical) return text("monsterAttackCritical", blow.damage);
    return text("monsterAttacked", monster->getTalkAtt(), blow.damage) + poison;
}

void Adventure::fight(const Blow& blow) {
    double seconds = paced(0.6);
    monsterProfile->showHp(blow.monsterHp, monster->getInitialHp(), 0, seconds);
    if (blow.by == Blow::ByDragon) return myAttack(blow);
    dragonProfile->showHp(blow.dragonHp, dragon->getInitialHp(), dragon->getBonusHp(), seconds);
    monsterAttack(blow);
}

// --- the dragon strikes -------------------------------------------------------------------------------

namespace {
// How long a picture takes to come, and to go again.
struct Glimpse {
    double wait, in, stay, out;
};
}  // namespace

static Sprite* glimpse(Node* on, int z, Sprite* picture, float scale, const Glimpse& time) {
    if (!picture) return nullptr;
    on->add(picture, {.at = on->getContentSize().middle(), .z = z, .scale = scale, .opacity = 0});
    picture->run(
        sequence(wait(time.wait), fadeIn(time.in), wait(time.stay), fadeOut(time.out), removeSelf()));
    return picture;
}

void Adventure::myAttack(const Blow& blow) {
    SoundManager* sounds = SoundManager::getInstance();
    auto slash = [this](const Glimpse& time) {
        return glimpse(this, effectZ, Sprite::frame("adventure/attack_effect_large"), 1, time);
    };
    switch (blow.kind) {
    case Blow::Normal:
        sounds->playEffect("att.mp3");
        slash({0, 0, 0, 1});
        return hurtMonster(blow, 0, paced(0.9));
    case Blow::Double:
        sounds->playEffect("att.mp3");
        slash({0, 0, 0, 0.5});
        slash({0.2, 0, 0, 0.8})->setFlip(true, false);
        return hurtMonster(blow, 0, paced(0.9));
    case Blow::Critical:
        sounds->playEffect(dragon->getDragonMusic());
        sounds->playVibrate(500);
        showSkill();
        return hurtMonster(blow, 0.3, paced(1.7));
    case Blow::Triple:
        sounds->playVibrate(500);
        glimpse(this, effectZ, Sprite::frame("monster/67/at4"), 2, {0, 0, 0, paced(2.1)});
        glimpse(this, effectZ, Sprite::frame("monster/67/at5"), 2, {paced(0.7), 0, 0, paced(1.4)});
        return hurtMonster(blow, 0, paced(2.1));
    }
}

// Each kind of dragon has its own.
void Adventure::showSkill() {
    const char* name = dragon->getCapsule() == 2 ? "/adv_action2" : "/adv_action1";
    Sprite* skill = glimpse(this, effectZ, Sprite::frame(dragon->getEffectUrl() + name), 6, {0, 0.3, 0.7, 1});
    if (skill)
        skill->run(sequence(scaleTo(0.3, 2), repeat(6, sequence(scaleTo(0.1, 2.05f), scaleTo(0.1, 1.95f)))));
}

void Adventure::hurtMonster(const Blow& blow, double delay, double seconds) {
    monsterFigure->hurt(delay, seconds);
    run(sequence(wait(delay + seconds), call([this, blow] { endBlow(blow); })));
}

// --- the monster strikes ------------------------------------------------------------------------------

// Its field comes closer and shakes, unless the dragon has dodged.
void Adventure::monsterAttack(const Blow& blow) {
    SoundManager::getInstance()->playEffect(monster->getMonsterSound());
    monsterFigure->strike(blow.kind == Blow::Critical, paced(1.4));
    auto end = call([this, blow] {
        monsterFigure->rest();
        endBlow(blow);
    });
    if (blow.guard == Blow::Dodged) {
        run(sequence(wait(paced(1.4)), std::move(end)));
        return;
    }
    stage->run(sequence(scaleTo(paced(0.05), 1.2f), Shake::create(paced(0.9), 10), scaleTo(paced(0.05), 1),
                        std::move(end)));
    add(ColorLayer::create({255, 0, 0, 90}), {.z = effectZ})
        ->run(sequence(fadeOut(paced(0.3)), removeSelf()));
}

// --- numbers ------------------------------------------------------------------------------------------

// What the dragon loses is red.
static constexpr Color loss{255, 96, 84}, poisoned{150, 230, 110}, hit = white, criticalHit{255, 218, 72};

static void rise(Node* on, const std::string& words, Color color, const Place& place, double delay,
                 ActionPtr end) {
    PictureLabel* number = on->add(PictureLabel::create(words, "fonts/impact.fnt"), place);
    number->setColor(color);
    number->setVisible(false);
    number->run(sequence(wait(delay), show(), std::move(end), removeSelf()));
    number->run(sequence(wait(delay), moveBy(1.3, {0, 45})));
}

void Adventure::showDamage(const Blow& blow) {
    constexpr float scale = 0.5f;
    removeNumbers();
    bool isDouble = blow.kind == Blow::Double, isMissed = blow.guard == Blow::Dodged;
    auto words = [&](int damage) { return isMissed ? "miss" : std::to_string(damage); };
    int second = isDouble ? blow.damage / 2 : 0, first = blow.damage - second;
    if (blow.by == Blow::ByMonster) {
        rise(this, words(first), loss,
             {.at = {middle.x, 375}, .z = numberZ, .tag = firstNumberTag, .scale = scale}, 0,
             sequence(wait(paced(1)), fadeOut(paced(0.3))));
        if (blow.poison > 0) poison(blow);
        return;
    }
    auto fade = [this] { return sequence(wait(paced(0.5)), easeOut(fadeOut(paced(1)), 2)); };
    Color color = blow.kind == Blow::Critical || blow.kind == Blow::Triple ? criticalHit : hit;
    rise(this, words(first), color,
         {.at = {middle.x + 34, 375}, .z = numberZ, .tag = firstNumberTag, .scale = scale}, 0, fade());
    if (isDouble)
        rise(this, words(second), color,
             {.at = {middle.x - 85, 360}, .z = numberZ, .tag = secondNumberTag, .scale = scale}, paced(0.5),
             fade());
}

void Adventure::removeNumbers() {
    for (int tag : {firstNumberTag, secondNumberTag, poisonTag})
        if (Node* number = child(tag)) number->remove();
}

// It works a second after the blow, in green flashes, and then decides whether the fight goes on.
void Adventure::poison(const Blow& blow) {
    constexpr Color green{0, 136, 0, 0};
    constexpr int flash = 90;
    rise(this, std::to_string(blow.poison), poisoned,
         {.at = {middle.x, 300}, .z = effectZ, .tag = poisonTag, .scale = 0.5f}, paced(1), fadeOut(paced(2)));
    ColorLayer* layer = add(ColorLayer::create(green), {.z = 4});
    auto work = [this, blow] {
        dragon->setHp(blow.dragonHpInTheEnd());
        dragonProfile->showHp(dragon->getHp(), dragon->getInitialHp(), dragon->getBonusHp(), paced(0.6));
    };
    layer->run(sequence(wait(paced(1)), call(work),
                        repeat(3, sequence(fadeTo(paced(0.2), flash), fadeTo(paced(0.2), 0))),
                        call([this, blow] { decide(blow); }), removeSelf()));
}

// --- what comes next ----------------------------------------------------------------------------------

void Adventure::endBlow(const Blow& blow) {
    if (fightMission) fightMission->count(blow);
    if (blow.poison == 0) decide(blow);
}

void Adventure::decide(const Blow& blow) {
    bool won = blow.monsterHp <= 0, lost = blow.dragonHpInTheEnd() <= 0;
    if (!won && !lost) return goOn(NextBlow);
    fightStep = won ? Win : Lose;
    countFight(*dragon, won);
    GiftPoint::updateGiftPoint(1);
    if (Node* speedButton = child(speedTag)) speedButton->remove();
    SoundManager::getInstance()->playBackgroundMusic(won ? "win.mp3" : "lose.mp3", false);
    if (fieldType == UnderCastle) {
        dragon->setHpRemain(dragon->getHp());
        dragon->updateDungeonDragonStat();
        fightHooks.leaveCastleRoom(won);
    }
    if (won) beatMonster(blow);
}

void Adventure::beatMonster(const Blow& last) {
    constexpr int criticalVictories = 17;
    monsterFigure->vanish();
    int step = TutorialManager::getBasicTutorialNum();
    bool isCritical = last.kind == Blow::Critical || last.kind == Blow::Triple;
    if (!isBoss || !isCritical || !Honor::updateMyHonor(criticalVictories)) return;
    bool isTutors =
        last.kind == Blow::Critical && (step == 5 || step == 9);  // what follows is the tutorial's
    if (!isTutors) screenHooks.honorReached(criticalVictories);
}

void Adventure::goOn(int step) {
    fightStep = step;
    if (!autoFight) return;
    nextStep();
    fightLog->showAllText();
}
