/*
 * Keeps the copy of the dragon on its run, and the buffs of that run, in two tables meant to hold
 * one row each. The updates have no WHERE and rely on that: insertDungeonDragonStat refuses a
 * second dragon, and updateBuf inserts only into an empty table. After a fight updateUsedBuf takes
 * a turn off, and attack and defence drop to 0 with the last one. deleteDungeonDragonStat and
 * resetBuf empty the tables.
 */
#include "Classes/Model/Dragon/DragonRun.h"

#include "Classes/Manager/Database.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/World/Catalogue.h"

// --- the dragon under the castle: a copy, which the run wears out ----------------------------------------

bool insertDungeonDragonStat(const Dragon& dragon) {
    if (getDungeonDragonTag() != 0) return false;
    // The remaining hit points start with the bonus included: 100 and a bonus of 20 are stored as
    // D_HP_REMAIN 120 beside D_HP 100. The arguments are bound by position, so they must follow
    // the order of the columns.
    return db::exec("Dragon::insertDungeonDragonStat",
                    "INSERT INTO TB_DUNGEON_DRAGON (D_NO, D_FOOD, D_EXP, D_HP_REMAIN, D_HP, D_ATT, D_DEF, "
                    "D_GEM1, D_GEM2, D_GEM3, D_GEM4, D_GEM5, D_LEVEL, D_ACC1, D_ACC2, D_ACC3, D_TAG, "
                    "D_CAPSULE) VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)",
                    dragon.getNo(), dragon.getFood(), dragon.getExp(), dragon.getHp() + dragon.getBonusHp(),
                    dragon.getHp(), dragon.getAtt(), dragon.getDef(), dragon.getGem(0), dragon.getGem(1),
                    dragon.getGem(2), dragon.getGem(3), dragon.getGem(4), dragon.getLevel(), dragon.getAcc(0),
                    dragon.getAcc(1), dragon.getAcc(2), dragon.getTag(), dragon.getCapsule());
}

// Starts from the dragon of the stored number and writes the run's values over it. Null comes back
// when the table is empty or the number has no dragon.
Dragon* selectDungeonDragonStat() {
    Dragon* found = nullptr;
    auto read = [&](const db::Row& row) {
        found = Dragon::getDragon(row.integer(0));
        if (!found) return;
        Dragon& d = *found;
        d.setFood(row.integer(1));
        d.setExp(row.integer(2));
        d.setHpRemain(row.integer(3));
        d.setHp(row.integer(4));
        d.setInitialHp(row.integer(4));
        d.setAtt(row.integer(5));
        d.setDef(row.integer(6));
        d.setLevel(row.integer(7));
        d.setTag(row.integer(8));
        d.setCapsule(row.integer(9));
        // Columns 10 to 14 are the gems and 15 to 17 the accessories, so a column put in front of
        // them in the SELECT would shift these numbers.
        for (int slot = 0; slot < 5; ++slot) d.setGem(slot, row.integer(10 + slot));
        for (int which = 0; which < 3; ++which) d.setAcc(which, row.integer(15 + which));
        d.setBossCleared(6);
    };
    (void)db::each("Dragon::selectDungeonDragonStat",
                   "SELECT D_NO, D_FOOD, D_EXP, D_HP_REMAIN, D_HP, D_ATT, D_DEF, D_LEVEL, D_TAG, D_CAPSULE, "
                   "D_GEM1, D_GEM2, D_GEM3, D_GEM4, D_GEM5, D_ACC1, D_ACC2, D_ACC3 FROM TB_DUNGEON_DRAGON",
                   read);
    return found;
}

void updateDungeonDragonStat(const Dragon& dragon) {
    (void)db::exec("Dragon::updateDungeonDragonStat", "UPDATE TB_DUNGEON_DRAGON SET D_HP_REMAIN = ?",
                   dragon.getHpRemain());
}

void updateDDFood(int food) {
    (void)db::exec("Dragon::updateDDFood", "UPDATE TB_DUNGEON_DRAGON SET D_FOOD = ?", food);
}

void deleteDungeonDragonStat() {
    (void)db::exec("Dragon::deleteDungeonStat", "DELETE FROM TB_DUNGEON_DRAGON");
}

int getDungeonDragonTag() {
    return db::value("Dragon::getDungeonDragonTag", "SELECT D_TAG FROM TB_DUNGEON_DRAGON", 0);
}

// With tag 7 on the run, 7 gives false and 8 true. Tag 0 gives true in any case, because 0 also
// stands for no dragon there.
bool checkDungeonDragon(int tag) { return getDungeonDragonTag() != tag || tag == 0; }

// --- the run's buffs ----------------------------------------------------------------------------------

namespace {
struct RunBufs {
    int attack = 0, defence = 0, gold = 0, turns = 0;
};
}  // namespace

static const RunBufs& runBufs() {
    static Kept<RunBufs, db::state> bufs([](RunBufs& into) {
        return db::each(
            "Dragon::getBufAmount",
            "SELECT ATK_BUF_AMOUNT, DEF_BUF_AMOUNT, GOLD_BUF_AMOUNT, BUF_TURN FROM TB_DUNGEON_BUF",
            [&](const db::Row& row) { row.read(0, into.attack, into.defence, into.gold, into.turns); });
    });
    return *bufs;
}

int getBufTurn() { return runBufs().turns; }

int getBufAmount(RunBuf kind) {
    const RunBufs& bufs = runBufs();
    // Gold is answered before the turns are looked at, so it counts even with none left, when
    // attack and defence are worth 0.
    if (kind == RunBuf::Gold) return bufs.gold;
    if (bufs.turns <= 0) return 0;
    return kind == RunBuf::Attack ? bufs.attack : bufs.defence;
}

void updateBuf(RunBuf kind) {
    struct Raise {
        db::Sql more, first;
    };
    // Two attack buffs in a row give 10 with 1 turn, then 15 with 2. Gold goes from 10 to 20 and
    // leaves the turns alone once a row exists. The entries follow RunBuf, which starts at 1,
    // hence the index of kind minus 1.
    static constexpr Raise raises[] = {
        {"UPDATE TB_DUNGEON_BUF SET ATK_BUF_AMOUNT = ATK_BUF_AMOUNT + 5, BUF_TURN = BUF_TURN + 1",
         "INSERT INTO TB_DUNGEON_BUF (ATK_BUF_AMOUNT, BUF_TURN) VALUES (10, 1)"},
        {"UPDATE TB_DUNGEON_BUF SET DEF_BUF_AMOUNT = DEF_BUF_AMOUNT + 5, BUF_TURN = BUF_TURN + 1",
         "INSERT INTO TB_DUNGEON_BUF (DEF_BUF_AMOUNT, BUF_TURN) VALUES (10, 1)"},
        {"UPDATE TB_DUNGEON_BUF SET GOLD_BUF_AMOUNT = GOLD_BUF_AMOUNT + 10",
         "INSERT INTO TB_DUNGEON_BUF (GOLD_BUF_AMOUNT, BUF_TURN) VALUES (10, 1)"},
    };
    const Raise& raise = raises[static_cast<int>(kind) - 1];
    auto rows = db::find<int>("Dragon::updateBuf1", "SELECT count(*) FROM TB_DUNGEON_BUF");
    // If the count can't be read neither statement runs, since a wrong INSERT would add a second
    // row.
    if (rows) (void)db::exec("Dragon::updateBuf2", *rows ? raise.more : raise.first);
}

// The gold buff stays to the run's end.
void updateUsedBuf() {
    (void)db::exec("Dragon::updateUsedBuf", "UPDATE TB_DUNGEON_BUF SET BUF_TURN = max(BUF_TURN - 1, 0), "
                                            "ATK_BUF_AMOUNT = ATK_BUF_AMOUNT * (BUF_TURN > 1), "
                                            "DEF_BUF_AMOUNT = DEF_BUF_AMOUNT * (BUF_TURN > 1)");
}

void resetBuf() { (void)db::exec("Dragon::resetBuf", "DELETE FROM TB_DUNGEON_BUF"); }
