#include "Classes/Raid/AdventureRaidScene.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Fight/FightEffects.h"
#include "Classes/Common/Hub/Arrival.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/SmallActions.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Random.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Manager/SoundManager.h"
#include "Classes/Model/Dragon/Strength.h"
#include "Classes/Model/Fight/FightStep.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Item/ItemNo.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Model/World/Raid.h"
#include "Classes/Session/Exchange.h"
#include "Classes/Session/LoginManager.h"
#include "Classes/Session/Request.h"
#include "engine/base/events.h"
#include "engine/base/text.h"
#include "engine/draw/sprite.h"

#include <algorithm>

using enum FieldType;

// A field and the raid that is fought there; or none, and the item that calls a giant.
static const Screen screen{"AdventureRaidScene", [](int field, int number) {
                               constexpr int unknown = AdventureRaidScene::unknown;
                               return field
                                        ? AdventureRaidScene::createScene(static_cast<FieldType>(field),
                                                                          number ? number : unknown)
                                        : AdventureRaidScene::createScene(RaidFireMountain, unknown, number);
                           }};

static FieldType raidTwin(FieldType field) {
    return static_cast<FieldType>(static_cast<int>(field) - static_cast<int>(Forest) +
                                  static_cast<int>(RaidForest));
}

bool AdventureRaidScene::init(FieldType type, int number, int calledBy) {
    raid = number, scroll = calledBy;
    isFirst = raid == unknown;
    isOnTheWay = isFirst && isMapField(type);
    if (!setUp(isMapField(type) ? raidTwin(type) : type)) return false;
    then(nullptr);
    SoundManager::getInstance()->playBackgroundMusic("fightBoss.mp3", true);
    setDragonInfo();
    announce();
    return true;
}

void AdventureRaidScene::setDragonInfo() {
    dragonProfile =
        add(CharacterProfileLayer::create(CharacterProfileLayer::MineBelow, *dragon), {.z = panelZ});
}

void AdventureRaidScene::announce() {
    say(text("raidMsg1"));
    title = add(Node::create(), {.at = middle + Point{0, 35}, .anchor = {0.5f, 0.5f}, .z = effectZ});
    float end = 0;
    for (const char* name : {"language/text_start1", "language/text_start2", "language/text_start3"}) {
        Sprite* word = title->add(Sprite::frame(name), {.scale = 0.4f});
        word->setPosition({end + word->width() / 2, 0});
        word->run(sequence(::hide(), wait(0.8), ::show(), scaleTo(0.3, 1.2f), scaleTo(0.2, 1)));
        end += word->width();
    }
    title->setContentSize({end, 0});
    once(2.1, [this] { requestFight(); });
}

// --- the server's fight -----------------------------------------------------------------------------------

void AdventureRaidScene::requestFight() {
    Params params;
    addStats(params, *dragon, StrengthForm::Alone);
    if (isFirst) {
        params.emplace_back("event", std::to_string(scroll));
    } else {
        params.emplace_back("raid_no", std::to_string(raid));
        params.emplace_back("point", std::to_string(UserStatus::getRaidPoint(raid)));
        params.emplace_back("damage", std::to_string(UserStatus::getRaidDamage(raid)));
    }
    if (scroll) return callBoss(std::move(params));
    auto onReply = [this](const Reply& reply) {
        if (!accept(reply)) refuse(reply.text("msg", text("networkError2")));
    };
    request(this, isFirst ? "raid/raid_start.php" : "raid/raid_challenge.php", std::move(params), onReply,
            {.failed = [this] { refuse(text("networkError")); }, .says = false});
}

// Who isn't there any more when it comes finds it among the player's giants.
static const Exchange calledGiant{
    "called giant",
    {.path = "raid/raid_start.php",
     .judge = [](const Reply& reply) { return Exchange::yesOrNo(reply, "result"); },
     .receive =
         [](Exchange::End& end) {
             UserStatus::updateRaid(end.reply.integer("raidno"), end.reply.integer("point"),
                                    end.reply.integer("damage"));
             if (end.reply.has("raidlist")) Raid::setRaidList(end.reply["raidlist"]);
             if (!end.hasWindow) events::tell("giant_arrived");
             return true;
         },
     .words = [](const Exchange::End&) { return text("raidMsg1"); },
     .waiting = ""}};

// Fifteen scrolls call one. For the second kind, diamonds do as well.
void AdventureRaidScene::callBoss(Params params) {
    constexpr int needed = 15, diamonds = 30;
    Reward price{Reward::Item, scroll, needed};
    if (Item::getItemInfo(scroll) < needed) {
        if (scroll != ItemNo::secondSummons) return refuse(text("notEnoughItem"));
        if (UserStatus::getCash() < diamonds) return refuse(text("notEnoughCash"));
        price = {Reward::Diamonds, 0, diamonds};
    }
    Reason reason("new_year_event");
    calledGiant.begin(this, {.price = {price}, .form = std::move(params)}, [this](const Exchange::End& end) {
        if (end.answer == Exchange::Off) return thenHome();  // once the player has read why
        if (end.answer == Exchange::Waits) return refuse(text("paidLater"));
        if (!accept(end.reply)) refuse(end.reply.text("msg", text("networkError2")));
    });
}

// Exploring has cost a point of energy, which there was nothing for.
void AdventureRaidScene::refuse(const std::string& why) {
    if (isOnTheWay) UserStatus::getInstance()->setHealth(1);
    thenHome();
    noticeText(why, whileAlive(this, [this] { goHome(); }));
}

bool AdventureRaidScene::accept(const Reply& reply) {
    const Reply giant = reply["monster"];
    auto value = [&](const char* name) { return believable(giant.integer(name)); };
    if (reply.integer("result") != 1) return false;
    monster = Monster::createWithMonsterNo(giant.integer("monster_no"));
    if (monster->getNo() == 0) return false;
    monster->setLevel(value("level"));
    monster->setHp(value("hp"));
    // Others may have hurt it already. What it had before, a server may leave to the catalogue.
    int full = believable(giant.integer("max_hp", monster->getInitialHp()));
    monster->setInitialHp(std::max(full, value("hp")));
    monster->setAtt(value("att"));
    monster->setDef(value("def"));
    readBlows(reply["process"]);

    if (isFirst) raid = reply.integer("raidno");
    else UserStatus::getInstance()->setHealth(-1);
    UserStatus::updateRaid(raid, reply.integer("point"), reply.integer("damage"));
    if (reply.has("raidlist")) Raid::setRaidList(reply["raidlist"]);
    if (!isFirst && reply.integer("active") != 0 && !blows.empty() && blows.back().dragonHp < 1)
        dragon->updateDStun(1);

    title->remove();
    setMonsterInfo();
    say(monster->getTalkIntro());
    addSpeedButton(false);
    then([this] { getFightSequence(); });
    LoginManager::save({}, {.loading = false});
    return true;
}

void AdventureRaidScene::readBlows(const Reply& process) {
    Blow blow{.dragonHp = dragon->getHp(), .monsterHp = monster->getHp()};
    for (const FightStep& step : readFightSteps(process)) {
        std::string_view type = step.type;
        blow.by = step.att == "C" ? Blow::ByDragon : Blow::ByMonster;
        blow.kind = type.starts_with("N2") ? Blow::Double
                  : type.starts_with("C")  ? Blow::Critical
                                           : Blow::Normal;
        blow.guard = type.ends_with("M") ? Blow::Dodged : type.ends_with("D") ? Blow::Blocked : Blow::Hit;
        blow.damage = step.damage[0];
        (blow.by == Blow::ByDragon ? blow.monsterHp : blow.dragonHp) = std::max(0, step.hp[0]);
        blows.push_back(blow);
    }
}

// --- blow by blow -----------------------------------------------------------------------------------------

namespace {

class RaidFigure : public SpineFigure {
public:
    bool init(const Monster& monster) {
        no = monster.getNo();
        return SpineFigure::init(monster, true);
    }
    void strike(Blow::Kind kind, double seconds) override {
        bool ofNewYear = no == 163 || no == 164;
        int attack = kind == Blow::Critical ? 2 : ofNewYear && roll(2) ? 3 : 1;
        play(format("att%d", kind == Blow::Critical ? 2 : 1), false);
        striking = add(Node::create());
        Sprite* blow = addEffect(ofNewYear ? format("at%d", attack + 1) : "att1_effect", 0.8f);
        double part = seconds / 14;
        blow->setOpacity(0);
        blow->run(sequence(fadeIn(2 * part), scaleTo(part, 1.1f), wait(4 * part), fadeOut(part)));
    }

    void hurt(double delay, double seconds) override {
        SpineFigure::hurt(delay, seconds);
        run(sequence(wait(delay), call([this] { play("hit", false); })));
    }

private:
    int no = 0;
};

}  // namespace

void AdventureRaidScene::setMonsterInfo() {
    monster->setMonsterSound();
    monsterProfile = add(CharacterProfileLayer::create(CharacterProfileLayer::Boss, *monster), {.z = panelZ});
    figure = make<RaidFigure>(*monster);
    monsterFigure = stage->add(figure.get(), {.at = middle, .tag = monsterTag});
    rest();
}

void AdventureRaidScene::rest() { figure->setTired(monster->getHp() * 10 < monster->getInitialHp() * 3); }

void AdventureRaidScene::getFightSequence() {
    if (blows.empty()) return finish();
    Blow blow = blows.front();
    blows.pop_front();
    present(blow);
}

std::string AdventureRaidScene::wordsOf(const Blow& blow) const {
    if (blow.by == Blow::ByDragon) {
        if (blow.guard == Blow::Blocked)
            return monster->getTalkDef() + "\n" + text("giveDamage", blow.damage);
        if (blow.guard == Blow::Dodged)
            return text("dragonAttackDodge", monster->getTalkFee(), monster->getName(), blow.damage);
        return text(blow.kind == Blow::Critical ? "dragonAttackCritical" : "dragonAttack", blow.damage);
    }
    if (blow.guard == Blow::Blocked) return text("monsterAttackBlocked", monster->getName(), blow.damage);
    if (blow.guard == Blow::Dodged) return text("monsterAttackDodge", monster->getName());
    // By its looks, which several giants can share.
    static constexpr std::pair<std::string_view, const char*> threats[] = {
        {"79", "raidMonsterCriGold"},  {"114", "raidMonsterCriDrago"}, {"115", "raidMonsterCriVolca"},
        {"116", "raidMonsterCriBlue"}, {"117", "raidMonsterCriWitch"}, {"118", "raidMonsterCriPup"},
        {"119", "raidMonsterCriPup"}};
    auto threat = std::ranges::find(threats, std::string_view(monster->getPhotoUrl()),
                                    &std::pair<std::string_view, const char*>::first);
    bool isThreat = blow.kind == Blow::Critical && threat != std::end(threats);
    return text("monsterAttacked", isThreat ? text(threat->second) : monster->getTalkAtt(), blow.damage);
}

// What misses isn't felt. That it does, or is blocked, is heard in place of the blow.
void AdventureRaidScene::myAttack(const Blow& blow) {
    bool isCritical = blow.kind == Blow::Critical;
    if (blow.guard == Blow::Hit)
        SoundManager::getInstance()->playEffect(isCritical ? dragon->getDragonMusic() : "att.mp3");
    double seconds = paced(isCritical ? 2 : 1);
    if (blow.guard != Blow::Dodged) seconds = showStrike(*dragon, blow.kind);
    else if (isCritical) showSkill(this, effectZ, *dragon);
    else glimpse(this, effectZ, Sprite::frame("adventure/attack_effect_large"), 1, {0, 0, 0, seconds});
    run(sequence(wait(seconds), call([this, blow] { judge(blow); })));
}

void AdventureRaidScene::fight(const Blow& blow) {
    Adventure::fight(blow);
    if (blow.by == Blow::ByMonster && blow.guard != Blow::Dodged)
        dragonProfile->run(Shake::create(paced(0.9), 16));
}

void AdventureRaidScene::showDamage(const Blow& blow) {
    removeNumbers();
    bool isMissed = blow.guard == Blow::Dodged;
    auto show = [&](int part, Point at, int tag, float scale, double delay) {
        leap(this, isMissed ? "miss" : std::to_string(part),
             blow.by == Blow::ByMonster    ? NumberColor::loss
             : blow.kind == Blow::Critical ? NumberColor::criticalHit
                                           : NumberColor::hit,
             {.at = at, .z = numberZ, .tag = tag, .scale = scale}, delay, speed);
    };
    if (blow.kind == Blow::Double && !isMissed) {
        int first = blow.damage / 2;
        show(first, {middle.x - 80, 255}, firstNumberTag, 0.8f, 0);
        show(blow.damage - first, {middle.x + 80, 330}, secondNumberTag, 0.8f, 0.2);
    } else {
        show(blow.damage, {middle.x, 330}, firstNumberTag,
             blow.kind == Blow::Critical && !isMissed ? 1 : 0.6f, 0);
    }
}

// The end is settled, so who is in a hurry sees its last blow next.
void AdventureRaidScene::onBackKey() {
    if (blows.size() > 1) blows.erase(blows.begin(), blows.end() - 1);
    nextStep();
}

// The server's list of blows ends the fight, whoever still stands.
void AdventureRaidScene::judge(const Blow&) {
    rest();
    if (blows.empty()) finish();
    else goOn([this] { getFightSequence(); });
}

// --- the end ----------------------------------------------------------------------------------------------

void AdventureRaidScene::finish() {
    constexpr int forVictory = 10200, forMeeting = 5000, forTrying = 200;
    removeNumbers();
    removeSpeedButton();
    thenHome();
    Reason why("레이드");
    if (monster->getHp() < 1) {
        say(monster->getTalkFEnd());
        monsterFigure->vanish();
        showVictory();
        UserStatus::increaseTotalRankPoint(forVictory);
    } else if (dragon->getHp() < 1) {
        say(monster->getTalkRun());
        UserStatus::increaseTotalRankPoint(isFirst ? forMeeting + forTrying : forTrying);
    } else {
        say(text("raidBothStand"));
    }
}

void AdventureRaidScene::openMap() { Screens::open({"Worldmap", 0, FromFight}, fade(1)); }
