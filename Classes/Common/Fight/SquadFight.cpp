#include "Classes/Common/Fight/SquadFight.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Fight/FightEffects.h"
#include "Classes/Common/Pictures/DragonPictures.h"
#include "Classes/Manager/Random.h"
#include "Classes/Manager/SoundManager.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/World/Monster.h"
#include "engine/draw/sprite.h"

#include <algorithm>

void SquadFight::quit() {
    if (blows.empty()) return goHome();
    blows.erase(blows.begin(), blows.end() - 1);
    nextStep();
}

void SquadFight::giveUp(const char* why) {
    notice(why, whileAlive(this, [this] { goHome(); }));
}

void SquadFight::getFightSequence() {
    SquadBlow blow = blows.front();
    blows.pop_front();
    exit->setVisible(!blows.empty());
    int damage = std::max(0, monster->getHp() - blow.giantHp);
    monster->setHp(blow.giantHp);
    showLosses(blow);
    monsterProfile->showHp(monster->getHp(), monster->getInitialHp(), 0, 0.6);
    if (!blow.isByGiant) return showStrikes(blow, damage);
    static constexpr Blow::Kind kinds[] = {Blow::Normal, Blow::Double, Blow::Triple};
    constexpr bool isQuick = true;
    showMonsterStrike(
        kinds[roll(3)], true, [this, blow] { decide(blow); }, isQuick);
}

// One after the other, each with the skill of its kind.
void SquadFight::showStrikes(const SquadBlow& blow, int damage) {
    constexpr double apart = 0.3, length = 1.1;
    double delay = 0;
    for (size_t i = 0; i < blow.places; ++i) {
        const Dragon* striker = memberAt(i);
        if (!blow.strikes[i] || !striker || striker->getHp() <= 0) continue;
        const char* name = striker->getCapsule() == 2 ? "/adv_action2" : "/adv_action1";
        Sprite* skill =
            glimpse(this, effectZ, Sprite::frame(getEffectUrl(*striker) + name), 6, {delay, 0.3, 0.5, 0.3});
        skill->run(sequence(wait(delay), scaleTo(0.3, 2),
                            repeat(6, sequence(scaleTo(0.1, 2.05f), scaleTo(0.1, 1.95f)))));
        once(delay, [sound = striker->getDragonMusic()] { SoundManager::getInstance()->playEffect(sound); });
        monsterFigure->hurt(delay + apart, 0.5);
        delay += apart;
    }
    if (delay == 0) return decide(blow);
    SoundManager::getInstance()->playVibrate(500);
    rise(this, std::to_string(damage), NumberColor::criticalHit, {.at = middle + Point{0, 20}, .z = numberZ},
         0, sequence(wait(1), fadeOut(0.3)));
    run(sequence(wait(delay - apart + length), call([this, blow] { decide(blow); })));
}

void SquadFight::decide(const SquadBlow& blow) {
    bool isWon = blows.empty() && blow.giantHp <= 0;
    if (isWon) monsterFigure->vanish();
    if (!blows.empty()) getFightSequence();
    else if (isWon) showFightWin();
    else showFightLose();
}
