#include "Classes/Model/Dragon/Spirit.h"

#include "Classes/Manager/SystemApp.h"
#include "Classes/Model/World/Catalogue.h"

#include <algorithm>
#include <map>
#include <tuple>

static int valueOf(SpiritBonus::Kind type, int level, int enhance) {
    return 4 * ((level - 1) / 5) + (type > SpiritBonus::HpPercent ? 6 : 2) + 2 * enhance;
}

// --- the player's ---------------------------------------------------------------------------------------

static void addPassives(Spirit::List& spirits) {
    std::map<int, Spirit*> byKey;
    for (Spirit& spirit : spirits) byKey[spirit.keyNo] = &spirit;
    (void)db::each(
        "Spirit::getPassiveToSpirit",
        "SELECT spirit_key_no, passive_type, passive_level FROM TB_SPIRITS_PASSIVE ORDER BY rowid",
        [&](const db::Row& row) {
            auto owner = byKey.find(row.integer(0));
            if (owner == byKey.end()) return;
            auto type = SpiritBonus::Kind(row.integer(1));
            int level = row.integer(2);
            owner->second->passives.push_back({type, level, valueOf(type, level, owner->second->enhance)});
        });
}

static auto greatness(const Spirit& spirit) {
    return std::tuple(-spirit.degree, -spirit.level, -spirit.damage);
}

Spirit::List Spirit::getSpiritArr(bool sorted) {
    List all =
        db::list("Spirit::getSpiritArr",
                 "SELECT spirit_keyno, spirit_no, spirit_name, comment, own.degree, book.element, level, "
                 "exp, turncount, health, own.damage, skilltype, cost, enchance, enchance_val, "
                 "dragon_tag, is_dragon_tag "
                 "FROM TB_MYSPIRITS AS own JOIN TB_MYSPIRITS_BOOK AS book USING (spirit_no) "
                 "ORDER BY spirit_keyno",
                 [](const db::Row& row) {
                     Spirit s;
                     row.read(0, s.keyNo, s.spiritNo, s.name, s.comment, s.degree, s.element, s.level, s.exp,
                              s.turnCount, s.health, s.damage, s.skillType, s.cost, s.enhance, s.enhanceVal,
                              s.dragonTag, s.isDragonTag);
                     return s;
                 });
    addPassives(all);
    if (sorted) std::ranges::stable_sort(all, {}, greatness);
    return all;
}

template<class Wanted> static Spirit::List chosen(Spirit::List spirits, Wanted isWanted) {
    std::erase_if(spirits, [&](const Spirit& spirit) { return !isWanted(spirit); });
    return spirits;
}
static std::optional<Spirit> firstOf(Spirit::List spirits) {
    return spirits.empty() ? std::nullopt : std::optional(std::move(spirits.front()));
}

Spirit::List Spirit::getSpiritArrAtElementNo(int element) {
    return chosen(getSpiritArr(true), [=](const Spirit& spirit) { return spirit.element == element; });
}

Spirit::List Spirit::getSpiritArrFor(int dragonTag) {
    return chosen(getSpiritArr(true), [=](const Spirit& spirit) {
        return spirit.dragonTag == -1 || spirit.dragonTag == dragonTag;
    });
}

Spirit::List Spirit::getSpiritArrOrderBy(Order order, bool ascending) {
    List all = getSpiritArr();
    std::ranges::stable_sort(all, {}, [=](const Spirit& spirit) {
        int value = order == Order::Element ? spirit.element
                  : order == Order::Level   ? spirit.level
                                            : spirit.degree;
        return ascending ? value : -value;
    });
    return all;
}

std::optional<Spirit> Spirit::getSpiritAtKeyNo(int keyNo) {
    return firstOf(chosen(getSpiritArr(), [=](const Spirit& spirit) { return spirit.keyNo == keyNo; }));
}

std::optional<Spirit> Spirit::getSpiritAtTaggedDragon(int dragonTag) {
    if (!SystemApp::hasSkyUpdate()) return {};
    return firstOf(chosen(getSpiritArr(), [=](const Spirit& spirit) {
        return spirit.isDragonTag && spirit.dragonTag == dragonTag;
    }));
}

std::vector<SpiritBonus> Spirit::getBonuses() {
    if (!SystemApp::hasSkyUpdate()) return {};
    return db::list(
        "Spirit::getBonuses",
        "SELECT dragon_tag, passive_type, passive_level, enchance "
        "FROM TB_MYSPIRITS JOIN TB_SPIRITS_PASSIVE ON spirit_key_no = spirit_keyno "
        "WHERE is_dragon_tag = 1",
        [](const db::Row& row) {
            auto type = SpiritBonus::Kind(row.integer(1));
            return SpiritBonus{row.integer(0), type, valueOf(type, row.integer(2), row.integer(3))};
        });
}

// --- its growth -----------------------------------------------------------------------------------------

// A catalogue that doesn't know the degree's levels takes nothing away.
static void capExp(Spirit& spirit) {
    if (int most = Spirit::getSumOfMaxExpAtDegreeAndLevel(spirit.degree, spirit.getMaxLevel()); most > 0)
        spirit.exp = std::min(spirit.exp, most);
}

Spirit::Progress Spirit::getProgress() const {
    bool isGrown = level >= getMaxLevel();
    int next = isGrown ? level : level + 1;
    int learned = exp - getSumOfMaxExpAtDegreeAndLevel(degree, next - 1);
    int needed = getMaxExpAtDegreeAndLevel(degree, next);
    float part = needed > 0 ? static_cast<float>(learned) / static_cast<float>(needed) : 0;
    return {learned, needed, isGrown ? 100 : std::clamp(part * 100, 0.0f, 100.0f)};
}

int Spirit::updateSpiritLevelAtExp(Spirit& spirit, int gain) {
    capExp(spirit);
    spirit.exp += gain;
    auto reaches = [&](int level) {
        return getMaxExpAtDegreeAndLevel(spirit.degree, level) > 0 &&
               getSumOfMaxExpAtDegreeAndLevel(spirit.degree, level) <= spirit.exp;
    };
    while (spirit.level < spirit.getMaxLevel() && reaches(spirit.level + 1)) ++spirit.level;
    (void)updateSpirit(spirit);
    return spirit.level;
}

// --- storing --------------------------------------------------------------------------------------------

// What a spirit strikes with follows from its species; one that the catalogue doesn't have keeps its own.
static void prepare(Spirit& spirit) {
    capExp(spirit);
    spirit.damage = db::value("Spirit::updateSpirit1",
                              "SELECT damage + add_lv_dmg * (? - 1) + add_e_dmg * ? FROM TB_MYSPIRITS_BOOK "
                              "WHERE spirit_no = ?",
                              spirit.damage, spirit.level, spirit.enhance, spirit.spiritNo);
}

bool Spirit::addSpirit(Spirit& spirit) {
    prepare(spirit);
    spirit.keyNo =
        db::value("Spirit::addSpirit1", "SELECT coalesce(max(spirit_keyno) + 1, 0) FROM TB_MYSPIRITS", 0);
    db::Scope scope;
    if (!db::exec(
            "Spirit::addSpirit2",
            "INSERT INTO TB_MYSPIRITS (spirit_keyno, spirit_no, level, exp, degree, element, turncount, "
            "health, damage, skilltype, cost, enchance, enchance_val, dragon_tag, is_dragon_tag) "
            "VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)",
            spirit.keyNo, spirit.spiritNo, spirit.level, spirit.exp, spirit.degree, spirit.element,
            spirit.turnCount, spirit.health, spirit.damage, spirit.skillType, spirit.cost, spirit.enhance,
            spirit.enhanceVal, spirit.dragonTag, spirit.isDragonTag))
        return false;
    for (SpiritPassiveInfo& passive : spirit.passives) {
        passive.value = valueOf(passive.type, passive.level, spirit.enhance);
        if (!db::exec("Spirit::addSpirit3",
                      "INSERT INTO TB_SPIRITS_PASSIVE (spirit_key_no, passive_type, passive_level) "
                      "VALUES (?, ?, ?)",
                      spirit.keyNo, passive.type, passive.level))
            return false;
    }
    return scope.commit();
}

bool Spirit::updateSpirit(Spirit& spirit) {
    prepare(spirit);
    return db::exec("Spirit::updateSpirit2",
                    "UPDATE TB_MYSPIRITS SET level = ?, exp = ?, degree = ?, element = ?, turncount = ?, "
                    "health = ?, damage = ?, skilltype = ?, cost = ?, enchance = ?, enchance_val = ?, "
                    "dragon_tag = ?, is_dragon_tag = ? WHERE spirit_keyno = ?",
                    spirit.level, spirit.exp, spirit.degree, spirit.element, spirit.turnCount, spirit.health,
                    spirit.damage, spirit.skillType, spirit.cost, spirit.enhance, spirit.enhanceVal,
                    spirit.dragonTag, spirit.isDragonTag, spirit.keyNo);
}

bool Spirit::equip(int keyNo, int dragonTag) {
    db::Scope scope;
    return db::exec("Spirit::equip1", "UPDATE TB_MYSPIRITS SET is_dragon_tag = 0 WHERE dragon_tag = ?",
                    dragonTag) &&
           db::exec("Spirit::equip2",
                    "UPDATE TB_MYSPIRITS SET dragon_tag = ?1, is_dragon_tag = 1 "
                    "WHERE spirit_keyno = ?2 AND dragon_tag IN (-1, ?1)",
                    dragonTag, keyNo) &&
           scope.commit();
}

bool Spirit::deleteSpiritAtNo(int keyNo) {
    db::Scope scope;
    return db::exec("Spirit::deleteSpiritAtNo1", "DELETE FROM TB_MYSPIRITS WHERE spirit_keyno = ?", keyNo) &&
           db::exec("Spirit::deleteSpiritAtNo2", "DELETE FROM TB_SPIRITS_PASSIVE WHERE spirit_key_no = ?",
                    keyNo) &&
           scope.commit();
}

// --- the catalogue --------------------------------------------------------------------------------------

static Spirit::List book() {
    return db::list("Spirit::getSpiritForBook",
                    "SELECT spirit_no, spirit_name, comment, degree, element, damage FROM TB_MYSPIRITS_BOOK "
                    "ORDER BY spirit_no",
                    [](const db::Row& row) {
                        Spirit s;
                        row.read(0, s.spiritNo, s.name, s.comment, s.degree, s.element, s.damage);
                        return s;
                    });
}

Spirit::List Spirit::getSpiritForBookAtElement(int element) {
    return chosen(book(), [=](const Spirit& spirit) { return spirit.element == element; });
}

std::optional<Spirit> Spirit::getSpiritForBookAtNo(int spiritNo) {
    return firstOf(chosen(book(), [=](const Spirit& spirit) { return spirit.spiritNo == spiritNo; }));
}

int Spirit::getMaxExpAtDegreeAndLevel(int degree, int level) {
    return db::value("Spirit::getMaxExpAtDegreeAndLevel",
                     "SELECT max_exp FROM TB_SPIRIT_EXPINFO WHERE exp_degree = ? AND exp_lv = ?", 0, degree,
                     level);
}

int Spirit::getSumOfMaxExpAtDegreeAndLevel(int degree, int level) {
    return db::value("Spirit::getSumOfMaxExpAtDegreeAndLevel",
                     "SELECT sum(max_exp) FROM TB_SPIRIT_EXPINFO WHERE exp_degree = ? AND exp_lv <= ?", 0,
                     degree, level);
}

bool Spirit::updateSpiritDataSet(const Reply& rows) {
    using Table = CatalogueTable;
    static const Table table("TB_MYSPIRITS_BOOK", {{"spirit_no", Table::Number, "S_NO"},
                                                   {"spirit_name", Table::Text, "S_NAME"},
                                                   {"comment", Table::Text, "COMMENT"},
                                                   {"degree", Table::Number, "S_DEGREE"},
                                                   {"damage", Table::Number, "S_DAMAGE"},
                                                   {"add_e_dmg", Table::Number, "S_ADD_ENCHAN_DMG"},
                                                   {"add_lv_dmg", Table::Number, "S_ADD_LEVEL_DMG"},
                                                   {"element", Table::Number, "S_ELENO"}});
    return table.store("Spirit::updateSpiritDataSet", rows);
}

bool Spirit::updateExpDataSet(const Reply& rows) {
    constexpr auto number = CatalogueTable::Number;
    static const CatalogueTable table("TB_SPIRIT_EXPINFO", {{"exp_index", number, "idx"},
                                                            {"exp_degree", number, "degree"},
                                                            {"exp_lv", number, "lv"},
                                                            {"max_exp", number, "exp"}});
    return table.store("Spirit::updateExpDataSet", rows);
}
