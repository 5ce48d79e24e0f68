#include "Classes/Session/GameStart.h"

#include "Classes/Manager/DBManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Dragon/DragonGrowth.h"
#include "Classes/Model/Dragon/EggPiece.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/Honor.h"
#include "Classes/Model/Player/Quest.h"
#include "Classes/Model/Player/Title.h"

// Each step goes on when one before it has failed and said so.
void startGame(GameManager& game) {
    db::Scope scope;
    (void)Title::updateTitleDataSet();
    (void)EggPiece::updateEggPieceData();
    (void)Quest::updateQuestDataSet();
    (void)Honor::updateHonorDataSet();

    DBManager::fixEtcItem();
    updateCapsul2Stat();
    updateDragonWrongDef();
    int userNo = 0;
    std::string nickname;
    DBManager::getUserNoAndUserID(userNo, nickname);
    game.setUserNo(userNo);
    game.setUserNick(nickname);
    Item::removeWrongFoodItems();
    Quest::resetWrongClear();
    Item::removeChooItems();
    (void)scope.commit();
}
