// What waits on the fields of the war. Its server says; the way back to the war's map is always open.
#include "Classes/Common/Fight/Adventure.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/SmallActions.h"
#include "Classes/Common/WarRequest.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/SoundManager.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/World/WarManager.h"
#include "Classes/Model/World/WarMissionManager.h"
#include "engine/draw/particles.h"
#include "engine/draw/sprite.h"
#include "engine/java/device.h"

#include <cmath>

enum { Money = 1, Source };  // of what the server says

static int fieldNo(FieldType type) {
    return static_cast<int>(type) - static_cast<int>(FieldType::WarForest) + 1;
}

static bool isWeapon(int no, const char* kind) {
    const Item* item = Item::getItemByNo(no);
    return item && item->getStatus() == kind;
}

void Adventure::leaveWarField(const char* why) {
    notice(why, whileAlive(this, [this] { showFightPoint(); }));
}

void Adventure::requestEvent() {
    const WarManager* war = WarManager::getInstance();
    fightStep = Busy;
    askWar(this, "war/get_war_event.php",
           {{"side", std::to_string(war->warSide)},
            {"field", std::to_string(fieldNo(fieldType))},
            {"war_no", std::to_string(war->warNo)}},
           [this](const Reply& reply) { parseEvent(reply); },
           {.failed = [this] { leaveWarField("networkError"); }, .loading = false});
}

void Adventure::parseEvent(const Reply& reply) {
    static constexpr int steps[] = {FindWarItem, FindWarItem, MeetMonster,
                                    MeetBomb,    StepOnTrap,  MeetOpponent};
    WarManager* war = WarManager::getInstance();
    war->event = {reply.integer("money"),      reply.integer("bossMoney"), reply.integer("source"),
                  reply.integer("bossSource"), reply.integer("bombNo"),    reply.integer("bombUser"),
                  reply.integer("trapNo"),     reply.flag("eventChange")};
    war->eventRowNo = reply.integer("r_no");
    if (reply.has("server_time")) war->setServerTime(reply.real("server_time"));
    warEvent = reply.integer("event");
    if (warEvent < 1 || warEvent > std::ssize(steps)) return leaveWarField("networkError2");
    fightStep = steps[warEvent - 1];
    if ((fightStep == MeetBomb && !isWeapon(war->event.bombNo, "Bomb")) ||
        (fightStep == StepOnTrap && !isWeapon(war->event.trapNo, "Trap")))
        fightStep = MeetMonster;
    nextStep();
}

// --- finds ------------------------------------------------------------------------------------------------

void Adventure::showWarItem() {
    if (subStep++ == 0) return say(text("somethingFound"));
    const WarManager* war = WarManager::getInstance();
    const WarManager::Event& event = war->event;
    WarManager::Buf buf = war->determineBuf(fieldNo(fieldType));
    bool isMoney = warEvent == Money;
    int found =
        isMoney ? (isBoss ? event.bossMoney : event.money) : (isBoss ? event.bossSource : event.source);
    int bonus = 0;
    if (found < 1) found = isMoney ? (isBoss ? 130 : 70) : (isBoss ? 8 : 7);
    else if (isMoney ? buf.money : buf.source)
        bonus = static_cast<int>(std::ceil(found * (isMoney ? 0.2 : 0.5)));

    fightStep = ToWarWorldmap;
    if (isMoney) {
        if (!WarManager::updateWarMoney(found + bonus)) return say(text("systemError"));
        say(bonus ? text("getWarBonusMoney", found, bonus) : text("getWarMoney", found));
    } else {
        findSources(found + bonus);
        say(bonus ? text("getWarBonusSource", found, bonus) : text("getWarSource", found));
    }
    add(Sprite::file("drop_item_bg2.jpg"), {.at = middle})->run(forever(rotateBy(10, 360)));
    add(Sprite::frame(isMoney                             ? "war/img_money"
                      : war->warSide == WarManager::Light ? "war/img_light_root"
                                                          : "war/img_dark_root"),
        {.at = middle, .scale = 0.5f})
        ->run(easeBackOut(scaleTo(0.3, 1)));
}

void Adventure::findSources(int amount) {
    constexpr int points = 20;
    const WarManager* war = WarManager::getInstance();
    WarManager::updateWarPoint(amount * points);
    WarMissionManager::updateMissionCountAtIdx(WarMissionManager::Sources, amount);
    askWar(this, "war/update_war_data.php",
           {{"side", std::to_string(war->warSide)},
            {"amount", std::to_string(amount)},
            {"warNo", std::to_string(war->warNo)}});
}

// --- what the enemy has left here -------------------------------------------------------------------------

// Who survives a bomb is hurt, and fights on all the same.
void Adventure::showBomb() {
    constexpr int halfAnHour = 1800, pointsForHit = 10, pointsForDefeat = 50;
    WarManager* war = WarManager::getInstance();
    fightStep = Busy;
    int damage = Item::getItemByNo(war->event.bombNo)->getRate();
    bool isBeaten = dragon->getHp() <= damage;
    war->bombDamage = isBeaten ? 0 : damage;
    if (!isBeaten) dragon->setHp(dragon->getHp() - damage);
    WarManager::hurtDragon(dragon->getTag(), false, halfAnHour);

    Params report{{"bomber_no", std::to_string(war->event.bombUser)},
                  {"warPoint", std::to_string(isBeaten ? pointsForDefeat : pointsForHit)}};
    if (isBeaten) report.emplace_back("r_no", std::to_string(std::exchange(war->eventRowNo, 0)));
    auto show = [=, this](const Reply&) {
        if (isBeaten) return showDeadByBombNotice();
        noticeText(text("bombExploded", damage), whileAlive(this, [this] {
                       fightStep = WarManager::getInstance()->event.change ? MeetOpponent : MeetMonster;
                       nextStep();
                   }));
    };
    auto leave = [this] { leaveWarField("networkError"); };
    auto tell = [=, this] {
        askWar(this, "war/update_war_kills.php", report, show, {.failed = leave, .loading = false});
    };
    updateUserWarProgress(this, tell, leave);
}

void Adventure::showDeadByBombNotice() {
    device::vibrate(500);
    SoundManager::getInstance()->playEffect("mon18.mp3");
    add(Particles::create("Particle/ExplodingRing.plist"), {.at = middle, .z = effectZ});
    leaveWarField("killedByBomb");
}

void Adventure::showTrap() {
    fightStep = Busy;
    int minutes = Item::getItemByNo(WarManager::getInstance()->event.trapNo)->getRate();
    SoundManager::getInstance()->playEffect("mon18.mp3");
    run(Shake::create(1, 45));
    WarManager::hurtDragon(dragon->getTag(), true, minutes * 60);
    auto show = [=, this] {
        noticeText(text("stepOnTrap", minutes), whileAlive(this, [this] { showFightPoint(); }));
    };
    updateUserWarProgress(this, show, [this] { leaveWarField("networkError"); });
}

void Adventure::showColosseum() {
    fightStep = Busy;
    auto meet = [type = fieldType] { Screens::open({"WarColosseumScene", type}, sweep(1)); };
    if (!WarManager::getInstance()->event.change) return notice("metOpponent", meet);
    Dragon::updateDInjured(dragon->getTag(), 0, 0);
    meet();
}
