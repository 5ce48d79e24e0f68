#include "Classes/War/WarEgg.h"

#include "Classes/Manager/Database.h"
#include "Classes/Manager/Market.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Dragon/DragonBook.h"
#include "Classes/Model/Item/Reward.h"
#include "Classes/Model/Player/Receipts.h"
#include "Classes/Model/World/WarManager.h"

#include <array>
#include <cstdlib>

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
    constexpr auto list = "waregg";
    std::string ofWar = receipts::keyOf(list, war->warNo) + "-", before = receipts::find(ofWar);
    if (!before.empty()) return std::atoi(before.c_str() + ofWar.size());
    Reason reason("전쟁 승리");
    Reward egg = draw(war->warSide);
    std::string receipt = ofWar + std::to_string(egg.no);
    db::Scope scope;
    if (!egg.give(raisedHonor) || !receipts::write(receipt)) return 0;
    receipts::keepOnly(list, {receipt});
    updateDragonBook(1, egg.no);
    return scope.commit() ? egg.no : 0;
}

}  // namespace warEgg
