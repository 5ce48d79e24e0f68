#include "Classes/War/WarAdventurePopup.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Hub/Travel.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/World/FieldType.h"
#include "Classes/Model/World/WarDuel.h"
#include "Classes/Model/World/WarManager.h"
#include "Classes/Model/World/WarMissionManager.h"

static const Window window{"WarAdventurePopup",
                           [](int field) { return WarAdventurePopup::create(field ? field : 1, false); }};

bool WarAdventurePopup::init(int field, bool isAtHome) {
    bool isLight = WarManager::getInstance()->warSide != WarManager::Dark;
    std::string name = text(WarManager::nameOf(field));
    auto find = [isLight](int index) {
        const char* crystals = isLight ? "war/img_light_result" : "war/img_dark_result";
        Sprite* picture = Sprite::frame(index ? "war/img_money_result" : crystals);
        picture->setScale(0.4f);
        return Find{picture};
    };
    return setUp(name, {2, find}, text(isAtHome ? "warHideInField" : "exploreAdventureField", name, name),
                 button(isAtHome ? "hide" : "explore", [=](MenuItem* item) { go(item, field, isAtHome); }));
}

void WarAdventurePopup::go(MenuItem* button, int field, bool isAtHome) {
    if (!Dragon::getVisibleDragon()) return notice("warning_nochar_comment");
    button->setEnabled(false);
    if (isAtHome) return explore({"WarColosseumScene", WarDuel{.field = field}});
    if (field == WarManager::getInstance()->luckyField())
        WarMissionManager::updateMissionCountAtIdx(WarMissionManager::LuckyField, 1);
    explore({"WarAdventure", static_cast<int>(FieldType::WarForest) + field - 1});
}
