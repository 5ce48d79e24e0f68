// What a new game state begins with. Reaches up into the model: nothing below includes it.
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/SystemApp.h"
#include "Classes/Model/RewardItem.h"

GameManager::GameManager() : market(SystemApp::getMarketName()) {}
GameManager::~GameManager() = default;
