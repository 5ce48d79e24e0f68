#include "Classes/Model/Item/Inventory.h"

const Inventory Inventory::food("TB_USED_ITEMS");
const Inventory Inventory::gems("TB_USED_GEMS");
const Inventory Inventory::eggs("TB_GET_EGGS", "D_NO", "D_CNT");
const Inventory Inventory::etcs("TB_ETCS");
const Inventory Inventory::dungeon("TB_DUNGEON_ITEMS");
const Inventory Inventory::war("TB_WAR_ITEMS");
const Inventory Inventory::tower("TB_TOWER_ITEMS");
const Inventory Inventory::skyMaze("TB_SKYMAZE_ITEM");
const Inventory Inventory::minigame("TB_MINIGAME_ITEM");
const Inventory Inventory::cards("TB_MYCARD", "CARD_NO", "CARD_CNT");

Inventory::Inventory(const std::string& table, const std::string& no, const std::string& count) :
    allStacks("SELECT " + no + ", " + count + " FROM " + table + " WHERE " + count + " > 0 ORDER BY " + no),
    oneCount("SELECT " + count + " FROM " + table + " WHERE " + no + " = ?"),
    adding("INSERT OR REPLACE INTO " + table + " (" + no + ", " + count +
           ") VALUES (?1, min(?2 + ifnull((SELECT " + count + " FROM " + table + " WHERE " + no +
           " = ?1), 0), 2147483647))"),
    removing("DELETE FROM " + table + " WHERE " + no + " = ?"),
    emptying("DELETE FROM " + table) {}

std::vector<Stack> Inventory::stacks(const db::Op& op) const {
    return db::list(op, db::Sql::built(allStacks), [](const db::Row& row) {
        return Stack{row.integer(0), row.integer(1)};
    });
}

int Inventory::count(const db::Op& op, int no) const {
    return std::max(0, db::value(op, db::Sql::built(oneCount), 0, no));
}

bool Inventory::read(const db::Op& op, int no, std::optional<int>& held) const {
    return db::each(
        op, db::Sql::built(oneCount), [&](const db::Row& row) { held = row.integer(0); }, no);
}

bool Inventory::add(const db::Op& op, int no, int change) const {
    return db::exec(op, db::Sql::built(adding), no, change);
}

std::optional<int> Inventory::change(const db::Op& op, int no, int by) const {
    std::optional<int> held;
    if (!read(op, no, held)) return {};
    int before = std::max(0, held.value_or(0));
    int64_t after = int64_t{before} + by;
    if ((before == 0 || after == 0) && !remove(op, no)) return {};
    if (after != 0 && !add(op, no, by)) return {};
    return before;
}

bool Inventory::remove(const db::Op& op, int no) const { return db::exec(op, db::Sql::built(removing), no); }

bool Inventory::empty(const db::Op& op) const { return db::exec(op, db::Sql::built(emptying)); }
