#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Dragon/DragonRun.h"
#include "Classes/Model/Dragon/Spirit.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/World/Catalogue.h"
#include "Classes/Model/World/WarManager.h"

#include <algorithm>
#include <map>

// --- spirits: lists show every dragon's totals, so all of them are read together -----------------------

namespace {
// What a dragon's spirit adds to a value.
struct SpiritHelp {
    double percent = 0, amount = 0;
};
}  // namespace

static SpiritHelp spiritOf(const Dragon& dragon, SpiritBonus::Kind percent, SpiritBonus::Kind amount) {
    if (dragon.isLent()) return {};
    using All = std::multimap<int, SpiritBonus>;
    static Kept<All, db::state> all([](All& into) {
        for (const SpiritBonus& one : Spirit::getBonuses()) into.emplace(one.dragonTag, one);
        return true;
    });
    SpiritHelp help;
    auto [begin, end] = all->equal_range(dragon.getTag());
    for (auto at = begin; at != end; ++at) {
        const SpiritBonus& bonus = at->second;
        if (bonus.kind == percent) help.percent += bonus.amount;
        if (bonus.kind == amount) help.amount += bonus.amount;
    }
    return help;
}

// --- the eye piece ------------------------------------------------------------------------------------

// A strong one works on an evolved dragon only in the realm war.
bool Dragon::isEyePieceWorking() const {
    if (accessories[2] % 100 <= 0) return false;
    return capsule == 0 || (capsule == 1 && (accessories[1] <= 7 || WarManager::getInstance()->isFought()));
}

// One of the value's own kind adds more with each grade.
int Dragon::eyePieceBonus(EyePiece ownKind, int others, int eachGrade, bool& changed) const {
    int kind = accessories[2] / 100;
    bool isOwn = kind == ownKind;
    if (!isEyePieceWorking() || kind > DodgePiece || (!isOwn && others == 0)) return 0;
    changed = true;
    if (!isOwn) return others;
    int grade = accessories[1] - 5;
    return grade >= 1 && grade <= 4 ? others + eachGrade * grade : 0;
}

int Dragon::getMyBufDrinkNum() const {
    constexpr int basic = 189;
    constexpr std::array first{190, 195, 200, 304};  // of each grade; the other kinds follow
    int kind = accessories[2] / 100, grade = accessories[1] - 6;
    if (accessories[2] % 100 <= 0 || kind > DodgePiece) return 0;
    if (kind == BasicPiece) return basic;
    return grade >= 0 && grade < std::ssize(first) ? first[static_cast<size_t>(grade)] + kind - 1 : 0;
}

void Dragon::updateMyEyePieceUsage(int uses) {
    if (accessories[2] % 100 < uses) return;
    (void)db::exec("Dragon::updateMyEyePieceUsage",
                   "UPDATE TB_MYDRAGONS SET D_ACC2 = ?, D_ACC3 = ? WHERE D_TAG = ?", accessories[1],
                   accessories[2] - uses, tag);
}

// --- bonuses ------------------------------------------------------------------------------------------

int Dragon::gemBonus(std::string_view status) const {
    double sum = 0;
    for (int gem : gems)
        if (Item* item = gem ? Item::getItemByNo(gem) : nullptr; item && item->getStatus() == status)
            sum += item->getRate();
    return believable(sum);
}

// Percents count for the dragon's own value together with what was added to it.
static int raised(double bonus, int own, double percent) {
    auto base = static_cast<float>(bonus), whole = static_cast<float>(bonus + own);
    return believable(base + whole * static_cast<float>(percent) / 100);
}

static int inRun(int bonus, RunBuf kind) {
    if (!dragonHooks.isUnderCastle()) return bonus;
    return believable(bonus * (1 + getBufAmount(kind) / 100.0));
}

int Dragon::enchanted(int bonus, int own, int ability) const {
    constexpr double most = 11;  // more than any enchantment gives
    if (isLent()) return bonus;
    int worn = accessories[0];
    double percent = Item::getEnchantedValue(worn);
    return Item::getEnchantedType(worn) == ability && percent > 0 && percent <= most
             ? raised(bonus, own, percent)
             : bonus;
}

int Dragon::getBonusHp(bool inFight) const {
    int bonus = gemBonus("D_HP") + eyePieceBonus(HpPiece, 24, 12, changes.hp);
    bonus = enchanted(bonus, initialHp, Item::HitPoints);
    if (!inFight) return bonus;
    SpiritHelp spirit = spiritOf(*this, SpiritBonus::HpPercent, SpiritBonus::Hp);
    return raised(bonus + spirit.amount, initialHp, spirit.percent);
}

int Dragon::getBonusAtt(bool inFight) const {
    int bonus = gemBonus("D_ATT") + eyePieceBonus(AttPiece, 6, 3, changes.att);
    bonus = enchanted(bonus, att, Item::Attack);
    bonus = inRun(bonus, RunBuf::Attack);
    if (inFight) {
        if (crazy) bonus = raised(bonus, att, 50);
        SpiritHelp spirit = spiritOf(*this, SpiritBonus::AttPercent, SpiritBonus::Att);
        bonus = raised(bonus + spirit.amount, att, spirit.percent);
    }
    return std::max(bonus, 0);
}

int Dragon::getBonusDef(bool inFight) const {
    int bonus = gemBonus("D_DEF") + eyePieceBonus(DefPiece, 6, 3, changes.def);
    bonus = enchanted(bonus, def, Item::Defence);
    bonus = inRun(bonus, RunBuf::Defence);
    if (inFight) {
        SpiritHelp spirit = spiritOf(*this, SpiritBonus::DefPercent, SpiritBonus::Def);
        bonus = raised(bonus + spirit.amount, def, spirit.percent);
        if (crazy) bonus = raised(bonus, def, -25);
    }
    return bonus;
}

int Dragon::accessoryRate(std::string_view status) const {
    if (owner == Owner::Visited) return 0;
    const Item* item = isLent() ? Item::getItemByNo(accessories[0]) : Item::getMyAccItem(accessories[0]);
    return item && item->getStatus() == status ? believable(item->getRate()) : 0;
}

int Dragon::getBonusCritical() const {
    return accessoryRate("D_CRITICAL") + eyePieceBonus(CriticalPiece, 0, 2, changes.critical);
}

int Dragon::getBonusDodge() const {
    return accessoryRate("D_FEE") + eyePieceBonus(DodgePiece, 0, 2, changes.dodge);
}

// --- totals -------------------------------------------------------------------------------------------

static int buffed(int value, int percent) {
    return value + believable(static_cast<float>(value) * static_cast<float>(percent) * 0.01f);
}

int Dragon::getDef(bool inFight) const { return def + (inFight && crazy ? getBonusDef(true) : 0); }

int Dragon::getTotalHp() const { return buffed(initialHp + getBonusHp(true), buf.hp); }
int Dragon::getTotalAtt() const { return buffed(att + getBonusAtt(true), buf.att); }
// A crazed dragon's bonus counts twice.
int Dragon::getTotalDef() const { return buffed(getDef(true) + getBonusDef(true), buf.def); }
int Dragon::getTotalCri() const { return buffed(getBonusCritical(), criticalBuf); }
int Dragon::getTotalDodge() const { return buffed(getBonusDodge(), dodgeBuf); }
