#include "Classes/War/WarAdventurePopup.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Hub/Travel.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/World/FieldType.h"
#include "Classes/Model/World/WarManager.h"
#include "Classes/Model/World/WarMissionManager.h"

static const Window window{"WarAdventurePopup",
                           [](int field) { return WarAdventurePopup::create(field ? field : 1); }};

bool WarAdventurePopup::init(int field) {
    const WarManager* war = WarManager::getInstance();
    bool isHome = war->showsOwnSide(), isLight = war->warSide != WarManager::Dark;
    std::string name = text(WarManager::nameOf(field));
    auto picture = [isLight](int index) {
        const char* crystals = isLight ? "war/img_light_result" : "war/img_dark_result";
        Sprite* box = Sprite::frame("worldmap/dropitem_bg");
        box->add(Sprite::frame(index ? "war/img_money_result" : crystals),
                 {.at = box->getContentSize().middle(), .scale = 0.4f});
        return box;
    };
    return setUp(name, {2, picture}, text(isHome ? "warHideInField" : "exploreAdventureField", name, name),
                 button(isHome ? "hide" : "explore", [=, this](MenuItem* item) { go(item, field); }));
}

void WarAdventurePopup::go(MenuItem* button, int field) {
    const WarManager* war = WarManager::getInstance();
    const char* place = war->showsOwnSide() ? "WarColosseumScene" : "WarAdventure";
    if (!Dragon::getVisibleDragon()) return notice("warning_nochar_comment");
    button->setEnabled(false);
    if (!war->showsOwnSide() && field == war->luckyField())
        WarMissionManager::updateMissionCountAtIdx(WarMissionManager::LuckyField, 1);
    explore({place, static_cast<int>(FieldType::WarForest) + field - 1});
}
