#include "Classes/War/WarEgg.h"

#include "Classes/Manager/Database.h"
#include "Classes/Manager/Market.h"
#include "Classes/Manager/Random.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Item/Reward.h"
#include "Classes/Model/World/WarManager.h"

#include <array>

namespace warEgg {

static int draw(int side) {
    static constexpr std::array eastern{std::array{81, 82, 84}, std::array{83, 85, 86}},
        usual{std::array{284, 288, 289}, std::array{286, 287, 290}};
    const std::string& market = Market::current().name;
    bool isEastern = market == "TAIWAN" || market == "TAIWAN_GOOGLE" || market == "HONGKONG";
    return pick((isEastern ? eastern : usual).at(side == WarManager::Dark));
}

int give() {
    const WarManager* war = WarManager::getInstance();
    int before = db::value("warEgg::give", "SELECT D_NO FROM TB_WAR_EGG WHERE WAR_NO = ?", 0, war->warNo);
    if (before) return before;
    Reason reason("전쟁 승리");
    Reward egg{Reward::Egg, draw(war->warSide)};
    db::Scope scope;
    if (!egg.give() ||
        !db::storeOnly("warEgg::give", "DELETE FROM TB_WAR_EGG",
                       "INSERT INTO TB_WAR_EGG (WAR_NO, D_NO) VALUES (?, ?)", war->warNo, egg.no))
        return 0;
    Dragon::updateDragonBook(1, egg.no);
    return scope.commit() ? egg.no : 0;
}

}  // namespace warEgg
