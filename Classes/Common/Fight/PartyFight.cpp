#include "Classes/Common/Fight/PartyFight.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Fight/FightEffects.h"
#include "Classes/Common/Fight/GiantFigure.h"
#include "Classes/Common/Fight/TeamMateRefreshPopup.h"
#include "Classes/Common/Hub/Arrival.h"
#include "Classes/Common/Pictures/DragonPictures.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/Random.h"
#include "Classes/Manager/SoundManager.h"
#include "Classes/Model/Dragon/DragonBook.h"
#include "Classes/Model/Item/Card.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Item/ItemNo.h"
#include "Classes/Model/Player/GiftPoint.h"
#include "Classes/Model/Player/Guild.h"
#include "Classes/Session/Request.h"
#include "engine/base/text.h"
#include "engine/draw/sprite.h"

#include <algorithm>

static constexpr float aboveCards = 78;

PartyRules PartyRules::inTheSky(const char* join, const char* map) {
    static constexpr auto bots = "sky/friend_list_sky_party_random.php";
    return {.steps = PartySteps::OfEverybody,
            .strength = StrengthForm::Totals,
            .friends = "sky/friend_list_sky_party.php",
            .bots = bots,
            .join = join,
            .team = {.tabs = TeamOptions::Lenders,
                     .spells = true,
                     .reroll = bots,
                     .care = PlaceAtSeeStatus::SkyCastle},
            .lentFrom = 30,
            .speaks = true,
            .map = map,
            .countsAsGift = true,
            .isGiant = false};
}

bool PartyFight::setUp(FieldType type, const PartyRules& its) {
    if (!Adventure::setUp(type)) return false;
    rules = its;
    addExit();
    // Only a fight offers it again: beside a find it looked like the way on, and cost the find.
    then([this] {
        exit->setVisible(false);
        setEvent();
    });
    return true;
}

std::string PartyFight::placeName() const { return rules.place ? text(rules.place) : Adventure::placeName(); }

void PartyFight::countVisit() {
    if (rules.isVisit) Adventure::countVisit();
}

void PartyFight::openMap() {
    if (Director::get().sceneCount() > 1) return Director::get().pop(fade(0.5));
    Screens::open({rules.map, 0, FromFight}, fade(1));
}

// How a fight ends is settled as it begins, so who leaves it sees its last blow next.
void PartyFight::quit() {
    if (!isReplaying && isOver) return nextStep();
    if (!isReplaying) {
        if (rules.isVisit) countVisit();  // also of who turns back
        return goHome();
    }
    while (blows.size() > 1 && !bringsRest(blows.front())) blows.pop_front();
    nextStep();
}

// Nothing goes on here without the server.
void PartyFight::giveUp(const char* why) {
    notice(why, whileAlive(this, [this] { goHome(); }));
}

// --- who comes along -------------------------------------------------------------------------------------

void PartyFight::showMonster() {
    playFightMusic(isBoss || rules.isGiant);
    monster = meet();
    askForFriends();
}

void PartyFight::askForFriends() {
    exit->setVisible(true);
    PartyLists lists{.own = Dragon::getMyDragons(Dragon::Mine::GrownOthers)};
    int number = rules.firstLender;
    for (auto& own : lists.own) {
        if (own->getLevel() >= rules.lentFrom) own->setFriendNo(number);
        --number;
    }
    if (!rules.friends) return pickTeam(std::move(lists));
    auto onFriends = [this, lists](const Reply& reply) mutable {
        int tag = 0;
        for (Reply member : reply["friends"])
            if (Dragon* lent = readLent(member, Dragon::Owner::Friend, ++tag)) lists.friends.push_back(lent);
        if (monster) {
            monster->setHp(reply.integer("zurezizhp", monster->getHp()));
            monster->setAtt(reply.integer("zurezizatt", monster->getAtt()));
            monster->setDef(reply.integer("zurezizdef", monster->getDef()));
            monster->setLevel(dragon->getLevel());
            onGiant(reply);
        }
        askForBots(std::move(lists));
    };
    askServer(rules.friends, friendsParams(), onFriends);
}

void PartyFight::askForBots(PartyLists lists) {
    auto onBots = [this, lists](const Reply& reply) mutable {
        lists.bots = readBots(reply);
        rules.team.rerolls = reply.integer("refreshCnt", rules.team.rerolls);
        pickTeam(std::move(lists));
    };
    Params params = botsParams();
    params.emplace_back("refresh", "0");
    askServer(rules.bots, params, onBots);
}

void PartyFight::pickTeam(PartyLists lists) {
    if (monster) {
        monster->setInitialHp(monster->getHp());
        setMonsterInfo();
        monsterProfile->setVisible(false);
    }
    child(logTag)->setVisible(false);
    auto onChosen = [this](TeamPicker::Cards cards) { setTeam(cards); };
    picker = add(TeamPicker::create(std::move(lists), rules.team, std::move(onChosen)), {.z = logZ});
}

void PartyFight::setTeam(const TeamPicker::Cards& cards) {
    std::exchange(picker, nullptr)->remove();
    for (size_t i = 0; i < party.size() && i < cards.size(); ++i) {
        party[i] = {.dragon = cards[i]->getDragon(), .card = cards[i]};
        if (rules.strength == StrengthForm::Totals) lift(party[i]);
        cards[i]->showIcons({}, false);
        add(cards[i].get(), {.z = numberZ});
    }
    dragon = party[0].dragon;
    moveExit();
    if (monsterProfile) monsterProfile->setVisible(true);
    child(logTag)->setVisible(true);
    moveLog(aboveCards);
    showFightRunBtn();
}

// Where the game itself reckons what the dragons lend each other.
void PartyFight::lift(Member& member) {
    Dragon& one = *member.dragon;
    apply(member.card->getBonuses(), one);
    member.full = one.getInitialHp() + one.getBonusHp(true);
    member.extra = one.getTotalHp() - member.full;
    one.setHp(member.best());
    member.showHp(0);
    int att = one.getAtt() + one.getBonusAtt(true), def = one.getDef(true) + one.getBonusDef(true);
    member.card->showStrength(att, one.getTotalAtt() - att, def, one.getTotalDef() - def);
}

void PartyFight::moveLog(float y) { child(logTag)->setPosition({middle.x, y}); }

MonsterFigure* PartyFight::makeFigure() { return SpineFigure::create(*monster, isBoss); }

void PartyFight::setMonsterInfo() {
    monster->setMonsterSound();
    monsterProfile =
        add(CharacterProfileLayer::create(CharacterProfileLayer::Enemy, *monster), {.z = panelZ});
    // The whole giant stands above the words.
    Point at = middle + Point{0, 72};
    monsterFigure = stage->add(makeFigure(), {.at = at, .tag = monsterTag, .scale = 0.75f});
    aim = add(Node::create(), {.at = at, .z = effectZ});
}

void PartyFight::showFightRunBtn() {
    say(text("monsterFightComment"));
    Menu* choice = add(Menu::of(), {.z = buttonZ, .tag = choiceTag});
    auto choose = [this](bool fights) {
        return [this, fights] {
            child(choiceTag)->remove();
            fights ? requestFight() : runFromMonster();
        };
    };
    auto fight = MenuItemCustom::create("language/bt_fight", choose(true));
    choice->add(fight, {.at = {615, choiceY}});
    choice->add(MenuItemCustom::create("language/bt_exit", choose(false)),
                {.at = {622 + fight->width(), choiceY}});
}

// --- the server's fight ----------------------------------------------------------------------------------

void PartyFight::addGiant(Params& params) const {
    params.emplace_back("zureZizHp", std::to_string(monster->getHp()));
    params.emplace_back("zureZizAtt", std::to_string(monster->getAtt()));
    params.emplace_back("zureZizDef", std::to_string(monster->getDef()));
    params.emplace_back("user_no", std::to_string(GameManager::getInstance()->getUserNo()));
}

void PartyFight::addSpells(Params& params) const {
    for (size_t i = 0; i < party.size(); ++i)
        for (int slot : {1, 2})
            params.emplace_back(format("m%d%zu", slot, i + 1), party[i].dragon->getMagic(slot));
}

void PartyFight::offerModes(float x, std::initializer_list<Mode> modes) {
    say(text("chooseDifficulty"));
    Menu* choice = add(Menu::of(), {.z = buttonZ, .tag = choiceTag});
    for (const auto& [picture, number] : modes) {
        auto choose = [this, number = number] {
            child(choiceTag)->remove();
            mode = number;
            requestFight();
        };
        x += choice->add(MenuItemCustom::create(picture, choose), {.at = {x, choiceY}})->width() + 7;
    }
}

void PartyFight::addMode(Params& params) const {
    params.emplace_back("fight_mode", std::to_string(mode));
    params.emplace_back("fight_state", hasPaused ? "1" : "0");
    addGiant(params);
}

Params PartyFight::fightParams() {
    Params params;
    bool isTotal = rules.strength == StrengthForm::Totals;
    for (size_t i = 0; i < party.size(); ++i)
        addStats(params, *party[i].dragon, isTotal && hasPaused ? StrengthForm::Left : rules.strength,
                 std::to_string(i + 1));
    for (size_t i = 1; i < party.size(); ++i) {
        int lender = party[i].dragon->getFriendNo();
        params.emplace_back("friend_no" + std::to_string(i),
                            std::to_string(lender < 0 ? lender + 1 : lender));
    }
    addParams(params);
    return params;
}

// The way here has cost energy, and the fight may be fought already when its answer is lost: asked again, the
// server tells of the same one. One that knows no repeats fights anew, which is no worse than another way
// here.
void PartyFight::requestFight(std::function<void()> givenUp) {
    if (!givenUp) givenUp = [this] { goHome(); };
    auto answered = [=, this](const Reply& reply) {
        if (!onReply(reply)) notice("networkError2", whileAlive(this, givenUp));
    };
    askServer(rules.join, repeatable(fightParams(), newKey()), answered, givenUp);
}

// Of five lines.
static std::string oneOf(const char* family) { return text(family + std::to_string(1 + roll(5))); }

bool PartyFight::onReply(const Reply& reply) {
    if (reply["process"].size() == 0) return false;
    say(oneOf("zureZizAttackStart"));
    if (!accept(reply)) return false;
    exit->setVisible(true);
    isReplaying = true;
    std::array<int, 3> hp{};
    for (size_t i = 0; i < party.size(); ++i) hp[i] = party[i].dragon->getHp();
    blows = readPartyBlows(reply["process"], rules.steps, hp, monster->getHp());
    removeSpeedButton();
    fightLog->showAllText();
    once(1.5, [this] { startFight(); });
    return true;
}

bool PartyFight::acceptHalf(const Reply& reply) {
    for (size_t i = 0; i < party.size() && !hasPaused; ++i) {
        Dragon& one = *party[i].dragon;
        auto lent = [&](const char* value) { return reply.integer((value + std::to_string(i + 1)).c_str()); };
        party[i].full = one.getHp() + one.getBonusHp();
        party[i].extra = lent("dragonHp");
        one.setHp(party[i].best());
        party[i].showHp(0);
        party[i].card->showStrength(one.getAtt() + one.getBonusAtt(), lent("dragonAtt"),
                                    one.getDef() + one.getBonusDef(), lent("dragonDef"));
    }
    bool isLifted = reply.integer("bufSuccess") != 0;
    if (isLifted) say(text("bufSucceeded"));
    readReward(reply);
    return isLifted;
}

// --- blow by blow ----------------------------------------------------------------------------------------

void PartyFight::getFightSequence() {
    if (blows.empty()) return onUndecided();
    PartyBlow blow = blows.front();
    blows.pop_front();
    monster->setHp(blow.giant.hp);
    for (size_t i = 0; i < party.size(); ++i) party[i].dragon->setHp(blow.party[i].hp);
    show(blow);
    showNumbers(blow);
}

std::string PartyFight::wordsFor(const PartyBlow& blow) const {
    static constexpr const char *giants[] = {"zureZizAttackNormal", "zureZizAttackCriticalOne",
                                             "zureZizAttackAll", "zureZizAttackCritical"},
                                *dragons[] = {"dragonAttackNormal", "dragonAttackCritical", "dragonAttackAll",
                                              "dragonAttackDouble"};
    auto isHit = [](const PartyBlow::Side& side) { return side.guard == Blow::Hit; };
    Blow::Guard guard = blow.giant.guard;
    if (blow.isByGiant() && !std::ranges::all_of(blow.party, isHit)) return oneOf("dragonAttackBlock");
    if (blow.isByGiant()) return rules.speaks ? monster->getTalkAtt() : oneOf(giants[blow.kind - 1]);
    if (rules.speaks && guard != Blow::Hit)
        return guard == Blow::Blocked ? monster->getTalkDef() : monster->getTalkFee();
    return oneOf(guard == Blow::Blocked ? "zureZizAttackBlock" : dragons[blow.kind - 1]);
}

void PartyFight::show(const PartyBlow& blow) {
    say(wordsFor(blow));
    monsterProfile->showHp(monster->getHp(), monster->getInitialHp(), 0, paced(0.6));
    for (const Member& member : party) member.showHp(paced(0.5));
    if (blow.isByGiant()) {
        bool isBlocked =
            std::ranges::any_of(blow.party, [](auto& side) { return side.guard == Blow::Blocked; });
        // Only giants swing as widely at who blocks.
        Blow::Kind kind = isBlocked && !rules.isGiant ? Blow::Normal : blow.kind;
        return showMonsterStrike(kind, !isBlocked, [this, blow] { decide(blow); });
    }
    const Member& striker = party[blow.by - 1];
    SoundManager::getInstance()->playEffect(striker.dragon->getDragonMusic());
    striker.card->leap(paced(1));
    Blow::Kind kind = blow.kind == PartyBlow::AllOut ? Blow::Critical : blow.kind;
    double seconds = showStrike(*striker.dragon, kind, paced(1));
    run(sequence(wait(seconds), call([this, blow] { decide(blow); })));
}

void PartyFight::showNumbers(const PartyBlow& blow) {
    removeNumbers();
    if (!blow.isByGiant()) showMonstersLoss(blow.giant.damage, blow.kind, blow.giant.guard);
    for (size_t i = 0; i < party.size(); ++i) {
        const PartyBlow::Side& side = blow.party[i];
        if (side.healed > 0)
            party[i].card->showNumber(std::to_string(side.healed), NumberColor::healed, paced(1));
        if (!side.isStruck) continue;
        bool isMissed = side.guard == Blow::Dodged;
        party[i].card->showNumber(isMissed ? "miss" : std::to_string(side.damage), NumberColor::loss,
                                  paced(1));
        if (side.guard != Blow::Hit) continue;
        if (rules.team.care) party[i].card->flash();
        else party[i].card->showHurt(paced(1));
    }
}

void PartyFight::decide(const PartyBlow& blow) {
    bool isOver = blow.isWon() || blow.isLost();
    if (rules.countsAsGift && isOver) GiftPoint::updateGiftPoint(1);
    if (blow.isWon()) monsterFigure->vanish();
    exit->setVisible(!isOver);
    goOn([this, blow] {
        if (blow.isWon()) showFightWin();
        else if (blow.isLost()) showFightLose();
        else if (bringsRest(blow)) rest();
        else getFightSequence();
    });
}

// --- the pause -------------------------------------------------------------------------------------------

bool PartyFight::bringsRest(const PartyBlow& blow) const {
    int tenths = blow.giant.hp * 10, limit = monster->getInitialHp() * 3;
    if (hasPaused || rules.pause == PartyRules::Never || blow.isByGiant()) return false;
    return rules.pause == PartyRules::AtThirty ? tenths <= limit : tenths < limit;
}

static bool isLeaves(const Reward& one) { return one.kind == Reward::Item && one.no == GiftPoint::mapleLeaf; }

std::string PartyFight::reasonOf(const Reward& one) const {
    const FightField& field = FightField::of(fieldType);
    if (!rules.reason.empty()) return rules.reason;
    return one.kind == Reward::Card ? field.reason() : text(field.name);
}

// The second half has a reward of its own.
void PartyFight::rest() {
    hasPaused = true;
    isReplaying = false;
    if (reward) {
        Reason why(reasonOf(*reward));
        if (isLeaves(*reward)) GiftPoint::updateMapleCount(-reward->amount);
        else if (!reward->takeBack()) logLine("The first half's reward stays");
        reward.reset();
    }
    say(text(rules.pauseWords, monster->getName()));
    removeSpeedButton();
    monsterFigure->raiseShield();
    tendDragons();
}

// There is no exit: the way out leads through the second half, so that an impatient tap loses nothing. Only
// when the server can't be reached, one may go.
void PartyFight::tendDragons() {
    exit->setVisible(false);
    for (Member& member : party) member.card->offerHeal([this, &member] { heal(member); });
    auto retry = whileAlive(this, [this] {
        tendDragons();
        exit->setVisible(true);
    });
    auto goOn = [this, retry] {
        child(choiceTag)->remove();
        for (Member& member : party) member.card->offerHeal({});
        requestFight(retry);
    };
    Node* log = child(logTag);
    add(Menu::of(), {.z = buttonZ, .tag = choiceTag})
        ->add(MenuItemCustom::create("language/bt_battle_start", goOn),
              {.at = {790, log->getPosition().y + log->height() + 5}, .anchor = {1, 0}});
}

void PartyFight::heal(Member& member) {
    constexpr int life = 50;
    int stone = Item::elementNo[static_cast<size_t>(member.dragon->getType()) - 1];
    int hp = member.dragon->getHp(), stones = Item::getItemInfo(stone);
    const char* why = stones <= 0                 ? "zurezizElementFail"
                    : hp >= member.best()         ? "zurezizElementFailMsg1"
                    : hp <= 0                     ? "zurezizElementFailMsg2"
                    : member.heals >= rules.heals ? rules.noMoreHeals
                                                  : nullptr;
    if (why) return say(text(why));
    if (!Item::updateUserItemByNo(stone, -1, rules.healReason ? rules.healReason : rules.reason))
        return notice("systemError");
    ++member.heals;
    member.dragon->setHp(std::min(hp + life, member.best()));
    member.showHp(0.5);
    say(text("zurezizElement", stones - 1));
}

// A server that forgets the end leaves nobody waiting.
void PartyFight::onUndecided() { giveUp("networkError2"); }

// --- the end ---------------------------------------------------------------------------------------------

void PartyFight::clearParty() {
    removeNumbers();
    removeSpeedButton();
    clearFight();
    for (Member& member : party)
        if (member.card) member.card->remove();
    moveLog(10);
}

void PartyFight::stunFallen(bool cured) {
    for (Member& member : party) {
        Dragon& one = *member.dragon;
        if (one.isLent() || one.getHp() > 0) continue;
        one.updateDStun(1);
        if (!cured) continue;
        one.updateCrazy(0);
        one.resetDragonBlackMagic();
    }
}

void PartyFight::showFightWin() {
    clearParty();
    showVictory();
    say(monster->getTalkFEnd());
    if (!reward) return then([this] { learn(); });
    then([this] {
        if (reward->kind == Reward::Card) showCard();
        else if (reward->kind == Reward::Egg) showEgg();
        else showItem();
    });
}

void PartyFight::showFightLose() {
    clearParty();
    onLost();
    showDefeated();
    say(text("lostEscaped", monster->getName(), placeName()));
    thenHome();
}

// --- what it brings --------------------------------------------------------------------------------------

void PartyFight::readReward(const Reply& reply) {
    if (!reply.has("rewardType")) return;
    // The player has one dark box at most.
    std::string ending = reply.integer("rewardNo") == ItemNo::darkBox && reply.text("rewardType") == "ETC" &&
                                 Item::getMyEtcItem(ItemNo::darkBox)
                           ? "2"
                           : "";
    reward =
        Reward::of(reply.text(("rewardType" + ending).c_str()), reply.integer(("rewardNo" + ending).c_str()),
                   reply.integer(("rewardAmount" + ending).c_str()));
    if (reward->kind == Reward::Card) reward->amount = 1;
    if (isLeaves(*reward)) return GiftPoint::updateMapleCount(reward->amount);
    Reason why(reasonOf(*reward));
    if (!reward->give()) reward.reset();
}

std::optional<FieldRewards::Found> PartyFight::take(Thing kind) {
    if (!reward) return Adventure::take(kind);
    int no = reward->no;
    if (reward->kind == Reward::Card)
        return {{text("getCardSomething", Card::getCardName(no)), format("card/%d.jpg", no)}};
    if (reward->kind == Reward::Egg) {
        const Dragon* egg = Dragon::getDragon(no);
        updateDragonBook(1, no);
        return {{text("getEggSomething", Item::getEggByNo(no)->getName()),
                 format("egg/%d.png", egg ? getSpriteNo(*egg) : no)}};
    }
    Item* item = Item::getItemByNo(no);
    if (!item) return {};
    return {{text("somethingZurezizGet", item->getName(), reward->amount),
             format("item/large/%s.png", item->getPhotoUrl().c_str())}};
}

FieldRewards::Gain PartyFight::gain() const {
    bool isCard = reward && reward->kind == Reward::Card;
    return isCard && !rules.cardsTeach ? FieldRewards::Gain{.words = text("getExp", 1)} : Adventure::gain();
}
