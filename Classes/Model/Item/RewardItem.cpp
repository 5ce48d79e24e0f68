#include "Classes/Model/Item/RewardItem.h"

#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Database.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Item/Card.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/UserStatus.h"

#include <algorithm>

namespace {

constexpr int eggItem = 187;  // an item that is the egg of no certain dragon

bool giveEggs(int dragon, int amount) { return Dragon::updateEgg(dragon, amount) != Dragon::EggFailed; }

// Each piece has a row of its own in the log, and its own enchantment.
bool giveAccessories(const RewardItem& reward, const char* reason) {
    for (int i = 0; i < reward.amount; ++i)
        if (!Item::updateUserItemByNo(reward.no, 1, reason) ||
            (reward.enchantLevel != 0 &&
             !Item::updateEnchantedItemInfo(Item::getLastAccItemTag(), reward.enchantType,
                                            reward.enchantAmount, reward.enchantLevel)))
            return false;
    return true;
}

bool giveItems(const RewardItem& reward, const RewardReasons& reasons) {
    if (reward.no == eggItem) return giveEggs(0, reward.amount);
    Item* item = Item::getItemByNo(reward.no);
    if (!item) return false;
    switch (item->getItemType()) {
    case ItemType::Food:
    case ItemType::Gem:
    case ItemType::Etc: return Item::updateUserItemByNo(reward.no, reward.amount, reasons.goods);
    case ItemType::Accessory: return giveAccessories(reward, reasons.goods);
    default: return true;  // no gifts
    }
}

std::string itemName(int no) {
    Item* item = Item::getItemByNo(no);
    return item ? item->getName() : "";
}

struct Kind {
    std::string_view rewardType;
    std::string_view itemType;  // empty: any
    bool (*give)(const RewardItem& reward, const RewardReasons& reasons);
    std::string (*name)(int no);
    const char* unit;
};
constexpr Kind kinds[] = {
    {"item", "", giveItems, itemName, "sourceUnit"},
    {"egg", "", [](auto& reward, auto&) { return giveEggs(reward.no, reward.amount); },
     [](int no) { return Item::getEggByNo(no)->getName() + text("rewardDragonsEgg"); }, "sourceUnit"},
    {"card", "", [](auto& reward, auto&) { return Card::updateUserCard(reward.no, reward.amount); },
     [](int no) { return Card::getCardName(no) + text("rewardDragonsCard"); }, "cardUnit"},
    {"cash", "dia",
     [](auto& reward, auto& reasons) { return UserStatus::updateCash(reward.amount, reasons.diamonds); },
     [](int) { return text("diaName"); }, "sourceUnit"},
    {"cash", "",
     [](auto& reward, auto& reasons) {
         Reason reason(reasons.gold);
         return UserStatus::updateMoney(reward.amount);
     },
     [](int) { return std::string(); }, "goldUnit"},
};

// Null for one that this version of the game doesn't know.
const Kind* kindOf(const RewardItem& reward) {
    auto kind = std::find_if(std::begin(kinds), std::end(kinds), [&](const Kind& one) {
        return one.rewardType == reward.rewardType &&
               (one.itemType.empty() || one.itemType == reward.itemType);
    });
    return kind == std::end(kinds) ? nullptr : kind;
}

}  // namespace

bool RewardItem::isKnown() const {
    return kindOf(*this) && (rewardType != "item" || no == eggItem || Item::getItemByNo(no));
}

bool RewardItem::give(const RewardReasons& reasons) const {
    const Kind* kind = kindOf(*this);
    if (!kind) return true;
    Reason reason(reasons.goods);
    db::Scope scope;
    return kind->give(*this, reasons) && scope.commit();
}

std::vector<Reward> RewardItem::toRewards(const std::vector<Ref<RewardItem>>& items) {
    std::vector<Reward> rewards;
    for (const Ref<RewardItem>& item : items) {
        if (item->rewardType == "item" && item->no == eggItem)
            rewards.push_back({Reward::Egg, 0, item->amount});
        else if (item->rewardType == "cash" && item->itemType != "dia")
            rewards.push_back({Reward::Gold, 0, item->amount});
        else rewards.push_back(Reward::of(item->rewardType, item->no, item->amount));
    }
    return rewards;
}

std::string RewardItem::getLine() const {
    const Kind* kind = kindOf(*this);
    std::string name = kind ? kind->name(no) : "";
    std::string line = comment + ": " + name + (name.empty() ? "" : " ");
    if (itemType != "dia") return line + std::to_string(amount) + (kind ? text(kind->unit) : "");
    int64_t balance = UserStatus::getCash();
    return line + std::to_string(balance - amount) + " -> " + std::to_string(balance);
}
