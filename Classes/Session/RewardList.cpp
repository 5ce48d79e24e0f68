#include "Classes/Session/RewardList.h"

#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/NetworkManager.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Item/RewardItem.h"
#include "Classes/Model/Player/Comeback.h"
#include "Classes/Model/Player/Receipts.h"
#include "Classes/Session/LoginManager.h"
#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "engine/files/settings.h"

#include <utility>

// The lists name the members each in their own way. Null for what is no reward.
static Ref<RewardItem> readReward(const Reply& row, const char* no, const char* rewardType,
                                  const char* itemType, const char* amount) {
    if (!row.has(rewardType)) return nullptr;
    Ref<RewardItem> reward = RewardItem::create();
    reward->no = row.integer(no);
    reward->rewardType = row.text(rewardType);
    reward->itemType = row.text(itemType);
    reward->amount = row.integer(amount);
    return reward;
}

// --- rewards that wait on the server ----------------------------------------------------------------------

static std::vector<Ref<RewardItem>> waiting;
static int64_t listTime = 0;

void RewardList::forget() { waiting.clear(); }

static std::string receiptOf(int rowNo) { return "reward-" + std::to_string(rowNo); }

static Ref<RewardItem> readPending(const Reply& row) {
    Ref<RewardItem> reward = readReward(row, "itemNo", "rewardType", "itemType", "itemCnt");
    if (!reward) return reward;
    reward->rowNo = row.integer("r_no");
    reward->comment = row.text("comment");
    reward->enchantLevel = row.integer("eLevel");
    reward->enchantType = row.integer("eType");
    reward->enchantAmount = static_cast<float>(row.real("eAmount"));
    return reward;
}

static Ref<RewardItem> rewardOf(const GameManager::Package& package) {
    Ref<RewardItem> reward = RewardItem::create();
    reward->rowNo = -1;
    reward->no = package.egg;
    reward->rewardType = package.rewardType;
    reward->itemType = package.itemType;
    reward->amount = package.amount;
    reward->comment = package.comment;
    return reward;
}

void RewardList::parseRewards(const Reply& reply) {
    const GameManager::Package& package = GameManager::getInstance()->package;
    bool listed = reply.has("rewards") && reply.has("rewardtime");
    if (!listed && package.event < 1) return;
    waiting.clear();
    if (listed) {
        std::vector<std::string> offered;
        for (Reply row : reply["rewards"]) {
            offered.push_back(receiptOf(row.integer("r_no")));
            if (Ref<RewardItem> reward = readPending(row)) waiting.push_back(reward);
        }
        receipts::keepOnly("reward", offered);
        listTime = reply.big("rewardtime");
    }
    if (package.event > 0) {
        waiting.push_back(rewardOf(package));
        listTime = Clock::seconds();
    }
    settings::set("rewardTime", static_cast<double>(listTime));
}

static std::string localTime(int64_t seconds) {
    std::tm local = Util::calendar(seconds);
    return format("%d-%02d-%02d %02d:%02d:%02d", local.tm_year + 1900, local.tm_mon + 1, local.tm_mday,
                  local.tm_hour, local.tm_min, local.tm_sec);
}

// Not before the server has a state with them: else it would forget what nobody else has.
static void report(int64_t next, bool gotEvent, int event) {
    LoginManager::save(
        [=] {
            NetworkManager::getInstance()->loadJson("update_reward_v2.php",
                                                    {{"r_no", std::to_string(next)},
                                                     {"appEvent", std::to_string(gotEvent)},
                                                     {"eventNum", std::to_string(event)}},
                                                    {}, {}, false);
        },
        inBackground);
}

RewardList::Report RewardList::receiveRewards(const RewardReasons& reasons) {
    GameManager& game = *GameManager::getInstance();
    if (waiting.empty() || game.getUserNo() == 0) return {};

    int event = std::exchange(game.package.event, 0);
    int64_t next = 0;  // the first row that the server has to send again
    bool gotEvent = false, whole = true;
    std::string lines;
    std::vector<Ref<RewardItem>> given;
    for (const Ref<RewardItem>& reward : std::exchange(waiting, {})) {
        bool ofEvent = reward->rowNo < 1;
        if (!reward->isKnown()) {  // what follows doesn't wait for it
            logLine(format("RewardList::receiveRewards: nobody knows item %d", reward->no));
            if (!ofEvent) next = int64_t{reward->rowNo} + 1;
            continue;
        }
        std::string receipt = ofEvent ? "event-" + std::to_string(event) : receiptOf(reward->rowNo);
        bool isNew = !receipts::has(receipt);
        if (!receipts::giveOnce(
                receipt, [&] { return reward->give(reasons); })) {  // it comes again, with all that follow
            if (!ofEvent) next = reward->rowNo;
            whole = false;
            break;
        }
        if (ofEvent) gotEvent = true;
        else next = int64_t{reward->rowNo} + 1;
        if (!isNew) continue;
        lines += reward->getLine() + "\n";
        given.push_back(reward);
    }
    report(next, gotEvent, event);
    if (whole && lines.empty()) return {};  // the player has seen it all before
    return {text(whole ? "rewardReceivedMsg" : "rewardReceivedFailMsg") + "\n \n" + localTime(listTime) +
                "\n \n" + lines,
            std::move(given)};
}

// --- gifts ------------------------------------------------------------------------------------------------

// Of a list whose rows have no numbers. False when the player has it already, or it can't be given.
static bool giveAtOnce(const char* list, const Reply& row, const RewardItem& gift, const char* reason) {
    std::string receipt = receipts::keyOf(list, row);
    return !receipts::has(receipt) && receipts::giveOnce(receipt, [&] {
        return gift.give({reason, reason, reason});
    });
}

static void forgetOthers(const char* list, const Reply& rows) {
    std::vector<std::string> offered;
    for (Reply row : rows) offered.push_back(receipts::keyOf(list, row));
    if (!offered.empty()) receipts::keepOnly(list, offered);
}

void RewardList::parseSpecialRewards(const Reply& list) {
    constexpr auto name = "speReds";
    forgetOthers(name, list);
    for (Reply row : list) {
        Ref<RewardItem> gift = readReward(row, "itemNo", "rewardType", "itemType", "itemCnt");
        if (!gift || !giveAtOnce(name, row, *gift, "스페셜 아이템 지급")) continue;
        settings::set("eventTitle", row.text("title"));
        settings::set("eventMsg", row.text("comment"));
        settings::set("special", 1);
        settings::set("cnt", gift->itemType == "dia" ? gift->amount : 0);
    }
}

// What the rows say, and once the welcome gift of the last one's kind.
void RewardList::parseSleepRewards(const Reply& list) {
    constexpr auto name = "sleepItems";
    forgetOthers(name, list);
    int egg = 0, kind = -1;
    for (Reply row : list) {
        Ref<RewardItem> gift = readReward(row, "item_no", "reward_type", "item_type", "item_cnt");
        if (!gift || !giveAtOnce(name, row, *gift, "휴먼유저 아이템 지급")) continue;
        if (gift->rewardType == "egg") egg = gift->no;
        kind = row.integer("days");
    }
    if (kind < 0) return;
    Reason reason("휴면유저 복귀 이벤트 지급");
    for (Reward& reward : comebackRewards(kind, egg))
        if (!reward.give()) logLine("RewardList::parseSleepRewards: " + reward.name() + " isn't given");
    settings::set("eggNo", egg);
    settings::set("sleep", kind);
}
