#include "Classes/Colosseum/ColosseumTournamentManager.h"

#include "Classes/Manager/Reply.h"
#include "engine/base/events.h"

ColosseumTournamentManager* ColosseumTournamentManager::getInstance() {
    static Ref<ColosseumTournamentManager> instance = make<ColosseumTournamentManager>();
    return instance;
}

bool ColosseumTournamentManager::init() {
    events::listen(this, "state_wiped", [this] { read(Reply()); });
    return true;
}

void ColosseumTournamentManager::read(const Reply& reply) {
    status = reply.text("tournament_status") == "DONE" ? over : reply.integer("status");
    hasOldData = reply.flag("oldData");
    roomNo = reply.integer("r_no");
    position = reply.integer("position");
    greetingNo = reply.integer("greetingNo");
}
