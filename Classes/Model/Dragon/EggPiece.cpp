/*
 * Stores how many of the five pieces the player has of each temple egg, one row per egg in
 * TB_EGG_PIECE, and the pieces turned into codes in TB_EGGPIECE_CODE. Changes to the counts are
 * UPDATEs of rows that must exist already, which updateEggPieceData sees to. They add a signed
 * amount with no floor at 0, so checking that there is enough is up to the caller.
 */
#include "Classes/Model/Dragon/EggPiece.h"

#include "Classes/Manager/Database.h"
#include "Classes/Model/Player/ScenarioManager.h"
#include "engine/base/text.h"

std::vector<Ref<EggPiece>> EggPiece::getPieceList() {
    return db::list("EggPiece::getPieceList",
                    "SELECT EGG_NO, PIECE_1, PIECE_2, PIECE_3, PIECE_4, PIECE_5 FROM TB_EGG_PIECE",
                    [](const db::Row& row) {
                        Ref<EggPiece> held = create();
                        auto& pieces = held->pieces;
                        row.read(0, held->egg, pieces[0], pieces[1], pieces[2], pieces[3], pieces[4]);
                        return held;
                    });
}

// Each comparison in the SQL is 1 or 0, so only the chosen column changes: piece 3 with change -1
// takes one from PIECE_3 and adds 0 to the rest. The range check is there because piece 6 would
// match no column and still run.
bool EggPiece::updateMyEggPiece(int egg, int piece, int change) {
    return piece >= 1 && piece <= 5 &&
           db::exec("EggPiece::updateMyEggPiece",
                    "UPDATE TB_EGG_PIECE SET PIECE_1 = PIECE_1 + (?2 = 1) * ?3, PIECE_2 = PIECE_2 + (?2 = 2) "
                    "* ?3, "
                    "PIECE_3 = PIECE_3 + (?2 = 3) * ?3, PIECE_4 = PIECE_4 + (?2 = 4) * ?3, "
                    "PIECE_5 = PIECE_5 + (?2 = 5) * ?3 WHERE EGG_NO = ?1",
                    egg, piece, change);
}

bool EggPiece::addFound(int egg, int piece, int count) {
    // While the story looks for the pieces of one egg, those of the others aren't what it looks for.
    bool isAnother = ScenarioManager::getZezadScenarioStatus() == ScenarioManager::eggHunt &&
                     ScenarioManager::getScenarioEggPieceType() != egg;
    db::Scope scope;
    // Unless the egg is another one, the story's record must succeed before the piece is added. A
    // failure of either step skips the commit, so the two are kept or dropped together.
    return (isAnother || ScenarioManager::updateScenarioEggPiece(piece)) &&
           updateMyEggPiece(egg, piece, count) && scope.commit();
}

bool EggPiece::updateWholeEgg(int egg, int change) {
    return db::exec(
        "EggPiece::updateWholeEgg",
        "UPDATE TB_EGG_PIECE SET PIECE_1 = PIECE_1 + ?2, PIECE_2 = PIECE_2 + ?2, "
        "PIECE_3 = PIECE_3 + ?2, PIECE_4 = PIECE_4 + ?2, PIECE_5 = PIECE_5 + ?2 WHERE EGG_NO = ?1",
        egg, change);
}

bool EggPiece::updateEggPieceData() {
    db::Scope scope;
    // An egg that has a row is left alone, so this can run again without resetting its counts.
    for (int egg = 1; egg <= 6; ++egg)
        if (!db::exec("EggPiece::updateEggPieceData",
                      "INSERT INTO TB_EGG_PIECE (EGG_NO) SELECT ?1 "
                      "WHERE NOT EXISTS (SELECT 1 FROM TB_EGG_PIECE WHERE EGG_NO = ?1)",
                      egg))
            return false;
    return scope.commit();
}

std::vector<Ref<TempleEgg>> TempleEgg::loadEggPieceCode() {
    return db::list("TempleEgg::loadEggPieceCode",
                    "SELECT CODE_TAG, EGG_NO, PIECE_NO, CODE_TEXT FROM TB_EGGPIECE_CODE",
                    [](const db::Row& row) {
                        Ref<TempleEgg> code = create();
                        row.read(0, code->tag, code->egg, code->piece, code->code);
                        return code;
                    });
}

TempleEgg::Pictures TempleEgg::getCheckEggInfo(int egg, bool front) {
    int element = egg == 5 ? 6 : egg == 6 ? 5 : egg;  // its pictures have light and dark the other way round
    // For egg 5 only the element picture changes its number: egg5 and dragon_mark5 go with
    // elemen_s_6.
    return {format(front ? "darov/egg%d" : "darov/egg%d_back", egg), format("darov/dragon_mark%d", egg),
            format("common/elemen_s_%d", element)};
}

bool TempleEgg::deleteEggPiece(int tag) {
    return db::exec("TempleEgg::deleteEggPiece", "DELETE FROM TB_EGGPIECE_CODE WHERE CODE_TAG = ?", tag);
}
