/*
 * Keeps how far the player is in three stories, and what their chapters need to remember.
 * saveScenario moves the story it is given one step on: two of them are rows 1 and 5 of
 * TB_SCENARIOS, while Zezad's has a table of its own with flags beside the status. The egg of that
 * story is chosen on the way and stored together with the pieces received for it. Further methods
 * give the contents of a package, or look through the player's dragons, eggs and pieces for what a
 * chapter asks for.
 */
#include "Classes/Model/Player/ScenarioManager.h"

#include "Classes/Manager/Database.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Dragon/EggPiece.h"
#include "Classes/Model/Dragon/Grown.h"
#include "Classes/Model/Item/Card.h"
#include "Classes/Model/Item/Item.h"
#include "engine/base/random.h"

#include <algorithm>

// --- where a story stands ---------------------------------------------------------------------------------

int ScenarioManager::getMyScenarioStatus() {
    // -2 stands for a story without a row. updateMyScenarioStatus starts from the same value, so
    // both have to change together.
    return db::value("ScenarioManager::getMyScenarioStatus",
                     "SELECT SCENARIO_STATUS FROM TB_SCENARIOS WHERE SCENARIO_NO = 1", -2);
}

// The first call inserts -2 and raises it to -1 at once, the second gives 0. From then on the
// insert is ignored and the update alone counts.
bool ScenarioManager::updateMyScenarioStatus() {
    db::Scope scope;
    return db::exec("ScenarioManager::updateMyScenarioStatus3",
                    "INSERT OR IGNORE INTO TB_SCENARIOS (SCENARIO_NO, SCENARIO_STATUS) VALUES (1, -2)") &&
           db::exec("ScenarioManager::updateMyScenarioStatus2",
                    "UPDATE TB_SCENARIOS SET SCENARIO_STATUS = SCENARIO_STATUS + 1 WHERE SCENARIO_NO = 1") &&
           scope.commit();
}

int ScenarioManager::getZezadScenarioStatus() {
    return db::value("ScenarioManager::getZezadScenarioStatus", "SELECT STATUS FROM TB_ZEZAD_SCENARIO", -1);
}

// The first call stores -1 and raises it to 0. The table is meant to hold one row, hence the test
// for an existing one before the insert.
bool ScenarioManager::updateZezadScenarioStatus() {
    return db::storeOnly("ScenarioManager::updateZezadScenarioStatus",
                         "INSERT INTO TB_ZEZAD_SCENARIO (STATUS) SELECT -1 "
                         "WHERE NOT EXISTS (SELECT 1 FROM TB_ZEZAD_SCENARIO)",
                         "UPDATE TB_ZEZAD_SCENARIO SET STATUS = STATUS + 1");
}

// Asking also begins the story: without a row it stores 0 and returns that. -1 means that the row
// could not be written.
int ScenarioManager::getSkyCastleScenarioStatus() {
    if (auto status = db::find<int>("ScenarioManager::getSkyCastleScenarioStatus",
                                    "SELECT SCENARIO_STATUS FROM TB_SCENARIOS WHERE SCENARIO_NO = 5"))
        return *status;
    return db::exec("ScenarioManager::getSkyCastleScenarioStatus2",
                    "INSERT INTO TB_SCENARIOS (SCENARIO_NO, SCENARIO_STATUS) VALUES (5, 0)")
             ? 0
             : -1;
}

// Calls the getter for its side effect as well, since the UPDATE needs a row to work on. A story
// not yet begun thus goes to 0 and then to 1.
bool ScenarioManager::updateSkyCastleScenarioStatus() {
    return getSkyCastleScenarioStatus() >= 0 &&
           db::exec("ScenarioManager::updateSkyCastleScenarioStatus",
                    "UPDATE TB_SCENARIOS SET SCENARIO_STATUS = SCENARIO_STATUS + 1 WHERE SCENARIO_NO = 5");
}

// The second chapter has two parts. The third fight is fought anew, and the egg to look for is chosen, when
// the chapter before them ends.
static void saveZezad() {
    using Manager = ScenarioManager;
    // Flags, egg and status belong to one step. A return without commit, or a status that can't be
    // raised, leaves them all as they were.
    db::Scope scope;
    int status = Manager::getZezadScenarioStatus();
    if (status >= Manager::zezadOver) return;
    // Status 2 takes two saves. The first finds the flag for piece 2 on, switches to piece 3 and
    // leaves the status at 2; the second finds it off and goes on to 3.
    if (status == 2 && Manager::getZezad_isGetPiece2()) {
        Manager::setZezad_isGetPiece2(false);
        Manager::setZezad_isGetPiece3(true);
        (void)scope.commit();
        return;
    }
    // Prepares the chapter that begins with status 2: its first part is on and its second off.
    if (status == 1) {
        Manager::setZezad_isGetPiece2(true);
        Manager::setZezad_isGetPiece3(false);
    }
    // These statuses are those before the step, so the egg is chosen as 7 turns into 8, and the
    // fight's flag is cleared as 9 turns into 10.
    if (status == 7) Manager::updateScenarioEggPieceType();
    if (status == 9) Manager::setZezad_isFight(false);
    if (Manager::updateZezadScenarioStatus()) (void)scope.commit();
}

void ScenarioManager::saveScenario(ScenarioType type) {
    switch (type) {
    case ScenarioType::Zureziz: updateMyScenarioStatus(); break;
    case ScenarioType::Zezad: saveZezad(); break;
    case ScenarioType::SkyCastle: updateSkyCastleScenarioStatus(); break;
    }
}

// --- what chapters keep -----------------------------------------------------------------------------------

bool ScenarioManager::getZezad_isFight() {
    return db::value("ScenarioManager::getZezad_isFight", "SELECT FIGHT FROM TB_ZEZAD_SCENARIO", false);
}
// Like the other setters of this table, it changes an existing row and adds none. Before
// updateZezadScenarioStatus has made the row, the call has no effect and the getter goes on
// returning false.
void ScenarioManager::setZezad_isFight(bool on) {
    (void)db::exec("ScenarioManager::setZezad_isFight", "UPDATE TB_ZEZAD_SCENARIO SET FIGHT = ?", on);
}
bool ScenarioManager::getZezad_isWin() {
    return db::value("ScenarioManager::getZezad_isWin", "SELECT WIN FROM TB_ZEZAD_SCENARIO", false);
}
void ScenarioManager::setZezad_isWin(bool on) {
    (void)db::exec("ScenarioManager::setZezad_isWin", "UPDATE TB_ZEZAD_SCENARIO SET WIN = ?", on);
}
bool ScenarioManager::getZezad_isGetPiece2() {
    return db::value("ScenarioManager::getZezad_isGetPiece2", "SELECT PIECE2 FROM TB_ZEZAD_SCENARIO", false);
}
void ScenarioManager::setZezad_isGetPiece2(bool on) {
    (void)db::exec("ScenarioManager::setZezad_isGetPiece2", "UPDATE TB_ZEZAD_SCENARIO SET PIECE2 = ?", on);
}
bool ScenarioManager::getZezad_isGetPiece3() {
    return db::value("ScenarioManager::getZezad_isGetPiece3", "SELECT PIECE3 FROM TB_ZEZAD_SCENARIO", false);
}
void ScenarioManager::setZezad_isGetPiece3(bool on) {
    (void)db::exec("ScenarioManager::setZezad_isGetPiece3", "UPDATE TB_ZEZAD_SCENARIO SET PIECE3 = ?", on);
}

int ScenarioManager::getScenarioParameter() {
    return db::value("ScenarioManager::getScenarioParameter", "SELECT PARAM FROM TB_SKY_SCENARIO", 0);
}

// Deleting first leaves a single row, so the getter needs neither a key nor an order.
bool ScenarioManager::updateScenarioParameter(int value) {
    return db::storeOnly("ScenarioManager::updateScenarioParameter", "DELETE FROM TB_SKY_SCENARIO",
                         "INSERT INTO TB_SKY_SCENARIO (PARAM) VALUES (?)", value);
}

// --- packages ---------------------------------------------------------------------------------------------

int ScenarioManager::getScenarioPackage() {
    return db::value("ScenarioManager::getScenarioPackage", "SELECT PARAM FROM TB_SCENARIO_PACKAGE", 0);
}

// Package 1 brings a dragon and evolution cards, 2 the pieces of an egg, and 3 both. The number is
// stored in the same scope as the contents, so a failure halfway leaves neither.
bool ScenarioManager::updateScenarioPackage(int package) {
    db::Durable durable;
    db::Scope scope;
    if (!db::storeOnly("ScenarioManager::updateScenarioPackage", "DELETE FROM TB_SCENARIO_PACKAGE",
                       "INSERT INTO TB_SCENARIO_PACKAGE (PARAM) VALUES (?)", package))
        return false;
    if (package == 1 || package == 3) {
        if (!Dragon::rewardedDragon(1, {482, 120, 85}, 0, 40)) return false;
        for (int card : evolutionCards)
            if (!Card::updateUserCard(card, 1)) return false;
    }
    if (package == 2 || package == 3) {
        // Chosen once, before the loop, so that the five pieces belong to the same egg.
        int egg = randomInt(1, 6);
        for (int piece = 1; piece <= 5; ++piece)
            if (!Item::updateEggPiece(egg, piece, 1)) return false;
    }
    return scope.commit();
}

// --- Zezad's egg ------------------------------------------------------------------------------------------

// The chosen egg stands among the received pieces, as its number times 100.
int ScenarioManager::getScenarioEggPieceType() {
    // Values from 100 on are the choice, smaller ones are pieces: 400 means egg 4, as the division
    // is one of whole numbers.
    auto chosen = [] {
        return db::value("ScenarioManager::getScenarioEggPieceType",
                         "SELECT PART_NO / 100 FROM TB_SCENARIO_EGG_PIECE WHERE PART_NO >= 100 "
                         "ORDER BY PART_NO DESC",
                         0);
    };
    if (int egg = chosen()) return egg;
    // Reads again what was stored, so that 0 comes back if the choice could not be written, and
    // not an egg that the next call wouldn't know.
    updateScenarioEggPieceType();
    return chosen();
}

// The DELETE takes the received pieces along with the old choice, so collecting starts again from
// nothing.
void ScenarioManager::updateScenarioEggPieceType() {
    (void)db::storeOnly("ScenarioManager::updateScenarioEggPieceType", "DELETE FROM TB_SCENARIO_EGG_PIECE",
                        "INSERT INTO TB_SCENARIO_EGG_PIECE (PART_NO) VALUES (?)", randomInt(1, 6) * 100);
}

// True means that the piece is still lacking, not that the player has it.
bool ScenarioManager::checkScenarioEggPiece(int piece) {
    return !db::find<int>("ScenarioManager::checkScenarioEggPiece",
                          "SELECT 1 FROM TB_SCENARIO_EGG_PIECE WHERE PART_NO = ?", piece);
}

// A piece received twice is ignored. Its number has to stay below 100, or it would be read as a
// chosen egg.
bool ScenarioManager::updateScenarioEggPiece(int piece) {
    return db::exec("ScenarioManager::updateScenarioEggPiece",
                    "INSERT OR IGNORE INTO TB_SCENARIO_EGG_PIECE (PART_NO) VALUES (?)", piece);
}

// One egg must have all its pieces; pieces spread over several eggs don't add up.
bool ScenarioManager::checkEggPiece() {
    return std::ranges::any_of(EggPiece::getPieceList(), [](const EggPiece* held) {
        return std::ranges::all_of(held->pieces, [](int count) { return count > 0; });
    });
}

bool ScenarioManager::hasEvolvedHero(int level) {
    return std::ranges::any_of(Dragon::getMyDragons(), [level](const Dragon* dragon) {
        return dragon->getNo() == 1 && dragon->getCapsule() == 1 && dragon->getLevel() >= level;
    });
}

static bool isZezadDragon(int no) {
    return no >= ScenarioManager::firstZezadDragon && no <= ScenarioManager::lastZezadDragon;
}

bool ScenarioManager::checkZezadEgg() {
    // An egg is listed under the number of the dragon in it, so the same range serves for eggs and
    // dragons.
    return std::ranges::any_of(Item::getUserItem(ItemType::Egg),
                               [](const Item* egg) { return isZezadDragon(egg->getNo()); });
}

bool ScenarioManager::checkZezadDragon() {
    return std::ranges::any_of(Dragon::getMyDragons(),
                               [](const Dragon* dragon) { return isZezadDragon(dragon->getNo()); });
}

// A single dragon has to meet both conditions. A grown dragon of another kind beside a young one
// of Zezad's isn't enough.
bool ScenarioManager::checkZezadDragonLvCond() {
    return std::ranges::any_of(Dragon::getMyDragons(), [](const Dragon* dragon) {
        return isZezadDragon(dragon->getNo()) && isGrown(dragon);
    });
}
