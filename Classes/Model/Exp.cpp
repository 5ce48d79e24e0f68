#include "Classes/Model/Exp.h"

#include "Classes/Manager/Database.h"

int Exp::getLevelExp(int level) {
    return db::value("Exp::getLevelExp", "SELECT EXP FROM TB_EXP WHERE LEVEL = ?", 0, level);
}

bool Exp::updateExpDataSet(const Reply& rows) {
    db::Scope scope;
    for (Reply row : rows)
        if (!db::exec("Exp::updateExpDataSet", "INSERT OR REPLACE INTO TB_EXP (LEVEL, EXP) VALUES (?, ?)",
                      row.integer("LEVEL"), row.integer("EXP")))
            return false;
    return scope.commit();
}
