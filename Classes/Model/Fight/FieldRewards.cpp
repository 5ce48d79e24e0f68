/*
 * Draws and books what a dragon brings home from a field: cards, eggs, items, experience and gold.
 * A table by field steers most draws, but the story, the tutorial and the event of the day can
 * overrule them. An item is chosen by drawPrize, booked by store and put into words by give. A won
 * fight goes through win, where charms, the run, the guild and missions raise the plain values
 * before learn and updateMoney take them. updateDragonExp holds that whole win in one database
 * scope.
 */
#include "Classes/Model/Fight/FieldRewards.h"

#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Database.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/Market.h"
#include "Classes/Manager/Random.h"
#include "Classes/Manager/SystemApp.h"
#include "Classes/Model/Dragon/DragonBook.h"
#include "Classes/Model/Dragon/DragonFolds.h"
#include "Classes/Model/Dragon/DragonGrowth.h"
#include "Classes/Model/Dragon/DragonRun.h"
#include "Classes/Model/Dragon/EggPiece.h"
#include "Classes/Model/Item/Card.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Item/ItemNo.h"
#include "Classes/Model/Player/GiftPoint.h"
#include "Classes/Model/Player/Guild.h"
#include "Classes/Model/Player/Honor.h"
#include "Classes/Model/Player/ScenarioManager.h"
#include "Classes/Model/Player/TutorialManager.h"
#include "Classes/Model/Player/UserStatus.h"
#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "engine/files/settings.h"

#include <algorithm>

using enum FieldType;

namespace {

// What there is to find in a field.
struct Finds {
    FieldType type;
    const char* element;  // of its eggs and cards
    const char* lying;    // the random table of what lies about
    const char* left;     // that of what monsters leave
    int eggPiece;         // the item from which on its pieces of temple eggs are numbered; 0: none
    int exp;              // of looking around: for each level of the dragon
};
constexpr Finds fieldFinds[] = {
    {Forest, "E", "A1N1", "F", 331, 10},         {Beach, "W", "A2N1", "S", 336, 15},
    {FireMountain, "F", "A3N1", "FM", 341, 100}, {SnowMountain, "w", "A4N1", "WT", 346, 200},
    {CloudCastle, "", "A5N1", "ST", 0, 1000},    {Rainbow, "L", "A6N1", "R", 356, 1500},
    {Altar, "D", "D3N1", "AD", 351, 1500},       {Tomb, "D", "D2N1", "GD", 351, 1500},
    {Tree, "D", "D1N1", "TD", 0, 1500},
};
constexpr Finds elsewhere{Forest, "", "A1N1", "AD", 0, 0}, deeper{Forest, "", "A1N1", "AD", 0, 1500};

// Matches the exact type and doesn't fold raid or war fields onto the map as FightField::of does,
// so a war field has no row here. The two fallbacks differ in exp: 1500 for each level in the deep
// and sky ranges, 0 for the rest.
const Finds& findsOf(FieldType type) {
    for (const Finds& finds : fieldFinds)
        if (finds.type == type) return finds;
    bool isDeep = isBetween(type, UnderDungeon, StoneReef) || isBetween(type, RuinedCastle, Tower5);
    return isDeep ? deeper : elsewhere;
}

// The first story's last chapters look for things in the fields.
constexpr int searching = 20;

}  // namespace

static bool isReef(FieldType type) { return isBetween(type, StarReef, StoneReef); }

namespace FieldRewards {

// --- cards and eggs ---------------------------------------------------------------------------------

std::optional<Found> findCard(const Exploration& way) {
    constexpr int rare[] = {100, 101, 102}, inTheirPlace = 43;
    std::string_view element = findsOf(way.type).element;
    int card = way.type == CloudCastle ? Card::getRandomCard({31, 39, 40, 73, 74, 77})
             : element.empty()         ? 0
                                       : Card::getRandomCard(element);
    // Fields of element D never hand out the three rare cards; a draw of 100, 101 or 102 becomes
    // card 43 before anything is booked.
    if (std::ranges::count(rare, card) && element == "D") card = inTheirPlace;
    Reason reason(FightField::of(way.type).reason());
    if (card > 0 && !Card::updateUserCard(card, 1)) return {};
    return Found{text("getCardSomething", Card::getCardName(card)), format("card/%d.jpg", card)};
}

// Whether the egg that a mole has dug out belongs in this field.
static bool suits(FieldType type, const Item& egg) {
    // Eggs 1 and 21 are the only ones that the cloud castle takes. The altar takes none. Elsewhere
    // the egg's element must be the field's, and the rainbow still refuses 1 and 21.
    constexpr int first = 1, second = 21;
    bool isOfClouds = egg.getNo() == first || egg.getNo() == second;
    if (type == CloudCastle) return isOfClouds;
    if (type == Altar || egg.getTypeStr() != findsOf(type).element) return false;
    // The tomb takes eggs without a special mark, the tree those with one: the same split that
    // getFoundEgg makes when it draws for them.
    if (type == Tomb || type == Tree) return (egg.getSpecial() != 0) == (type == Tree);
    return type != Rainbow || !isOfClouds;
}

// The egg counts only while MoleRand is 0 and MoleTime is at most 1800 old. An egg that doesn't
// suit the field stays in the settings, so that it can still turn up in another field within that
// time.
static Item* molesEgg(FieldType type) {
    constexpr int freshFor = 1800;
    if (settings::get("MoleRand", 0) != 0 || Clock::now() - settings::get("MoleTime", 0.0) > freshFor)
        return nullptr;
    Item* egg = Item::getEggByNo(settings::get("MoleDragonNo", 0));
    if (egg->getNo() == 0 || !suits(type, *egg)) return nullptr;
    // The egg is spent once it is chosen: with the time back at its default of 0, the next search
    // sees it as long stale.
    settings::set("MoleTime", 0.0);
    settings::flush();
    return egg;
}

// Only for the three reefs, as the row is the distance from StarReef. A number that stands twice
// in its row is twice as likely: in the first row 121 and 123 have two chances in five each, 122
// has one. Egg 188 is tried before that, at 5 in 1000.
static int drawSeaEgg(FieldType type) {
    constexpr int eggs[][5] = {
        {122, 123, 121, 121, 123}, {119, 120, 117, 117, 183}, {118, 118, 124, 115, 116}};
    if (type == StarReef && roll(1000) < 5) return 188;
    return eggs[static_cast<int>(type) - static_cast<int>(StarReef)][roll(5)];
}

// The order decides: the castle's room and the reefs have fixed sources, and the mole's egg goes
// before the field's own draws. Null means that there is no egg here.
static Item* getFoundEgg(const Exploration& way) {
    constexpr int first = 1, second = 21, any = -1, ordinary = 0, special = 1;
    auto draw = [&](std::string_view element, int group) {
        return Item::getRandomEgg(Item::EggDraw::Adventure, element, group);
    };
    std::string_view element = findsOf(way.type).element;
    // Rewards above 1000 are eggs, so 1121 stands for egg 121. The caller must send only such
    // rooms here.
    if (way.type == UnderCastle) return Item::getEggByNo(way.room.reward - 1000);
    if (isReef(way.type)) return Item::getEggByNo(drawSeaEgg(way.type));
    if (Item* egg = molesEgg(way.type)) return egg;
    if (way.type == CloudCastle) {
        // While the story searches, a player without egg 1 is sure to get it here, so that the
        // chapter can't hang on luck.
        if (ScenarioManager::getMyScenarioStatus() == searching && !haveEgg(first))
            return Item::getEggByNo(first);
        // In all 60% are ordinary eggs; of the other 40% four fifths are special ones and one
        // fifth is egg 1, which makes 32% and 8%.
        if (roll(5) > 1) return draw("w", ordinary);
        return roll(5) != 0 ? draw("w", special) : Item::getEggByNo(first);
    }
    if (way.type == Rainbow) {
        if (roll(1000) == 0) return Item::getEggByNo(187);
        Item* egg = draw(element, any);
        // Egg 1 belongs to the cloud castle, so a draw of it turns into egg 21 here.
        return egg && egg->getNo() == first ? Item::getEggByNo(second) : egg;
    }
    if (way.type == Tomb && roll(100) < 5) return Item::getEggByNo(71);
    if (element.empty()) return nullptr;
    if (way.type == SnowMountain) return draw(element, any);
    // Only the tomb gives ordinary eggs of D; the altar and the tree give special ones. The fields
    // that get past this line give special ones in two of five draws.
    if (element == "D") return draw(element, way.type == Tomb ? ordinary : special);
    return draw(element, roll(5) < 2 ? special : ordinary);
}

bool hasEggs(FieldType type) {
    // The types named here draw by rules of their own in getFoundEgg and not by the table's
    // element, so they have to be listed. A new field with such a rule must be added in both
    // places.
    return type == CloudCastle || type == UnderCastle || isReef(type) || *findsOf(type).element != '\0';
}

// The book is updated only after the egg has been stored. An egg without a dragon of its number,
// or one that can't be stored, counts as nothing found.
std::optional<Found> findEgg(const Exploration& way) {
    Item* egg = getFoundEgg(way);
    const Dragon* dragon = egg ? Dragon::getDragon(egg->getNo()) : nullptr;
    if (!dragon || !Item::updateUserItem(ItemType::Egg, egg->getNo(), 1, text(FightField::of(way.type).name)))
        return {};
    updateDragonBook(1, egg->getNo());
    return Found{text("getEggSomething", egg->getName()), format("egg/%d.png", pictureOf(dragon->getNo()))};
}

// --- items ------------------------------------------------------------------------------------------

namespace {

constexpr int newYearItem = ItemNo::firstSummons, mapleLeaf = GiftPoint::mapleLeaf, storyItem = 90;

// An aggregate, so that {item} alone means one piece with nothing taken for it.
struct Prize {
    int item = 0, amount = 1;
    int changedFor = 0;  // an item of the player's that goes for it
};

}  // namespace

// What some monsters leave while the story searches; 1: the usual.
static int getScenarioItemNoKey(const Exploration& way) {
    static constexpr struct {
        int monster;
        const char* table;
    } tables[] = {{2, "A1S1"},  {8, "A5S1"},  {58, "D1S1"}, {59, "D1S1"},
                  {10, "A2S1"}, {66, "D2S1"}, {56, "D2S2"}};
    if (!way.monster) return 1;
    for (auto& row : tables)
        if (row.monster == way.monster->getNo()) return Random::getInstance()->getRandomNumber(row.table);
    return way.type == Rainbow ? Random::getInstance()->getRandomNumber("A6S1") : 1;
}

// The tables are asked in turn, and a result of 1 or less passes on to the next: the story's, then
// the general one, then the field's own, which differs for a beaten monster and for what lies
// about. The treasure 92 is given once; who has it already gets 35.
static int drawItem(const Exploration& way) {
    constexpr int treasure = 92, itsPlace = 35;
    if (ScenarioManager::getMyScenarioStatus() >= searching)
        if (int item = getScenarioItemNoKey(way); item > 1) return item;
    int item = Random::getInstance()->getRandomNumber("AAS1");
    const Finds& finds = findsOf(way.type);
    if (item <= 1) item = Item::getAdventureRandomItemNo(way.monster ? finds.left : finds.lying);
    return item == treasure && Item::getMyEtcItem(treasure) ? itsPlace : item;
}

// Two monsters take a thing of the story and give another.
static std::optional<Prize> exchange(const Exploration& way) {
    // A chance of 10 is certain, since roll(10) stays below it; monster 13 makes its exchange in
    // three of ten cases. Nothing happens unless the player has the thing that is taken.
    static constexpr struct {
        int monster, takes, gives, chance;  // out of 10
    } exchanges[] = {{42, 149, 150, 10}, {13, 154, 155, 3}};
    if (!way.monster) return {};
    for (auto& [monster, takes, gives, chance] : exchanges)
        if (monster == way.monster->getNo() && Item::getMyEtcItem(takes) && roll(10) < chance)
            return Prize{.item = gives, .changedFor = takes};
    return {};
}

// A piece of a temple egg: pieces 4 and 5 in any case, 2 and 3 of the story's own egg while it looks for
// them.
static int drawEggPiece(const Exploration& way) {
    // The offset is 2 or 3 from the field's first number: the forest's 331 gives 333 or 334. The
    // chance is out of 1000, so usually 1%, and 40% for a piece that the story is after. A field
    // whose first number is 0 gives none, not even during the hunt.
    int piece = 2 + roll(2), first = findsOf(way.type).eggPiece, chance = 10;
    if (first == 0) return 0;
    int item = first + piece;
    if (ScenarioManager::getZezadScenarioStatus() == ScenarioManager::eggHunt &&
        ScenarioManager::checkScenarioEggPiece(piece)) {
        item = EggPiece::itemNo(ScenarioManager::getScenarioEggPieceType(), piece);
        chance = 400;
    }
    return roll(1000) < chance ? item : 0;
}

// At the altar, monsters leave the drinks of their kind.
static int drawDrink(const Exploration& way) {
    static constexpr struct { int monster, drink; } drinks[] = {{74, 190}, {75, 192}, {76, 194}, {77, 193}};
    // One won fight in five leaves a drink. Monsters without a row leave one of 195 to 199.
    if (way.type != Altar || !way.monster || roll(5) != 0) return 0;
    for (auto& row : drinks)
        if (row.monster == way.monster->getNo()) return row.drink;
    return 195 + roll(5);
}

// Only for the reefs, with rows in the order of the enum. The limits add up, so the shares are 25%
// stones, 30% item 301, 10% drinks, 30% the reef's own item and 5% egg pieces.
static int drawSeaItem(FieldType type) {
    static constexpr struct {
        int stones[2], drinks[3], own, eggPieces[4];
    } finds[] = {{{11, 13}, {196, 198, 199}, 210, {333, 334, 343, 344}},
                 {{14, 12}, {195, 198, 199}, 208, {338, 339, 348, 349}},
                 {{84, 87}, {197, 198, 199}, 209, {353, 354, 358, 359}}};
    const auto& reef = finds[static_cast<int>(type) - static_cast<int>(StarReef)];
    int luck = roll(100);
    return luck < 25 ? reef.stones[roll(2)]
         : luck < 55 ? 301
         : luck < 65 ? reef.drinks[roll(3)]
         : luck < 95 ? reef.own
                     : reef.eggPieces[roll(4)];
}

// On some days another thing lies where an item was.
static std::optional<Prize> drawEventItem() {
    const GameManager* game = GameManager::getInstance();
    if (game->event != 1 || roll(100) >= game->eventRate) return {};
    // One to three of them, or two, four or six where the market is small.
    return Prize{ItemNo::eventBall, (roll(3) + 1) * (Market::current().isSmall ? 2 : 1)};
}

// The first match wins, so the order is the priority. The story's start and the tutorial's fixed
// prizes come before any luck; the ordinary item is drawn next and is only kept if no exchange,
// late story item, egg piece, drink or event item takes its place.
static Prize drawPrize(const Exploration& way) {
    constexpr int afterStory = 21;
    int story = ScenarioManager::getMyScenarioStatus(), step = TutorialManager::getBasicTutorialNum(),
        package = ScenarioManager::getScenarioPackage();
    // Packages 1 and 3 start the story at the first find on the map, others in 66 of 100 cases.
    // saveScenario does the booking, which is why store lets this item pass.
    if (isMapField(way.type) && story == 0 && (package == 1 || package == 3 || roll(100) < 66)) {
        ScenarioManager::saveScenario(ScenarioType::Zureziz);
        return {storyItem};
    }
    if (way.monster && TutorialManager::getBasicTutorialBegin()) {
        if (way.type == Forest && way.isBoss && step == 5) return {5};
        if (way.type == Beach && !way.isBoss && step == 7) return {12};
    }
    int item = drawItem(way);
    if (auto exchanged = exchange(way)) return *exchanged;
    if (story > afterStory && roll(10) == 0) return {pick(std::vector{150, 153, 155, 157, 179, 180})};
    if (int piece = drawEggPiece(way)) return {piece};
    if (int drink = drawDrink(way)) return {drink};
    return drawEventItem().value_or(Prize{item});
}

// False: the player doesn't have it.
static bool store(const Prize& prize) {
    if (prize.item == storyItem) return true;  // the story has it
    if (prize.item == mapleLeaf) return GiftPoint::updateMapleCount(prize.amount), true;
    if (EggPiece::isItem(prize.item)) return Honor::onReceiveEggPiece(prize.item, prize.amount);
    // The new item and the one that goes for it share a scope, and commit is reached only if both
    // bookings worked, so the player can't lose one without getting the other.
    db::Scope scope;
    return Item::updateUserItemByNo(prize.item, prize.amount) &&
           (!prize.changedFor || Item::updateUserItemByNo(prize.changedFor, -1)) && scope.commit();
}

// Nothing is returned if the item is unknown or wasn't stored, and the guild's mission counts it
// only after it was stored.
static std::optional<Found> give(const Prize& prize) {
    Item* item = Item::getItemByNo(prize.item);
    if (!item || !store(prize)) return {};
    Guild::updateMission("I", prize.item);
    Found found{.picture = format("item/large/%s.png", item->getPhotoUrl().c_str())};
    if (prize.changedFor) {
        found.words = text("itemChanged", Item::getItemByNo(prize.changedFor)->getName(), item->getName());
    } else if (prize.item == newYearItem || prize.item == mapleLeaf) {
        found.words = text("getSomethingAmount", item->getName(), prize.amount);
    } else {
        found.words = text("getSomething", item->getName());
    }
    return found;
}

static std::optional<Found> findSeaItem(FieldType type) {
    Reason reason(text(FightField::of(type).name));
    // The event's item may take the place of what lies there. An egg piece is then stored as well,
    // and isEggPiece tells of the piece even though the words name the event's item.
    Prize lying{drawSeaItem(type)}, prize = drawEventItem().value_or(lying);
    bool isPiece = EggPiece::isItem(lying.item);
    if (isPiece && prize.item != lying.item) (void)store(lying);  // too rare to miss
    std::optional<Found> found = give(prize);
    if (!found) return {};
    found->words = text("somethingZurezizGet", Item::getItemByNo(prize.item)->getName(), prize.amount);
    found->isEggPiece = isPiece;
    return found;
}

std::optional<Found> findItem(const Exploration& way) {
    if (isReef(way.type)) return findSeaItem(way.type);
    Reason reason(FightField::of(way.type).reason());
    if (way.type != UnderCastle) return give(drawPrize(way));
    // Under the castle the room has settled the reward beforehand, so nothing is drawn but the
    // amount of the New Year item, 1 to 5.
    int item = way.room.reward;
    return give({item, item == newYearItem ? roll(5) + 1 : 1});
}

std::optional<Found> findNewYearItem() {
    Reason reason(FightField::of(FireMountain).reason());
    return give({newYearItem, roll(5) + 1});
}

bool meetsSeaStory(const Exploration& way) {
    constexpr int due = 2;
    // Only from the altar to the tree, and only while that story stands at 2. From package 2 on it
    // is certain, before that it comes in 5 of 100 cases.
    if (!isBetween(way.type, Altar, Tree) || ScenarioManager::getZezadScenarioStatus() != due) return false;
    return ScenarioManager::getScenarioPackage() >= 2 || roll(100) < 5;
}

// --- experience and gold ----------------------------------------------------------------------------

static int withPercent(int value, double percent) { return value + static_cast<int>(value * percent / 100); }

// With the charm that the dragon wears.
static int charmed(int value, const Dragon& dragon, std::string_view status) {
    // A charm works on one kind of gain only: its status must be the one asked for, so one for
    // gold leaves experience as it is.
    const Item* charm = Item::getMyAccItem(dragon.getAcc(0));
    return charm && charm->getStatus() == status ? withPercent(value, charm->getRate()) : value;
}

static int timesEvent(int exp) {
    const GameManager* game = GameManager::getInstance();
    return exp * game->goldAndExpMultiplier * game->expMultiplier2;
}

// Its spirit learns a hundredth of it in the sky.
static void teachSpirit(const Exploration& way, int exp, Gain& gain) {
    if (!isBetween(way.type, RuinedCastle, Tower5) || !SystemApp::hasSkyUpdate()) return;
    // Whole hundredths only: 250 teaches 2, and less than 100 teaches 0. The hook is called even
    // then.
    int learned = exp / 100;
    gain.spirit = fightHooks.spiritLearns(way.dragon->getTag(), learned);
    if (!gain.spirit.name.empty()) gain.words += "\n" + text("spirit_get_exp", gain.spirit.name, learned);
}

// At the last level there is nothing more to learn. A new one is stored as it is shown: until then the dragon
// keeps all that it has learned, so that it reaches the level with the next fight if the app ends.
static void learn(Dragon& dragon, int exp, bool eventCounts, Gain& gain) {
    // The stored and the held value differ on a new level. A dragon with 90 that learns 50 and
    // rises is stored with 140, without an event's factor, while the object carries only what
    // counts within the new level. eventCounts must go into both sums, or the stored total would
    // lead to another level than the one shown.
    constexpr int lastLevel = 40;
    int before = dragon.getDragonExp();
    dragon.setExp(before);
    gain.levelBefore = gain.level = dragon.getLevel();
    if (gain.level < lastLevel) {
        Progress progress = changeLevelAndExp(dragon, exp, gain.level, eventCounts);
        gain.level = progress.level;
        gain.exp = progress.level < lastLevel ? progress.exp : 0;
    }
    Dragon::updateExp(gain.isLevelUp() ? before + (eventCounts ? timesEvent(exp) : exp) : gain.exp);
    dragon.setExp(gain.exp);
}

// For the words and the Gain only; updateMoney is handed the gold without this factor.
static int timesGold(int gold) { return static_cast<int>(UserStatus::gainOf(gold)); }

// The change of the dragon's food for one exploration. War fields and the run under the castle
// leave it alone.
static constexpr int hunger = -12;

Gain getDragonExp(const Exploration& way, bool foundNothing) {
    Dragon& dragon = *way.dragon;
    // At level 10 the forest has a base of 100. That gives 25 to 50 with a find and 5 to 10
    // without, before charm, event and guild are added.
    int base = findsOf(way.type).exp * dragon.getLevel(), tenth = base / 10;
    int exp = foundNothing ? (roll(tenth) + tenth + 1) / 2 : (roll(base) + base + 1) / 4;
    exp = charmed(exp, dragon, "D_CHARM_EXP") * GameManager::getInstance()->goldAndExpMultiplier;
    exp = withPercent(exp, Guild::loadBufLevel(2));

    Gain gain{.words = text("getExp", timesEvent(exp))};
    teachSpirit(way, exp, gain);
    learn(dragon, exp, true, gain);
    if (!isWarField(way.type)) dragon.updateDFood(hunger);
    return gain;
}

static int withGuild(int gold) {
    // Three percent for each level of both buffs, one upon the other: 1000 gold with levels 2 and
    // 1 becomes 1060, then 1091.
    for (int buf : {1, 2}) gold = withPercent(gold, 3 * Guild::loadBufLevel(buf));
    return gold;
}

// This run pays gold alone. The levels in the Gain stay 0, so isLevelUp is false.
static Gain winInCastle(const Exploration& way, int gold) {
    gold = withPercent(gold, Guild::loadBufLevel(1));
    Reason reason(FightField::of(way.type).reason());
    (void)UserStatus::getInstance()->updateMoney(gold);
    return {.words = text("getNewDungeonGold", timesGold(gold)), .gold = timesGold(gold)};
}

// A fixed 10 experience that neither event nor charm changes; the mission bonuses don't reach this
// fight either.
static Gain winTutorial(const Exploration& way, int gold) {
    constexpr int exp = 10;
    gold = withGuild(gold);
    Gain gain{.words = text("getExp", exp) + "\n" + text("getGold", timesGold(gold))};
    learn(*way.dragon, exp, false, gain);
    way.dragon->updateDFood(hunger);
    TutorialManager::getInstance()->setIsAdventure(true);
    Reason reason(FightField::of(way.type).reason());
    (void)UserStatus::getInstance()->updateMoney(gold);
    return gain;
}

static Gain win(const Exploration& way, float bonusExp, float bonusGold) {
    Dragon& dragon = *way.dragon;
    const Monster& monster = *way.monster;
    int drop = monster.getDropGold(), exp = monster.getLevel() * monster.getMonsterExp();
    // Under the castle the gold follows from the room, 800 at stage 3. Elsewhere it is at least
    // half the monster's drop and less than the whole: a drop of 100 gives 50 to 99.
    int gold = way.type == UnderCastle ? way.room.stage * 100 + 500 : roll(drop / 2) + drop / 2;
    exp = charmed(exp, dragon, "D_CHARM_EXP");
    gold = charmed(gold, dragon, "D_CHARM_GOLD");
    gold = withPercent(gold, getBufAmount(RunBuf::Gold));
    if (way.type == UnderCastle) return winInCastle(way, gold);
    if (way.type == Tutorial) return winTutorial(way, gold);

    // The bonuses are fractions, 0.2 adding 200 to 1000. They are taken before withGuild, so the
    // guild raises the fight's own gold but not the missions' share.
    int moreExp = static_cast<int>(static_cast<float>(exp) * bonusExp);
    int moreGold = static_cast<int>(static_cast<float>(gold) * bonusGold);
    gold = withGuild(gold);
    Gain gain;
    gain.words = (bonusExp > 0 ? text("getExp2", timesEvent(exp), timesEvent(moreExp))
                               : text("getExp", timesEvent(exp))) +
                 "\n" +
                 (bonusGold > 0 ? text("getGold2", timesGold(gold), timesGold(moreGold))
                                : text("getGold", timesGold(gold)));
    gain.learned = timesEvent(exp + moreExp);
    gain.gold = timesGold(gold + moreGold);
    // The spirit learns nothing from fights in UnderPalace.
    if (way.type != UnderPalace) teachSpirit(way, exp + moreExp, gain);
    learn(dragon, exp + moreExp, true, gain);
    if (!isWarField(way.type)) dragon.updateDFood(hunger);
    Reason reason(FightField::of(way.type).reason());
    (void)UserStatus::getInstance()->updateMoney(gold + moreGold);
    return gain;
}

Gain updateDragonExp(const Exploration& way, float bonusExp, float bonusGold) {
    // If the commit fails, the Gain of the win is dropped and an empty one takes its place, so no
    // gold and no new level are shown.
    db::Scope scope;
    Gain gain = win(way, bonusExp, bonusGold);
    return scope.commit() ? gain : Gain{.words = text("nothing")};
}

}  // namespace FieldRewards
