/*
 * Writes one movement as a row of TB_USE_LOG2, stamped with Util::localTime() at the moment of
 * writing, and returns whether the insert succeeded.
 */
#include "Classes/Model/Player/MovementLog.h"

#include "Classes/Manager/Util.h"

bool logMovement(const db::Op& op, const Movement& movement) {
    return db::exec(op,
                    "INSERT INTO TB_USE_LOG2 (ITEM_TYPE, ITEM_NO, COUNT, USAGE, TOTAL, LOG, REG_DATE) "
                    "VALUES (?, ?, ?, ?, ?, ?, ?)",
                    movement.type, movement.no, movement.count, movement.usage, movement.total,
                    movement.reason, Util::localTime());
}
