#include "Classes/Model/World/WarRecord.h"

#include "Classes/Manager/Database.h"
#include "Classes/Manager/JsonText.h"

#include <algorithm>

namespace {

// A member of the record: what it reads, how many values a row has, and which of them are texts.
struct Section {
    const char* name;
    db::Sql select;
    int columns;
    int firstText = 0, lastText = -1;
    bool isRow = false;  // one row by itself, in place of a list of them
};
const Section sections[] = {
    {"USER", "SELECT CASH_CHAR, WAR_MONEY, WAR_POINT FROM TB_USER", 3, 0, -1, true},
    {"DRAGONS",
     "SELECT D_NO, D_FOOD, D_VISIBLE, D_EXP, D_HP, D_ATT, D_DEF, D_Stun, D_GEM1, D_GEM2, D_GEM3, D_GEM4, "
     "D_GEM5, D_LEVEL, D_CLEAR_BOSS1, D_CLEAR_BOSS2, D_CLEAR_BOSS3, D_CLEAR_BOSS4, D_CLEAR_BOSS5, D_ACC1, "
     "D_ACC2, D_ACC3, D_HP_PREV, D_ATT_PREV, D_DEF_PREV, D_TAG, D_CLEAR_BOSS6, D_CAPSULE, D_CURE, D_SKIN, "
     "D_INJURED, D_TRAPPED, D_CURE_TIME, D_MAGIC1, D_MAGIC2, D_CRAZY FROM TB_MYDRAGONS",
     36, 33, 34},
    {"ITEM_ETCS", "SELECT ITEM_NO, ITEM_CNT FROM TB_ETCS", 2},
    {"WAR_ITEMS", "SELECT ITEM_NO, ITEM_CNT FROM TB_WAR_ITEMS", 2},
    {"WAR_MISSION", "SELECT mission_no, current, clear FROM TB_WAR_USER_MISSION", 3},
};
// Where these stand in a dragon's row.
enum DragonColumn { Stun = 7, Tag = 25, Injured = 30, Trapped, CureTime };

void writeRow(JsonText& json, const db::Row& row, const Section& section) {
    json.open('[');
    for (int column = 0; column < section.columns; ++column) {
        bool isText = column >= section.firstText && column <= section.lastText;
        if (isText) json.string(row.view(column));
        else json.integer(row.integer(column));
    }
    json.close(']');
}

int at(const Reply& row, size_t column) { return row[column].asInteger(); }

}  // namespace

std::string WarRecord::write() {
    const db::Op op = "WarRecord::write";
    JsonText json;
    json.open('{');
    for (const Section& section : sections) {
        bool any = false;
        auto add = [&](const db::Row& row) {
            if (!any) json.key(section.name);
            if (!any && !section.isRow) json.open('[');
            any = true;
            writeRow(json, row, section);
            return !section.isRow;
        };
        if (!db::each(op, section.select, add)) return "";
        if (any && !section.isRow) json.close(']');
    }
    return json.close('}').take();
}

bool WarRecord::restore(const Reply& record) {
    const db::Op op = "WarRecord::restore";
    db::Scope scope;
    bool isStored =
        db::exec(op, "DELETE FROM TB_WAR_ITEMS") && db::exec(op, "DELETE FROM TB_WAR_USER_MISSION");
    if (Reply user = record["USER"]; user.size())
        isStored &= db::exec(op, "UPDATE TB_USER SET WAR_MONEY = ?, WAR_POINT = ?", at(user, 1), at(user, 2));
    for (Reply dragon : record["DRAGONS"])
        if (at(dragon, Injured) || at(dragon, Trapped))
            isStored &= db::exec(op,
                                 "UPDATE TB_MYDRAGONS SET D_Stun = ?, D_INJURED = ?, D_TRAPPED = ?, "
                                 "D_CURE_TIME = ? WHERE D_TAG = ?",
                                 at(dragon, Stun), at(dragon, Injured), at(dragon, Trapped),
                                 at(dragon, CureTime), at(dragon, Tag));
    for (Reply item : record["WAR_ITEMS"])
        isStored &=
            db::exec(op, "INSERT OR REPLACE INTO TB_WAR_ITEMS VALUES (?, ?)", at(item, 0), at(item, 1));
    for (Reply mission : record["WAR_MISSION"])
        isStored &= db::exec(op, "INSERT OR REPLACE INTO TB_WAR_USER_MISSION VALUES (?, ?, ?)",
                             at(mission, 0), at(mission, 1), at(mission, 2));
    return isStored && scope.commit();
}
