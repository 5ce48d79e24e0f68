/*
 * Makes a player who has already come some way, by writing dragons, items, money and progress in
 * the stories to the game's database. Most of it goes through the game's own model, and plain SQL
 * sets the money and the chapters. becomeExperienced() puts a whole player together from the
 * smaller functions and the tables here. Each function gives false as soon as a step fails, and
 * where a scope is open its commit comes last, after all the steps.
 */
#include "desktop/player.h"

#include "Classes/Manager/Database.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Dragon/DragonBook.h"
#include "Classes/Model/Dragon/DragonGrowth.h"
#include "Classes/Model/Dragon/Spirit.h"
#include "Classes/Model/Item/Card.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/ScenarioManager.h"
#include "Classes/Model/Player/TutorialManager.h"
#include "Classes/Model/Player/UserStatus.h"

namespace player {

static constexpr auto reason = "a ready player";

// The stats that a dragon has at a level if it grew as well as it can. It also sets the capsule on
// the dragon it is given, before the growth is asked for.
static Dragon::Stats grown(Dragon* dragon, int level, int capsule) {
    dragon->setCapsule(capsule);
    if (capsule == 0) {
        const Species& kind = dragon->getSpecies();
        int levels = level - 1;
        // With 10 hp in the species and a growth of 3, level 5 gives 10 - 1 + 4 * 3 = 21.
        return {kind.hp - 1 + levels * getMaxHp(*dragon), kind.att - 1 + levels * getMaxAtt(*dragon),
                kind.def - 1 + levels * getMaxDef(*dragon)};
    }
    constexpr int best = 1, secondBegins = 20;
    // Counts the steps since the capsule's growth began: level 40 makes 20 steps with the second
    // capsule, level 36 makes 35 with the first.
    int levels = level - (capsule == 2 ? secondBegins : 1);
    return {
        getChangeDefaultHP(*dragon, best, capsule) + levels * getChangeUpgradeHP(*dragon, best, capsule),
        getChangeDefaultATT(*dragon, best, capsule) + levels * getChangeUpgradeATT(*dragon, best, capsule),
        getChangeDefaultDEF(*dragon, best, capsule) + levels * getChangeUpgradeDEF(*dragon, best, capsule)};
}

bool own(int species, int level, int capsule) {
    // The main dragon is noted before the new one arrives, so that it can be chosen again at the
    // end.
    Ref<Dragon> kind = Dragon::getDragon(species), main = Dragon::getVisibleDragon();
    if (!kind || level < 1 || capsule < 0 || capsule > kind->getSpecies().capsuleSteps) return false;
    db::Scope scope;
    if (!(level == 1 ? Dragon::hatchDragon(species)
                     : Dragon::rewardedDragon(species, grown(kind, level, capsule), capsule, level)))
        return false;
    // Takes for granted that the newest dragon stands at the front of the list.
    Ref<Dragon> own = Dragon::getMyDragons().front();
    // The book gets each stage up to the present one, as if the dragon had been seen growing up.
    for (int stage = 1; stage <= getBookStage(*own); ++stage) updateDragonBook(stage, species);
    constexpr int grownUp = 30, bosses = 6;
    // Below level 30 the loop doesn't run at all. The dragon is fetched by its tag for each boss,
    // not kept from one round to the next.
    for (int boss = 0; level >= grownUp && boss < bosses; ++boss)
        Dragon::getMyDragonByTag(own->getTag())->updateBossCleared();
    // A new dragon becomes the main one only if there was none before.
    return Dragon::setVisibleDragon(main ? main->getTag() : own->getTag()) && scope.commit();
}

bool have(int item, int count) {
    constexpr int piece = 330, pieces = 30;  // of six eggs
    if (item < piece || item >= piece + pieces) return Item::updateUserItemByNo(item, count, reason);
    // Five pieces to an egg, both counted from 1: item 337 is 7 after the first, so 7 / 5 + 1 = 2
    // and 7 % 5 + 1 = 3, the third piece of the second egg.
    return Item::updateEggPiece((item - piece) / 5 + 1, (item - piece) % 5 + 1, count);
}

// Sets the amount and doesn't add to it. There is no condition, so each row of the table gets it.
bool setGold(int amount) { return db::exec("player::setGold", "UPDATE TB_USER SET MONEY_CHAR = ?", amount); }
bool setDiamonds(int amount) {
    return db::exec("player::setDiamonds", "UPDATE TB_USER SET CASH_CHAR = ?", amount);
}

bool tell(std::string_view story, int chapter) {
    if (story == "tutorial") return TutorialManager::updateBasicTutorialNum(chapter);
    // The first statement makes a row if the table has none; without it the update would find
    // nothing to change.
    if (story == "zezad")
        return db::storeOnly("player::tell",
                             "INSERT INTO TB_ZEZAD_SCENARIO (STATUS) SELECT -1 "
                             "WHERE NOT EXISTS (SELECT 1 FROM TB_ZEZAD_SCENARIO)",
                             "UPDATE TB_ZEZAD_SCENARIO SET STATUS = ?", chapter);
    // A story with another name gets 0, and the function then gives false without writing.
    int number = story == "zureziz" ? 1 : story == "sky" ? 5 : 0;
    bool begins = story == "sky" && !db::columns("TB_SKY_SCENARIO").empty();  // older apps don't know it
    // For the sky the parameter is set before the chapter, and if that fails the chapter isn't
    // written.
    return number && (!begins || ScenarioManager::updateScenarioParameter(0)) &&
           db::exec("player::tell", "INSERT OR REPLACE INTO TB_SCENARIOS VALUES (?, ?)", number, chapter);
}

// --- the experienced one ----------------------------------------------------------------------------------

namespace {
struct Grown {
    int species, level, capsule;
};
}  // namespace

// Two of each element, and one more; the first is the main one.
static constexpr Grown dragons[] = {
    {25, 40, 2}, {17, 38, 2}, {2, 38, 2},  {3, 36, 2},  {4, 36, 1},  {5, 35, 1},  {6, 35, 1},
    {8, 34, 0},  {9, 33, 0},  {10, 32, 0}, {18, 31, 0}, {29, 30, 0}, {13, 30, 0},
};
// The position in this list is the slot, and each dragon gets the same five.
static constexpr int gems[] = {39, 39, 36, 48, 38};

static constexpr std::pair<int, int> items[] = {
    {1, 20},   {2, 20},   {3, 20},  {4, 20},                       // food
    {11, 60},  {12, 60},  {13, 60}, {14, 60}, {84, 60}, {87, 60},  // stones of the elements
    {15, 20},  {16, 20},  {17, 20}, {40, 10}, {41, 10}, {91, 20},  // for the care of dragons
    {159, 10}, {178, 10}, {211, 5}, {36, 5},  {39, 5},  {48, 5},  {62, 1}, {68, 1}, {76, 1},
};

// Of the second degree, and grown; the first ten dragons carry one. Older apps know of none.
static bool addSpirits(const std::vector<int>& carriers) {
    // Goes through the numbers 2, 6, 10, 14, 18 and 22 and then begins again: ten carriers and two
    // free ones make twelve spirits, two of each kind.
    constexpr int first = 2, kinds = 6, apart = 4, free = 2;
    auto carried = static_cast<int>(carriers.size());
    for (int i = 0; i < carried + free; ++i) {
        auto spirit = Spirit::getSpiritForBookAtNo(first + i % kinds * apart);
        // No such spirit means an older app, which is no failure.
        if (!spirit) return true;
        spirit->level = spirit->getMaxLevel();
        // The experience has to fit the level just set, so it is the sum that leads up to it.
        spirit->exp = Spirit::getSumOfMaxExpAtDegreeAndLevel(spirit->degree, spirit->level);
        spirit->passives = {{i % 2 ? SpiritBonus::HpPercent : SpiritBonus::AttPercent, 5}};
        if (!Spirit::addSpirit(*spirit)) return false;
        // Added before it is equipped, by its key. The last two find no carrier and stay free.
        if (i < carried && !Spirit::equip(spirit->keyNo, carriers[static_cast<size_t>(i)])) return false;
    }
    return true;
}

bool becomeExperienced() {
    constexpr int cards = 40, withSpirit = 10;
    // Lies around the scopes that own() opens for each dragon.
    db::Scope scope;
    std::vector<int> carriers;
    for (auto [species, level, capsule] : dragons) {
        if (!own(species, level, capsule)) return false;
        // The dragon that own() has just added, found at the front as there.
        int tag = Dragon::getMyDragons().front()->getTag();
        for (int slot = 0; slot < std::ssize(gems); ++slot)
            if (!Item::updateGem(tag, gems[slot], slot)) return false;
        // The first ten in the table, so their order decides who carries a spirit.
        if (std::ssize(carriers) < withSpirit) carriers.push_back(tag);
    }
    for (auto [item, count] : items)
        if (!have(item, count)) return false;
    constexpr int ghostWater = 408;
    bool knowsTower = !db::columns("TB_TOWER_ITEMS").empty();  // older apps don't
    if (knowsTower && !have(ghostWater, 5)) return false;
    if (!addSpirits(carriers)) return false;
    for (int card = 1; card <= cards; ++card)
        if (!Card::updateUserCard(card, 1)) return false;
    UserStatus::updateOpenDungeon();
    // The chain stops at the first failure, so the commit is reached only if all before it went
    // well.
    return UserStatus::setUserGotFirstEgg() && setGold(2'000'000) && setDiamonds(500) &&
           tell("zureziz", 22) && tell("zezad", 12) && tell("sky", 28) &&
           TutorialManager::updateBasicTutorialNum(TutorialManager::finished) && scope.commit();
}

}  // namespace player
