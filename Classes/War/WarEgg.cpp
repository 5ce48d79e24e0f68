#include "Classes/War/WarEgg.h"

#include "Classes/Manager/Database.h"
#include "Classes/Manager/Market.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Item/Reward.h"
#include "Classes/Model/World/WarManager.h"

#include <array>

namespace warEgg {

static Reward draw(int side) {
    static const std::array eastern{std::vector{81, 82, 84}, std::vector{83, 85, 86}},
        usual{std::vector{284, 288, 289}, std::vector{286, 287, 290}};
    const std::string& market = Market::current().name;
    bool isEastern = market == "TAIWAN" || market == "TAIWAN_GOOGLE" || market == "HONGKONG";
    return drawReward({{1, (isEastern ? eastern : usual).at(side == WarManager::Dark), 1, Reward::Egg}});
}

int give(bool& raisedHonor) {
    const WarManager* war = WarManager::getInstance();
    int before = db::value("warEgg::give", "SELECT D_NO FROM TB_WAR_EGG WHERE WAR_NO = ?", 0, war->warNo);
    if (before) return before;
    Reason reason("전쟁 승리");
    Reward egg = draw(war->warSide);
    db::Scope scope;
    if (!egg.give(raisedHonor) ||
        !db::storeOnly("warEgg::give", "DELETE FROM TB_WAR_EGG",
                       "INSERT INTO TB_WAR_EGG (WAR_NO, D_NO) VALUES (?, ?)", war->warNo, egg.no))
        return 0;
    Dragon::updateDragonBook(1, egg.no);
    return scope.commit() ? egg.no : 0;
}

}  // namespace warEgg
