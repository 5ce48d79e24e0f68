/*
 * Turns an entry of the server's reward lists into something the player can get, gives it and
 * words the message about it. read() builds the Reward from the server's names, isKnown() tells
 * whether it can be given, give() books it under the reason that fits its kind, and getLine()
 * describes it afterwards. give() also enchants the accessories, whose tags come from the reward
 * itself.
 */
#include "Classes/Model/Item/RewardItem.h"

#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Database.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Item/Card.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/UserStatus.h"

#include <algorithm>
#include <tuple>

// An amount of 0 marks a type that isn't in the list, and isKnown() turns such a reward down.
Reward RewardItem::read(std::string_view rewardType, std::string_view itemType, int no, int amount) {
    constexpr std::string_view types[] = {"item", "egg", "card", "cash"};
    constexpr int eggItem = 187;  // an item that is the egg of no certain dragon
    if (!std::ranges::count(types, rewardType)) return {.amount = 0};
    if (rewardType == "cash") return Reward::of(itemType == "dia" ? "dia" : "gold", 0, amount);
    if (rewardType == "item" && no == eggItem) return {Reward::Egg, 0, amount};
    return Reward::of(rewardType, no, amount);
}

bool RewardItem::isKnown() const {
    constexpr ItemType gifts[] = {ItemType::Food, ItemType::Gem, ItemType::Accessory, ItemType::Etc};
    // The catalogue is asked before the item is looked up, because the item's type is read through
    // the pointer at once.
    return reward.amount != 0 && reward.isKnown() &&
           (reward.kind != Reward::Item ||
            std::ranges::count(gifts, Item::getItemByNo(reward.no)->getItemType()));
}

bool RewardItem::give(const RewardReasons& reasons) {
    Reason reason(reward.kind == Reward::Diamonds ? reasons.diamonds
                  : reward.kind == Reward::Gold   ? reasons.gold
                                                  : reasons.goods);
    auto enchant = [this](int tag) {
        return Item::updateEnchantedItemInfo(tag, enchantType, enchantAmount, enchantLevel);
    };
    bool raisedHonor = false;
    db::Scope scope;
    // Enchanting has to come second: the tags are those of accessories already given. If either
    // step fails, the scope ends without a commit.
    return reward.give(raisedHonor) &&
           (enchantLevel == 0 || std::ranges::all_of(reward.accessories, enchant)) && scope.commit();
}

std::string RewardItem::getLine() const {
    auto [kind, no, amount] = std::tuple(reward.kind, reward.no, reward.amount);
    std::string start = comment.empty() ? "" : comment + ": ", number = Util::withCommas(amount);
    if (kind == Reward::Gold) return start + number + text("goldUnit");
    if (kind == Reward::Diamonds) {
        // The balance already contains the gift, so the old one is worked out backwards: 150 now
        // and 100 given reads "50 -> 150".
        int64_t balance = UserStatus::getCash();
        return start + text("diaName") + " " + Util::withCommas(balance - amount) + " -> " +
               Util::withCommas(balance);
    }
    if (kind == Reward::Card)
        return start + Card::getCardName(no) + text("rewardDragonsCard") + " " + number + text("cardUnit");
    Item* item = Item::getItemByNo(no);
    std::string name = kind == Reward::Egg && no > 0
                         ? Item::getEggByNo(no)->getName() + text("rewardDragonsEgg")
                     : item ? item->getName()
                            : "";
    return start + name + " " + number + text("sourceUnit");
}
