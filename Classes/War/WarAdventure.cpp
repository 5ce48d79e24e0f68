#include "Classes/War/WarAdventure.h"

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

enum { Money = 1, Source, Enemy, Bomb, Trap, Opponent };  // what the server says

static const Screen screen{"WarAdventure", [](int field) {
                               return WarAdventure::createScene(field ? static_cast<FieldType>(field)
                                                                      : FieldType::WarForest);
                           }};

void WarAdventure::openMap() {
    constexpr int enemysRealm = 1;
    Screens::open({"WarWorldmap", enemysRealm}, fade(1));
}

int WarAdventure::fieldNo() const {
    return static_cast<int>(fieldType) - static_cast<int>(FieldType::WarForest) + 1;
}

static bool isWeapon(int no, const char* kind) {
    const Item* item = Item::getItemByNo(no);
    return item && item->getStatus() == kind;
}

void WarAdventure::leaveField(const char* why) {
    notice(why, whileAlive(this, [this] { goHome(); }));
}

// The way here has cost energy: nobody has to go it twice.
void WarAdventure::setEvent() {
    auto failed = [this] {
        askAgain(
            this, [this] { setEvent(); }, [this] { goHome(); });
    };
    const WarManager* war = WarManager::getInstance();
    askWar(this, "war/get_war_event.php",
           {{"side", std::to_string(war->warSide)},
            {"field", std::to_string(fieldNo())},
            {"war_no", std::to_string(war->warNo)}},
           [this](const Reply& reply) { parseEvent(reply); }, {.failed = failed, .loading = false});
}

void WarAdventure::parseEvent(const Reply& reply) {
    event = {.kind = reply.integer("event"),
             .money = reply.integer(isBoss ? "bossMoney" : "money"),
             .source = reply.integer(isBoss ? "bossSource" : "source"),
             .bomb = reply.integer("bombNo"),
             .bomber = reply.integer("bombUser"),
             .trap = reply.integer("trapNo"),
             .opponentWaits = reply.flag("eventChange")};
    duel = {.field = fieldNo(), .isAtHome = false, .room = reply.integer("r_no")};
    if (reply.has("server_time")) WarManager::getInstance()->setServerTime(reply.real("server_time"));
    switch (event.kind) {
    case Money:
    case Source: return showWarItem();
    case Bomb: return isWeapon(event.bomb, "Bomb") ? showBomb() : showMonster();
    case Trap: return isWeapon(event.trap, "Trap") ? showTrap() : showMonster();
    case Opponent: return showColosseum();
    case Enemy: return showMonster();
    default: leaveField("networkError2");
    }
}

// --- the fight --------------------------------------------------------------------------------------------

Monster* WarAdventure::meet() {
    const FightField& field = FightField::of(fieldType);
    return Monster::createWarMonster(isBoss ? field.boss : field.monsters);
}

void WarAdventure::leaveBooty() {
    Dragon::updateDInjured(dragon->getTag(), 0, 0);
    then([this] { showWarItem(); });
}

void WarAdventure::stun() {
    constexpr int injuredFor = 1805;
    WarManager::hurtDragon(dragon->getTag(), false, injuredFor);
}

// --- finds ------------------------------------------------------------------------------------------------

void WarAdventure::showWarItem() {
    say(text("somethingFound"));
    then([this] { takeWarItem(); });
}

void WarAdventure::takeWarItem() {
    const WarManager* war = WarManager::getInstance();
    WarManager::Buf buf = war->determineBuf(fieldNo());
    bool isMoney = event.kind == Money;
    int found = isMoney ? event.money : event.source;
    int bonus = 0;
    if (found < 1) found = isMoney ? (isBoss ? 130 : 70) : (isBoss ? 8 : 7);
    else if (isMoney ? buf.money : buf.source)
        bonus = static_cast<int>(std::ceil(found * (isMoney ? 0.2 : 0.5)));

    thenHome();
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

static const Exchange crystalsFound{"war crystals", warReport("war/update_war_data.php")};

void WarAdventure::findSources(int amount) {
    const WarManager* war = WarManager::getInstance();
    auto count = [=] {
        constexpr int points = 20;
        return WarManager::updateWarPoint(amount * points) &&
               WarMissionManager::updateMissionCountAtIdx(WarMissionManager::Sources, amount);
    };
    tellWar(crystalsFound, nullptr,
            {.form = {{"side", std::to_string(war->warSide)},
                      {"amount", std::to_string(amount)},
                      {"warNo", std::to_string(war->warNo)}},
             .also = count});
}

// --- what the enemy has left here -------------------------------------------------------------------------

static const Exchange bombers{"war bomb", {.path = "war/update_war_kills.php", .waiting = ""}};

// Who survives a bomb is hurt, and fights on all the same. Who has set it has points for that.
void WarAdventure::showBomb() {
    constexpr int halfAnHour = 1800, pointsForHit = 10, pointsForDefeat = 50;
    int damage = Item::getItemByNo(event.bomb)->getRate();
    bool isBeaten = dragon->getHp() <= damage;
    duel.bombDamage = isBeaten ? 0 : damage;
    if (!isBeaten) dragon->setHp(dragon->getHp() - damage);

    Params report{{"bomber_no", std::to_string(event.bomber)},
                  {"warPoint", std::to_string(isBeaten ? pointsForDefeat : pointsForHit)}};
    if (isBeaten) report.emplace_back("r_no", std::to_string(duel.room));
    auto hurt = [this] { return WarManager::hurtDragon(dragon->getTag(), false, halfAnHour), true; };
    tellWar(bombers, nullptr, {.form = std::move(report), .also = hurt});
    updateUserWarProgress(this, {}, [] {});
    if (isBeaten) return showDeadByBombNotice();
    noticeText(text("bombExploded", damage),
               whileAlive(this, [this] { event.opponentWaits ? showColosseum() : showMonster(); }));
}

void WarAdventure::showDeadByBombNotice() {
    device::vibrate(500);
    SoundManager::getInstance()->playEffect("mon18.mp3");
    add(Particles::create("Particle/ExplodingRing.plist"), {.at = middle, .z = effectZ});
    leaveField("killedByBomb");
}

void WarAdventure::showTrap() {
    int minutes = Item::getItemByNo(event.trap)->getRate();
    SoundManager::getInstance()->playEffect("mon18.mp3");
    run(Shake::create(1, 45));
    WarManager::hurtDragon(dragon->getTag(), true, minutes * 60);
    updateUserWarProgress(this, {}, [] {});
    noticeText(text("stepOnTrap", minutes), whileAlive(this, [this] { goHome(); }));
}

void WarAdventure::showColosseum() {
    auto meet = [duel = duel] { Screens::open({"WarColosseumScene", duel}, sweep(1)); };
    if (!event.opponentWaits) return notice("metOpponent", meet);
    Dragon::updateDInjured(dragon->getTag(), 0, 0);
    meet();
}
