#include "Classes/Colosseum/Gatekeeper.h"

#include "Classes/Manager/DBManager.h"

static constexpr int often = 10;

void gatekeeper::countMatch() { DBManager::updateMacroCount(DBManager::getMacroCount() + 1); }
bool gatekeeper::isSuspicious() { return DBManager::getMacroCount() % often == often - 1; }
void gatekeeper::trust() { DBManager::updateMacroCount(0); }
