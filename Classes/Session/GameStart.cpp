// What a new game state begins with. It reaches up into the model: nothing below includes it.
#include "Classes/Manager/DBManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/SystemApp.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Dragon/EggPiece.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Item/RewardItem.h"
#include "Classes/Model/Player/Honor.h"
#include "Classes/Model/Player/Quest.h"
#include "Classes/Model/Player/Title.h"
#include "engine/base/clock.h"

GameManager::GameManager() = default;
GameManager::~GameManager() = default;

// Each step goes on when one before it has failed and said so.
void GameManager::init() {
    db::Scope scope;
    (void)Title::updateTitleDataSet();
    (void)EggPiece::updateEggPieceData();
    (void)Quest::updateQuestDataSet();
    (void)Honor::updateHonorDataSet();

    DBManager::fixEtcItem();
    Dragon::updateCapsul2Stat();
    Dragon::updateDragonWrongDef();
    DBManager::getUserNoAndUserID(userNo, userNick);
    Item::removeWrongFoodItems();
    Quest::resetWrongClear();
    Item::removeChooItems();
    (void)scope.commit();
}

bool GameManager::writeUpdTime() {
    int64_t now = Clock::seconds();
    int version = SystemApp::getVersionCode();
    auto rows = db::find<int>("GameManager::writeUpdTime1", "SELECT count(*) FROM TB_SYSTEM_INFO");
    if (!rows) return false;
    if (*rows == 0) {
        (void)db::exec("GameManager::writeUpdTime3",
                       "INSERT INTO TB_SYSTEM_INFO (DB_MOD_TIME, GAME_VERSION) VALUES (?, ?)", now, version);
        return false;
    }
    // A newer app's version stays.
    return db::exec("GameManager::writeUpdTime2",
                    "UPDATE TB_SYSTEM_INFO SET DB_MOD_TIME = ?, GAME_VERSION = max(GAME_VERSION, ?)", now,
                    version);
}
