#include "Classes/Common/Items/FoundEggPiece.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Items/PrizePopup.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Random.h"
#include "Classes/Model/Dragon/EggPiece.h"
#include "Classes/Model/Player/ScenarioManager.h"

void foundEggPiece(int egg, int piece) {
    if (!EggPiece::addFound(egg, piece)) return notice("systemError");
    Reward found{Reward::EggPiece, EggPiece::itemNo(egg, piece)};
    PrizePopup::create(Sprite::frame("honor/txt_achieved"), {found}, text("eggPiece_get"))
        ->show(windowHost());
}

void findEggPiece(int piece, int percent, int morePercent) {
    bool isSought = ScenarioManager::getZezadScenarioStatus() == ScenarioManager::eggHunt &&
                    ScenarioManager::checkScenarioEggPiece(piece);
    if (roll(100) >= percent + (isSought ? morePercent : 0)) return;
    foundEggPiece(isSought ? ScenarioManager::getScenarioEggPieceType() : 1 + roll(6), piece);
}
