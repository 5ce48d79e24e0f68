#include "Classes/Model/Item/ItemUse.h"

#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Database.h"
#include "Classes/Model/Dragon/Breed.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Dragon/DragonRun.h"
#include "Classes/Model/Item/ItemNo.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Model/World/WarManager.h"

#include <algorithm>

using enum ItemUse::Next;

namespace {

constexpr int fullLevel = 40;

struct Call {
    Item& item;
    int accessoryTag;
    Dragon* dragon;  // the main one
};

ItemUse refuse(const char* key) { return {Refused, text(key)}; }
ItemUse goOn(ItemUse::Next next) { return {next}; }

bool change(int item, int by) { return Item::updateUserItemByNo(item, by); }

// The item is used up, and the player reads what has come of it.
ItemUse spend(const Item& item, std::string message = {}) {
    if (!change(item.getNo(), -1)) return refuse("systemError");
    return {Done, std::move(message)};
}

// --- care ---------------------------------------------------------------------------------------------

ItemUse cure(const Call& call) {
    if (call.dragon->getStun() != 1) return refuse("dragonNotStunned");
    call.dragon->updateDStun(0);
    return spend(call.item, text("cured"));
}

ItemUse feed(const Call& call) {
    const Item& food = call.item;
    if (food.getTypeStr().find(call.dragon->getTypeStr()) == std::string::npos)
        return {Refused, text("notCorrectFoodComment", food.getName())};
    if (call.dragon->getFood() > 99) return refuse("notHungry");
    call.dragon->updateDFood(mealOf(food.getNo()));
    ItemUse use = spend(food, text("dragonNotHungry"));
    use.honor = 16;
    return use;
}

ItemUse refillEnergy(const Call& call) {
    int missing = UserStatus::fullHealth - UserStatus::getHealth();
    if (missing <= 0) return refuse("fatigueFull");
    UserStatus::getInstance()->setHealth(missing);
    return spend(call.item, text("fatigueReset"));
}

// --- levels: the windows change them, and pay ---------------------------------------------------------
// How many of these items were used lately decides how well a dragon grows.

void beginCounting() {
    Item::initLvDownItemCount();
    Item::updateLvUpCnt(0);
}

void countGrowth() {
    if (Item::loadLvUpCnt() == 2) beginCounting();
    else Item::updateLvUpCnt(1);
}

void countFall() {
    if (Item::loadLvUpCnt() == 2) return beginCounting();
    Item::updateLvDownItemCount(1);
    Item::updateLvUpCnt(0);
}

ItemUse grow(const Dragon& dragon, bool fits, LevelType type) {
    ItemUse use = !fits                          ? refuse("cave_item_levelup_comment1")
                : dragon.getLevel() >= fullLevel ? refuse("fullGrown")
                                                 : ItemUse{.next = ChangeLevel, .level = type};
    use.afterwards = countGrowth;
    return use;
}

ItemUse growUp(const Call& call) {
    const Dragon& dragon = *call.dragon;
    return grow(dragon, dragon.getSpecies().useLevel != 0 && dragon.getCapsule() <= 0, LevelType::SureGrowth);
}

ItemUse growInCapsule(const Call& call) {
    return grow(*call.dragon, call.dragon->getCapsule() == 1, LevelType::MixedGrowth);
}

ItemUse growRoyally(const Call& call) {
    if (call.dragon->getLevel() >= fullLevel) return refuse("fullGrown");
    return {.next = ChangeLevel, .level = LevelType::Fight};
}

ItemUse shrink(const Call& call) {
    const Dragon& dragon = *call.dragon;
    if (dragon.getLevel() <= 1) return refuse("cannotUseAtLevel1");
    if (dragon.getHpPrev() == 0 || dragon.getHpPrev() == dragon.getHp()) return refuse("cannotUseAgain");
    return {.next = ChangeLevel, .level = LevelType::Down, .afterwards = countFall};
}

// --- what a dragon carries ----------------------------------------------------------------------------

ItemUse drink(const Call& call) {
    constexpr int moreUses = 10, mostUses = 89;
    const Item& item = call.item;
    Dragon& dragon = *call.dragon;
    int lastInCapsule = WarManager::getInstance()->isFought() ? 204 : 199;
    if (dragon.getCapsule() == 2 || (dragon.getCapsule() == 1 && item.getNo() > lastInCapsule))
        return refuse("cannotUseEyePiece");

    int uses = std::max(dragon.getAcc(2) % 100, 0), kind = dragon.getAcc(2) / 100, grade = dragon.getAcc(1);
    bool isSame = kind == item.getfRate() && grade == item.getRate();
    if (isSame && uses > mostUses) return refuse("cannotCumulateDrinkRate");
    if (!isSame && uses > 0) return goOn(SwapDrink);
    dragon.setAcc(1, item.getRate());
    dragon.setAcc(2, item.getfRate() * 100 + uses + moreUses);
    dragon.updateMyEyePieceUsage(0);
    return spend(item, text("eyePieceUseComment", uses, uses + moreUses));
}

constexpr int gemSlots = 5;

ItemUse setGem(const Call& call) {
    for (int slot = 0; slot < gemSlots; ++slot)
        if (call.dragon->getGem(slot) == 0)
            return Item::updateGem(call.dragon->getTag(), call.item.getNo(), slot) ? spend(call.item)
                                                                                   : refuse("systemError");
    return refuse("noGemSlot");
}

ItemUse removeGems(const Call& call) {
    bool any = false;
    for (int slot = 0; slot < gemSlots; ++slot) any |= call.dragon->getGem(slot) != 0;
    if (!any) return refuse("gemSlotEmpty");
    for (int slot = 0; slot < gemSlots; ++slot)
        if (!Item::updateGem(call.dragon->getTag(), 0, slot)) return refuse("systemError");
    return spend(call.item, text("gemSlotReset"));
}

ItemUse putOn(const Call& call) {
    Item* accessory = Item::getMyAccItem(call.accessoryTag);
    if (!accessory) return {};
    if (accessory->isWorn()) return goOn(SwapAccessory);
    return wearAccessory(call.accessoryTag) ? goOn(Done) : refuse("systemError");
}

// --- another form -------------------------------------------------------------------------------------

ItemUse dressUp(const Call& call) {
    constexpr int grownUp = 20;
    Dragon& dragon = *call.dragon;
    if (call.item.getRate() != dragon.getNo()) return refuse("wrongDragon");
    if (dragon.getCapsule() > 1) return refuse("cannotBeCapsule");
    if (dragon.getCapsule() == 0 && dragon.getLevel() < grownUp) return refuse("canUseFromLevel20");
    if (dragon.getSkin()) return refuse("wrongDragon");
    return dragon.updateDragonSkin(1) ? spend(call.item, text("skinAdded")) : refuse("systemError");
}

ItemUse changeCapsule(const Call& call) {
    constexpr int strongEnough = 35;
    if (Item::getCapsuleDragonNo(call.item.getNo()) != call.dragon->getNo())
        return refuse("cave_bag_etc_capsule_error1");
    if (call.dragon->getCapsule() > 0) return refuse("cave_bag_etc_capsule_error3");
    if (call.dragon->getLevel() < strongEnough) return refuse("cave_bag_etc_capsule_error2");
    return goOn(ChangeCapsule);
}

// Dragons that are busy elsewhere stay, and one more.
ItemUse ascend(const Call& call) {
    size_t needed = getDragonBreed() ? 3 : 1;
    if (selectDungeonDragonStat()) ++needed;
    if (Dragon::getMyDragons().size() <= needed) return refuse("onlyOneDragon");
    if (call.dragon->getAcc(0) != 0) return refuse("removeAccMsg");
    return goOn(Ascend);
}

// --- pieces that make something new -------------------------------------------------------------------

ItemUse combine(const Call& call) {
    struct Combination {
        int piece, needed, product;
        const char* message = "combinationSuccess";
    };
    constexpr Combination combinations[] = {
        {147, 30, 148},
        {148, 3, 179},
        {151, 30, 152},
        {152, 3, 153},
        {156, 30, 157},
        {177, 30, 180},
        {188, 5, 189, "combineSuccessComment"},
        {211, 5, 189},
        {301, 30, 302},
        {302, 30, 303},
    };
    auto way = std::ranges::find(combinations, call.item.getNo(), &Combination::piece);
    if (Item::getItemInfo(way->piece) < way->needed) return refuse("notEnoughItem");
    if (!change(way->product, 1) || !change(way->piece, -way->needed)) return refuse("systemError");
    return {Done, text(way->message)};
}

ItemUse assemble(const Call&) {
    constexpr int parts[] = {150, 153, 155, 157, 179, 180};
    for (int part : parts)
        if (!Item::getMyEtcItem(part)) return refuse("notEnoughItem");
    for (int part : parts)
        if (!change(part, -1)) return refuse("systemError");
    return change(ItemNo::blackIncubator, 1) ? ItemUse{Done, text("makeSucceeded")} : refuse("systemError");
}

// --- which item does what -----------------------------------------------------------------------------

template<ItemUse::Next next> ItemUse leadTo(const Call&) { return goOn(next); }

// A rule for all items that have what it names: numbers, or else status or picture.
struct Rule {
    std::vector<std::pair<int, int>> numbers = {};  // from, to
    std::string_view status = {}, picture = {};
    ItemUse (*use)(const Call&);
    bool needsDragon = false;

    bool fits(const Item& item) const {
        auto has = [no = item.getNo()](auto& range) { return no >= range.first && no <= range.second; };
        return (numbers.empty() || std::ranges::any_of(numbers, has)) &&
               (status.empty() || item.getStatus() == status) &&
               (picture.empty() || item.getPhotoUrl() == picture);
    }
};
using Rules = std::vector<Rule>;
constexpr bool onDragon = true;

const Rules& rulesFor(const Item& item) {
    static const Rules bottlesAndTools{
        {.status = "Temp", .use = drink, .needsDragon = onDragon},
        {.numbers = {{16, 16}}, .use = cure, .needsDragon = onDragon},
        {.numbers = {{17, 17}}, .use = growUp, .needsDragon = onDragon},
        {.numbers = {{18, 18}}, .use = ascend, .needsDragon = onDragon},
        {.numbers = {{40, 40}}, .use = shrink, .needsDragon = onDragon},
        {.numbers = {{41, 41}}, .use = removeGems, .needsDragon = onDragon},
        {.numbers = {{91, 91}}, .use = refillEnergy},
        {.numbers = {{159, 159}}, .use = leadTo<EnterPortal>},
        {.numbers = {{147, 148}, {151, 152}, {156, 156}, {177, 177}, {188, 188}, {211, 211}, {301, 302}},
         .use = combine},
        {.numbers = {{150, 150}, {153, 153}, {155, 155}, {157, 157}, {179, 180}}, .use = assemble},
        {.picture = "94", .use = changeCapsule, .needsDragon = onDragon},
        {.numbers = {{176, 176}}, .use = leadTo<Rename>},
        {.numbers = {{212, 221}}, .use = dressUp, .needsDragon = onDragon},
        {.numbers = {{92, 92}, {173, 173}, {314, 314}, {361, 361}, {404, 404}, {416, 421}, {427, 429}},
         .use = leadTo<OpenBox>},
        {.status = "CARD_PACK", .use = leadTo<OpenBox>},
        {.status = "AB", .use = leadTo<GoShopping>},
        {.numbers = {{403, 403}}, .use = growRoyally, .needsDragon = onDragon},
        {.numbers = {{426, 426}}, .use = growInCapsule, .needsDragon = onDragon},
        {.numbers = {{445, 446}}, .use = leadTo<CallRaid>},
    };
    static const Rules food{{.use = feed, .needsDragon = onDragon}};
    static const Rules gems{{.use = setGem, .needsDragon = onDragon}};
    static const Rules accessories{{.use = putOn, .needsDragon = onDragon}};
    static const Rules eggs{{.use = leadTo<Hatch>}};
    static const Rules others{
        {.status = "Bomb", .use = leadTo<PlaceInWar>},
        {.status = "Trap", .use = leadTo<PlaceInWar>},
        {.numbers = {{250, 255}}, .use = leadTo<PlaceInWar>},
    };
    const std::string& type = item.getTypeStr();
    if (type == "ETC") return bottlesAndTools;
    if (item.getStatus() == "D_FOOD") return food;
    return type == "G" ? gems : type == "I" ? accessories : type == "EGG" ? eggs : others;
}

// The first that fits, or null.
const Rule* ruleFor(const Item& item) {
    const Rules& rules = rulesFor(item);
    auto rule = std::ranges::find_if(rules, [&](const Rule& one) { return one.fits(item); });
    return rule == rules.end() ? nullptr : &*rule;
}

}  // namespace

bool ItemUse::isFor(const Item& item) { return ruleFor(item); }

static ItemUse useNow(Item& item, int accessoryTag) {
    Call call{item, accessoryTag, Dragon::getVisibleDragon()};
    const Rule* rule = ruleFor(item);
    if (!rule || (rule->needsDragon && !call.dragon)) return {};
    db::Scope scope;
    ItemUse use = rule->use(call);
    return use.next != Done || scope.commit() ? use : refuse("systemError");
}

ItemUse ItemUse::begin(Item& item, int accessoryTag) {
    db::Scope scope;
    // What has come back by itself needs no item, and stays. Not every place looks after it.
    (void)UserStatus::getInstance()->healthTimer();
    Dragon::updateCured();
    ItemUse use = useNow(item, accessoryTag);
    return scope.commit() ? use : refuse("systemError");
}

ItemUse ItemUse::openPortal(Item& item, Dragon& dragon) {
    constexpr int strongEnough = 30, bossesNeeded = 5;
    auto refuseFor = [&](const char* why) {
        return ItemUse{Refused, text(why, dragon.getName(), text("underdungeon"))};
    };
    if (dragon.getLevel() < strongEnough) return refuseFor("isWeakMsg");
    if (dragon.getBossCleared() < bossesNeeded) return refuseFor("prevBossWarning");
    if (UserStatus::getPortalOpen()) return {EnterPortal, text("portalAlreadyOpenMsg")};
    db::Scope scope;
    UserStatus::updatePortalOpen(1);
    ItemUse use = spend(item, text("portalOpen"));
    return use.next == Done && scope.commit() ? use : refuse("systemError");
}

int mealOf(int food) {
    constexpr int snacks[] = {49, 50, 51, 52, 86};
    return std::ranges::count(snacks, food) ? 50 : 100;
}

bool takeOffAccessory(const Dragon& dragon) {
    int worn = dragon.getAcc(0);
    db::Scope scope;
    return !worn ||
           (Dragon::updateAcc1(dragon.getTag(), 0, 0) && Item::updateUserAccList(0, worn) && scope.commit());
}

bool wearAccessory(int tag) {
    Dragon* dragon = Dragon::getVisibleDragon();
    Dragon* other = Dragon::getUsingAccDragon(tag);
    db::Scope scope;
    return dragon && (!other || takeOffAccessory(*other)) && takeOffAccessory(*dragon) &&
           Dragon::updateAcc1(dragon->getTag(), tag, 1) && scope.commit();
}

std::string effectOf(const Item& accessory) {
    static const std::map<std::string_view, const char*> effects = {{"D_CRITICAL", "criticalInc"},
                                                                    {"D_FEE", "feeInc"},
                                                                    {"D_CHARM_GOLD", "charmGold"},
                                                                    {"D_CHARM_STUN", "charmStun"},
                                                                    {"D_CHARM_EXP", "charmExp"}};
    auto effect = effects.find(accessory.getStatus());
    return effect == effects.end() ? "" : text(effect->second, accessory.getRate());
}
