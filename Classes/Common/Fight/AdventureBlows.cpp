// How a fight in a field looks and sounds, blow by blow.
#include "Classes/Common/Fight/Adventure.h"

#include "Classes/Common/Fight/FightEffects.h"
#include "Classes/Common/SmallActions.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Random.h"
#include "Classes/Manager/ScreenHooks.h"
#include "Classes/Manager/SoundManager.h"
#include "Classes/Model/Player/GiftPoint.h"
#include "Classes/Model/Player/Honor.h"
#include "Classes/Model/Player/TutorialManager.h"
#include "engine/draw/sprite.h"
#include "engine/scene/scene.h"

using enum FieldType;

// --- a blow -------------------------------------------------------------------------------------------

// Some monsters have a trick: they poison, which dragons of earth are safe from, or dodge, which doesn't help
// against those of fire. Gives the element that this dragon lacks for it; empty: no trick works on it.
std::string_view Adventure::superior() const {
    int no = monster->getNo();
    std::string_view element = no == 74 ? "earth" : no == 76 ? "fire" : storysSuperior;
    bool isSafe = dragon->getTypeStr() == (element == "earth" ? "E" : "F");
    return isSafe ? "" : element;
}

void Adventure::getFightSequence() {
    if (!rules) {
        Fighter opponent = Fighter::of(*monster, *dragon);
        opponent.poisons = superior() == "earth";
        opponent.heals = monster->getNo() == 75 || (isBoss && fieldType == CloudCastle);
        if (superior() == "fire") opponent.dodge = 20;
        rules = std::make_unique<FightRules>(Fighter::of(*dragon), opponent);
    }
    present(rules->next());
}

void Adventure::present(const Blow& blow) {
    dragon->setHp(blow.dragonHp);
    monster->setHp(blow.monsterHp);
    if (blow.guard != Blow::Hit)
        SoundManager::getInstance()->playEffect(blow.guard == Blow::Dodged ? "miss.mp3" : "block.mp3");
    showDamage(blow);
    say(wordsOf(blow));
    fight(blow);
}

std::string Adventure::wordsOf(const Blow& blow) const {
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

void Adventure::myAttack(const Blow& blow) {
    bool isCritical = blow.kind == Blow::Critical;
    if (isCritical || blow.kind != Blow::Triple)
        SoundManager::getInstance()->playEffect(isCritical ? dragon->getDragonMusic() : "att.mp3");
    double seconds = showStrike(*dragon, blow.kind);
    run(sequence(wait(seconds), call([this, blow] { endBlow(blow); })));
}

double Adventure::showStrike(const Dragon& striker, Blow::Kind kind, double pace) {
    Node* on = aim ? aim.get() : this;
    auto slash = [=](const Glimpse& time) {
        return glimpse(on, effectZ, Sprite::frame("adventure/attack_effect_large"), 1, time * pace);
    };
    double delay = 0, seconds = paced(0.9);
    switch (kind) {
    case Blow::Normal: slash({0, 0, 0, 1}); break;
    case Blow::Double:
        slash({0, 0, 0, 0.5});
        slash({0.2, 0, 0, 0.8})->setFlip(true, false);
        break;
    case Blow::Critical:
        SoundManager::getInstance()->playVibrate(500);
        showSkill(on, effectZ, striker, pace);
        delay = 0.3 * pace, seconds = paced(1.7);
        break;
    case Blow::Triple:
        SoundManager::getInstance()->playVibrate(500);
        glimpse(on, effectZ, Sprite::frame("monster/67/at4"), 2, {0, 0, 0, paced(2.1)});
        glimpse(on, effectZ, Sprite::frame("monster/67/at5"), 2, {paced(0.7), 0, 0, paced(1.4)});
        seconds = paced(2.1);
        break;
    }
    monsterFigure->hurt(delay, seconds);
    return delay + seconds;
}

// --- the monster strikes ------------------------------------------------------------------------------

void Adventure::monsterAttack(const Blow& blow) {
    showMonsterStrike(blow.kind, blow.guard != Blow::Dodged, [this, blow] { endBlow(blow); });
}

// A felt blow brings the field closer and shakes it. The heaviest ones take their time, where there are few.
void Adventure::showMonsterStrike(Blow::Kind kind, bool isFelt, std::function<void()> then, bool isQuick) {
    bool isHeavy = !isQuick && (kind == Blow::Triple || kind == Blow::Double);
    double strike = paced(isHeavy && kind == Blow::Triple ? 2.1 : 1.4);
    SoundManager::getInstance()->playEffect(monster->getMonsterSound());
    monsterFigure->strike(kind, strike);
    if (isFelt) {
        if (isHeavy) SoundManager::getInstance()->playVibrate(500);
        else strike = paced(1);
        stage->run(
            sequence(scaleTo(paced(0.05), 1.2f), Shake::create(paced(0.9), 10), scaleTo(paced(0.05), 1)));
        add(ColorLayer::create({255, 0, 0, 90}), {.z = effectZ})
            ->run(sequence(fadeOut(paced(0.3)), removeSelf()));
    }
    run(sequence(wait(strike), call([this, then = std::move(then)] {
                     monsterFigure->rest();
                     then();
                 })));
}

// --- numbers ------------------------------------------------------------------------------------------

void Adventure::showDamage(const Blow& blow) {
    removeNumbers();
    if (blow.by == Blow::ByDragon) return showMonstersLoss(blow.damage, blow.kind, blow.guard);
    rise(this, blow.guard == Blow::Dodged ? "miss" : std::to_string(blow.damage), NumberColor::loss,
         {.at = {middle.x, 375}, .z = numberZ, .tag = firstNumberTag, .scale = 0.5f}, 0,
         sequence(wait(paced(1)), fadeOut(paced(0.3))));
    if (blow.poison > 0) poison(blow);
}

void Adventure::showMonstersLoss(int damage, Blow::Kind kind, Blow::Guard guard) {
    int second = kind == Blow::Double ? damage / 2 : 0;
    bool isCritical = kind == Blow::Critical || kind == Blow::Triple;
    auto show = [&](int part, Point at, int tag, double delay) {
        rise(this, guard == Blow::Dodged ? "miss" : std::to_string(part),
             isCritical ? NumberColor::criticalHit : NumberColor::hit,
             {.at = at, .z = numberZ, .tag = tag, .scale = 0.5f}, delay,
             sequence(wait(paced(0.5)), easeOut(fadeOut(paced(1)), 2)));
    };
    show(damage - second, {middle.x + 34, 375}, firstNumberTag, 0);
    if (kind == Blow::Double) show(second, {middle.x - 85, 360}, secondNumberTag, paced(0.5));
}

void Adventure::removeNumbers() {
    for (int tag : {firstNumberTag, secondNumberTag, poisonTag})
        if (Node* number = child(tag)) number->remove();
}

// It works a second after the blow, in green flashes, and then decides whether the fight goes on.
void Adventure::poison(const Blow& blow) {
    constexpr Color green{0, 136, 0, 0};
    constexpr int flash = 90;
    rise(this, std::to_string(blow.poison), NumberColor::poisoned,
         {.at = {middle.x, 300}, .z = effectZ, .tag = poisonTag, .scale = 0.5f}, paced(1), fadeOut(paced(2)));
    ColorLayer* layer = add(ColorLayer::create(green), {.z = 4});
    auto work = [this, blow] {
        dragon->setHp(blow.dragonHpInTheEnd());
        dragonProfile->showHp(dragon->getHp(), dragon->getInitialHp(), dragon->getBonusHp(), paced(0.6));
    };
    layer->run(sequence(wait(paced(1)), call(work),
                        repeat(3, sequence(fadeTo(paced(0.2), flash), fadeTo(paced(0.2), 0))),
                        call([this, blow] { judge(blow); }), removeSelf()));
}

// --- what comes next ----------------------------------------------------------------------------------

void Adventure::endBlow(const Blow& blow) {
    if (blow.poison == 0) judge(blow);
}

void Adventure::judge(const Blow& blow) {
    if (!blow.isOver()) return goOn([this] { getFightSequence(); });
    bool won = blow.isWon();
    countFight(*dragon, won);
    GiftPoint::updateGiftPoint(1);
    removeSpeedButton();
    SoundManager::getInstance()->playBackgroundMusic(won ? "win.mp3" : "lose.mp3", false);
    if (won) beatMonster(blow);
    then([this, won] { won ? showFightWin() : showFightLose(); });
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
