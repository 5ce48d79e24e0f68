#include "Classes/Tower/TowerFloorScene.h"

#include "Classes/Common/Hub/Arrival.h"
#include "Classes/Common/Items/ChestDraw.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Random.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Item/ItemNo.h"
#include "Classes/Model/Player/SkyStory.h"
#include "Classes/Model/World/Monster.h"
#include "Classes/Tower/TowerFightRestartPopup.h"
#include "engine/base/text.h"
#include "engine/draw/skeleton.h"

using enum FieldType;

static const Screen screen{"TowerFloorScene", [](int floor) {
                               if (floor) TowerManager::getInstance()->setFloorDict(floor);
                               return TowerFloorScene::scene();
                           }};

bool TowerFloorScene::setUp(FieldType type) {
    PartyRules its = PartyRules::inTheSky("tower/join_floor.php", "TowerLobbyScene");
    if (type == Tower5) its.pause = PartyRules::AtThirty;
    its.pauseWords = "canHealDragon2";
    its.reason = "다크닉스 전투";
    return PartyFight::setUp(type, its);
}

void TowerFloorScene::setEvent() {
    bool isEmpty = fieldType == Tower1 ? roll(2) == 0 : roll(5) == 0;
    isEmpty ? showNothing() : showMonster();
}

// --- who waits there --------------------------------------------------------------------------------------

Monster* TowerFloorScene::guard() const {
    Monster* who = Monster::createWithMonsterNo(tower().monster);
    tower().setMonsterStat(*who);
    return who;
}

Monster* TowerFloorScene::meet() {
    isBoss = fieldType == Tower5;
    return guard();
}

Params TowerFloorScene::friendsParams() { return {{"monsterNo", std::to_string(tower().monster)}}; }

// The strength that the list tells is for the fields.
void TowerFloorScene::onGiant(const Reply&) { monster = guard(); }

void TowerFloorScene::showFightRunBtn() {
    PartyFight::showFightRunBtn();
    if (tower().canBeSplashed()) throwGhostWater();
}

void TowerFloorScene::throwGhostWater() {
    say(text(tower().isPriest() ? "priestSadMode" : "bearSadMode"));
    tower().splash();
    monster = guard();
    monsterProfile->remove();
    monsterFigure->remove();
    setMonsterInfo();
    once(0.5, [this] {
        if (Skeleton* bottle = add(Skeleton::create("tower/ghostWater.json", "tower/ghostWater.atlas"),
                                   {.at = middle, .z = effectZ}))
            bottle->play(0, "animation", false, [bottle] { bottle->run(removeSelf()); });
    });
}

void TowerFloorScene::useGhostWater() {
    if (tower().isSplashed) (void)Item::updateUserItemByNo(ItemNo::ghostWater, -1, "해골사제한테 던짐");
}

// --- the fight --------------------------------------------------------------------------------------------

void TowerFloorScene::addParams(Params& params) {
    addSpells(params);
    bool isOnPriest = tower().isSplashed && tower().isPriest();
    const std::pair<const char*, int> values[] = {{"f_no", tower().floor},
                                                  {"throwGhost", isOnPriest},
                                                  {"skullNum", tower().skulls},
                                                  {"knightNum", tower().knights},
                                                  {"crazy", tower().isSplashed && !isOnPriest},
                                                  {"resFight", tower().hasRestarted},
                                                  {"monsterNo", tower().monster},
                                                  {"mHp", monster->getHp()},
                                                  {"mAtt", monster->getAtt()},
                                                  {"mDef", monster->getDef()},
                                                  {"mode", hasPaused}};
    for (auto [name, value] : values) params.emplace_back(name, std::to_string(value));
}

bool TowerFloorScene::accept(const Reply& reply) { return reply.integer("rs") == 1; }

// Nobody has won: the dragons have learned something all the same.
void TowerFloorScene::onUndecided() {
    monster = nullptr;
    learn();
}

// --- victory ----------------------------------------------------------------------------------------------

// The server counts who is beaten, and opens what lies behind. Without an answer the way goes on, and it
// hears of it later.
static const Exchange victories{"tower victory", {.path = "tower/floor_defeat.php", .waiting = ""}};

// Each counts, also when the one before, which looks the same, hasn't been heard of yet.
void TowerFloorScene::report(Params what, Exchange::Then then) {
    what.emplace_back("f_no", std::to_string(tower().floor));
    what.emplace_back("_fight", newKey());
    victories.begin(this, {.form = std::move(what)}, std::move(then));
}

void TowerFloorScene::showFightWin() {
    removeNumbers();
    removeSpeedButton();
    stunFallen(false);
    useGhostWater();
    say(monster->getTalkFEnd());
    report({{"monsterNo", std::to_string(tower().monster)}},
           [this](const Exchange::End& end) { onWon(end.reply.integer("clear") == 1); });
}

void TowerFloorScene::onWon(bool clears) {
    clearFight();
    showVictory();
    changeSomebody();
    bool findsKey = clears && isBetween(fieldType, Tower2, Tower4) && tower().clearedLevel < tower().floor;
    tower().hasFoundKey = findsKey;
    if (findsKey || (fieldType == Tower1 && roll(2) == 0)) return then([this] { showItem(); });
    learn();
    if (fieldType != Tower5) return;
    constexpr int tries = 4;
    skyStory::beatCobra();
    then([this] { showReward(tries); });
}

// The wizards' last spell, and what the bear's rage does.
void TowerFloorScene::changeSomebody() {
    if (fieldType != Tower3 && fieldType != Tower4) return;
    const Member& member = pick(party);
    Point face{45, 45};
    if (fieldType == Tower4) {
        if (driveCrazy(*member.dragon))
            member.card->add(Sprite::frame("common/crazy_1_ef1"), {.at = face, .z = 3})
                ->run(forever(scaleTo(1, 2), scaleTo(1, 1)));
        return;
    }
    std::string spell = spellOf(tower().monster);
    if (!putSpell(*member.dragon, spell)) return;
    int color = static_cast<int>(std::string_view("ROYGB").find(spell)) + 1;
    auto smoke = [&](int part, Point at) {
        return member.card->add(Sprite::frame(format("common/darkspell_%d_ef%d", color, part)),
                                {.at = at, .z = 3});
    };
    smoke(1, face)->run(forever(rotateBy(2, 720)));
    for (auto [part, by] : {std::pair{2, Point{0, 30}}, {3, Point{20, 40}}})
        smoke(part, face + by)->run(together(moveBy(2, {0, 10}), fadeOut(3)));
}

// --- what there is to find --------------------------------------------------------------------------------

void TowerFloorScene::showItem() {
    clearParty();
    PartyFight::showItem();
}

std::optional<FieldRewards::Found> TowerFloorScene::take(Thing) {
    bool isKey = tower().hasFoundKey;  // which the server keeps
    Item* item = Item::getItemByNo(isKey ? TowerManager::floorKey : ItemNo::ghostWater);
    if (!item || (!isKey && !Item::updateUserItemByNo(item->getNo(), 1, text("bg_sky_tower")))) return {};
    return {{text("somethingZurezizGet", item->getName(), 1),
             format("item/large/%s.png", item->getPhotoUrl().c_str())}};
}

// The first floor's key lies in such a room.
void TowerFloorScene::showNothing() {
    say(text("nothing"));
    then([this] {
        showGain(FieldRewards::getDragonExp(way(), true));
        thenHome();
        if (fieldType == Tower1 && roll(20) == 0) searchRoom();
    });
}

void TowerFloorScene::searchRoom() {
    then(nullptr);
    auto onSearched = [this](const Exchange::End& end) {
        tower().hasFoundKey = end.reply.integer("clear") == 1 && tower().clearedLevel < 1;
        if (tower().hasFoundKey) then([this] { showItem(); });
        else thenHome();
    };
    report({}, onSearched);
}

// --- defeat -----------------------------------------------------------------------------------------------

// Once in a visit they can get up again, with half of their strength.
void TowerFloorScene::showFightLose() {
    if (tower().hasRestarted) return PartyFight::showFightLose();
    tower().hasRestarted = hasPaused = true;
    for (const Member& member : party) member.dragon->setHp(member.best() / 2);
    auto restart = [this](const Reply& fight) {
        for (const Member& member : party) member.showHp(paced(0.5));
        (void)onReply(fight);  // no refusal gets here
    };
    auto end = [this] {
        for (const Member& member : party) member.dragon->setHp(0);
        PartyFight::showFightLose();
    };
    TowerFightRestartPopup::create(fightParams(), restart, end)->show(this);
}

void TowerFloorScene::onLost() {
    stunFallen(true);
    useGhostWater();
}

// --- behind the cobra -------------------------------------------------------------------------------------

// The beast below the palace is sealed at the same time. The chests don't wait for it for ever.
void TowerFloorScene::showReward(int tries) {
    auto again = [this, tries] { showReward(tries - 1); };
    auto onSeal = [=, this](const Reply& reply) {
        if (reply.integer("r", 1) == 0 && tries > 1) once(1, again);
        else openChests();
    };
    askServer("slayer/slayer_check_seal.php", {{"is_seal", "1"}}, onSeal, [this] { openChests(); });
}

void TowerFloorScene::openChests() {
    clearParty();
    child(logTag)->setVisible(false);
    auto goOn = [this] {
        child(logTag)->setVisible(true);
        learn();
    };
    ChestDraw::create(Chests::Tower, whileAlive(this, goOn))->show(this, false);
}

// What the story has waited for is told at the castle.
void TowerFloorScene::openMap() {
    if (fieldType == Tower5 && skyStory::goesOnAtOnce())
        Screens::open({"SkyCastleScene", 0, FromFight}, fade(1));
    else Screens::open(rules.map, fade(0.3));
}
