#include "Classes/Manager/Database.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/World/Catalogue.h"

// --- breeding -----------------------------------------------------------------------------------------

bool Dragon::updateDragonBreed(int firstTag, int secondTag, int time, int special) {
    return db::exec("Dragon::updateDragonBreed",
                    "INSERT INTO TB_DRAGON_BREED (DRAGON_TAG1, DRAGON_TAG2, BREED_TIME, SPECIAL) "
                    "VALUES (?, ?, ?, ?)",
                    firstTag, secondTag, time, special);
}

Breed* Dragon::getDragonBreed() {
    Breed* running = nullptr;
    (void)db::each("Dragon::getDragonBreed",
                   "SELECT DRAGON_TAG1, DRAGON_TAG2, BREED_TIME, SPECIAL FROM TB_DRAGON_BREED",
                   [&](const db::Row& row) {
                       running = Breed::create();
                       row.read(0, running->firstTag, running->secondTag, running->time, running->special);
                   });
    return running;
}

bool Dragon::deleteDragonBreed() {
    return db::exec("Dragon::deleteDragonBreed", "DELETE FROM TB_DRAGON_BREED");
}

// --- the dragon under the castle: a copy, which the run wears out ----------------------------------------

bool Dragon::insertDungeonDragonStat() {
    if (getDungeonDragonTag() != 0) return false;
    return db::exec("Dragon::insertDungeonDragonStat",
                    "INSERT INTO TB_DUNGEON_DRAGON (D_NO, D_FOOD, D_EXP, D_HP_REMAIN, D_HP, D_ATT, D_DEF, "
                    "D_GEM1, D_GEM2, D_GEM3, D_GEM4, D_GEM5, D_LEVEL, D_ACC1, D_ACC2, D_ACC3, D_TAG, "
                    "D_CAPSULE) VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)",
                    getNo(), food, exp, hp + getBonusHp(), getHp(), getAtt(), getDef(), gems[0], gems[1],
                    gems[2], gems[3], gems[4], level, accessories[0], accessories[1], accessories[2], tag,
                    capsule);
}

Dragon* Dragon::selectDungeonDragonStat() {
    Dragon* found = nullptr;
    auto read = [&](const db::Row& row) {
        found = getDragon(row.integer(0));
        if (!found) return;
        Dragon& d = *found;
        int column = row.read(1, d.food, d.exp, d.hpRemain, d.hp, d.att, d.def, d.level, d.tag, d.capsule);
        for (int& gem : d.gems) column = row.read(column, gem);
        for (int& accessory : d.accessories) column = row.read(column, accessory);
        d.initialHp = d.hp;
        d.bossesCleared = 6;
    };
    (void)db::each("Dragon::selectDungeonDragonStat",
                   "SELECT D_NO, D_FOOD, D_EXP, D_HP_REMAIN, D_HP, D_ATT, D_DEF, D_LEVEL, D_TAG, D_CAPSULE, "
                   "D_GEM1, D_GEM2, D_GEM3, D_GEM4, D_GEM5, D_ACC1, D_ACC2, D_ACC3 FROM TB_DUNGEON_DRAGON",
                   read);
    return found;
}

void Dragon::updateDungeonDragonStat() {
    (void)db::exec("Dragon::updateDungeonDragonStat", "UPDATE TB_DUNGEON_DRAGON SET D_HP_REMAIN = ?",
                   getHpRemain());
}

void Dragon::updateDDFood(int food) {
    (void)db::exec("Dragon::updateDDFood", "UPDATE TB_DUNGEON_DRAGON SET D_FOOD = ?", food);
}

void Dragon::deleteDungeonDragonStat() {
    (void)db::exec("Dragon::deleteDungeonStat", "DELETE FROM TB_DUNGEON_DRAGON");
}

int Dragon::getDungeonDragonTag() {
    return db::value("Dragon::getDungeonDragonTag", "SELECT D_TAG FROM TB_DUNGEON_DRAGON", 0);
}

bool Dragon::checkDungeonDragon(int tag) { return getDungeonDragonTag() != tag || tag == 0; }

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

int Dragon::getBufTurn() { return runBufs().turns; }

int Dragon::getBufAmount(RunBuf kind) {
    const RunBufs& bufs = runBufs();
    if (kind == RunBuf::Gold) return bufs.gold;
    if (bufs.turns <= 0) return 0;
    return kind == RunBuf::Attack ? bufs.attack : bufs.defence;
}

void Dragon::updateBuf(RunBuf kind) {
    struct Raise {
        db::Sql more, first;
    };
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
    if (rows) (void)db::exec("Dragon::updateBuf2", *rows ? raise.more : raise.first);
}

// The gold buff stays to the run's end.
void Dragon::updateUsedBuf() {
    (void)db::exec("Dragon::updateUsedBuf", "UPDATE TB_DUNGEON_BUF SET BUF_TURN = max(BUF_TURN - 1, 0), "
                                            "ATK_BUF_AMOUNT = ATK_BUF_AMOUNT * (BUF_TURN > 1), "
                                            "DEF_BUF_AMOUNT = DEF_BUF_AMOUNT * (BUF_TURN > 1)");
}

void Dragon::resetBuf() { (void)db::exec("Dragon::resetBuf", "DELETE FROM TB_DUNGEON_BUF"); }
