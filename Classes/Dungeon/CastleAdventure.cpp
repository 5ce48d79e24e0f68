#include "Classes/Dungeon/CastleAdventure.h"

#include "Classes/Common/Screens.h"
#include "Classes/Dungeon/DungeonUnderCastleManager.h"
#include "Classes/Manager/Random.h"
#include "Classes/Model/Dragon/DragonRun.h"
#include "Classes/Model/Fight/FieldMonsters.h"

using Castle = DungeonUnderCastleManager;

bool CastleAdventure::setUp(FieldType type) {
    const Castle* castle = Castle::getInstance();
    const Castle::Room& here = castle->rooms[castle->getRoom()];
    room = {castle->stage + 1, here.reward};
    if (!Adventure::setUp(type)) return false;
    isBoss = here.kind == Castle::Room::Boss;
    return true;
}

void CastleAdventure::openMap() { Screens::open("DungeonProgressScene", fade(1)); }

bool CastleAdventure::chooseDragon() {
    dragon = selectDungeonDragonStat();
    if (!dragon) return false;
    auto raised = [](int value, RunBuf buf) {
        return static_cast<int>(value * (1 + getBufAmount(buf) / 100.0));
    };
    dragon->setAtt(raised(dragon->getAtt(), RunBuf::Attack));
    dragon->setDef(raised(dragon->getDef(), RunBuf::Defence));
    dragon->setInitialHp(dragon->getHp());
    dragon->setHp(dragon->getHpRemain());
    updateUsedBuf();
    return true;
}

Exploration CastleAdventure::way() const {
    Exploration way = Adventure::way();
    way.room = room;
    return way;
}

void CastleAdventure::setMonsterStat() {
    ::setMonsterStat(*monster, {fieldType, isBoss, room.stage}, *dragon);
}

static constexpr int gold = 1, lastItem = 1000;

// What has happened is kept at once, and what waited in the room is the player's: the taps only show it.
void CastleAdventure::judge(const Blow& last) {
    Adventure::judge(last);
    if (!last.isOver()) return;
    dragon->setHpRemain(dragon->getHp());
    Castle::getInstance()->leaveRoom(*dragon, last.isWon(), [this] {
        if (room.reward > gold) booty = Adventure::take(room.reward > lastItem ? AnEgg : AnItem);
        else earned = Adventure::winnings();
    });
}

void CastleAdventure::leaveBooty() {
    if (room.reward <= gold) return showWinnings();
    then([this] { room.reward > lastItem ? showEgg() : showItem(); });
}

// Half of the defeats do no harm.
void CastleAdventure::stun() {
    if (roll(2) == 0) Castle::getInstance()->isHelped = true;
    else Adventure::stun();
}
