/*
 * Looks up a level's experience in TB_EXP, with 0 for a missing level, and stores that table's
 * rows from a Reply.
 */
#include "Classes/Model/Dragon/Exp.h"

#include "Classes/Model/World/Catalogue.h"

int Exp::getLevelExp(int level) {
    return db::value("Exp::getLevelExp", "SELECT EXP FROM TB_EXP WHERE LEVEL = ?", 0, level);
}

bool Exp::updateExpDataSet(const Reply& rows) {
    static const CatalogueTable table("TB_EXP", {{"LEVEL"}, {"EXP"}});
    return table.store("Exp::updateExpDataSet", rows);
}
