#include "Classes/Session/RewardList.h"

#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Database.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/NetworkManager.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Item/RewardItem.h"
#include "Classes/Model/Player/Comeback.h"
#include "Classes/Model/Player/Receipts.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Session/InAppPurchase.h"
#include "Classes/Session/LoginManager.h"
#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "engine/files/settings.h"

#include <utility>

// --- rewards that wait on the server ----------------------------------------------------------------------

static std::vector<RewardItem> waiting;
static int64_t listTime = 0;

void RewardList::forget() { waiting.clear(); }

static std::string receiptOf(int rowNo) { return receipts::keyOf("reward", rowNo); }

static RewardItem readPending(const Reply& row) {
    return {.reward = RewardItem::read(row.text("rewardType"), row.text("itemType"), row.integer("itemNo"),
                                       row.integer("itemCnt")),
            .rowNo = row.integer("r_no"),
            .comment = row.text("comment"),
            .enchantLevel = row.integer("eLevel"),
            .enchantType = row.integer("eType"),
            .enchantAmount = static_cast<float>(row.real("eAmount"))};
}

static RewardItem rewardOf(const GameManager::Package& package) {
    return {.reward = RewardItem::read(package.rewardType, package.itemType, package.egg, package.amount),
            .rowNo = -1,
            .comment = package.comment};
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
            if (row.has("rewardType")) waiting.push_back(readPending(row));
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
                                                    {}, {.loading = false});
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
    std::vector<Reward> given;
    for (RewardItem& item : std::exchange(waiting, {})) {
        bool ofEvent = item.rowNo < 1;
        if (!item.isKnown()) {  // what follows doesn't wait for it
            logLine(format("RewardList::receiveRewards: nobody knows item %d", item.reward.no));
            if (!ofEvent) next = int64_t{item.rowNo} + 1;
            continue;
        }
        std::string receipt = ofEvent ? receipts::keyOf("event", event) : receiptOf(item.rowNo);
        bool isNew = !receipts::has(receipt);
        if (!receipts::giveOnce(
                receipt, [&] { return item.give(reasons); })) {  // it comes again, with all that follow
            if (!ofEvent) next = item.rowNo;
            whole = false;
            break;
        }
        if (ofEvent) gotEvent = true;
        else next = int64_t{item.rowNo} + 1;
        if (!isNew) continue;
        lines += item.getLine() + "\n";
        given.push_back(item.reward);
    }
    report(next, gotEvent, event);
    if (whole && lines.empty()) return {};  // the player has seen it all before
    return {text(whole ? "rewardReceivedMsg" : "rewardReceivedFailMsg") + "\n \n" + localTime(listTime) +
                "\n \n" + lines,
            std::move(given)};
}

std::string RewardList::getRewardString(std::string_view json) {
    Reply list = Reply::parse(json);
    if (!list.isReadable()) return "";
    std::string lines;
    for (Reply row : list["rewards"]) lines += readPending(row).getLine() + "\n";
    return text("rewardReceivedMsg") + "\n\n" + localTime(listTime) + "\n\n" + lines;
}

// --- gifts ------------------------------------------------------------------------------------------------

// Where the server keeps no receipts, it offers each gift once, and later maybe another in the same words.
static std::vector<std::string> receiptsFor(const char* list, const Reply& rows) {
    auto offered = receipts::keysOf(list, rows);
    receipts::keepOnly(list, NetworkManager::knowsKeys() ? offered : std::vector<std::string>());
    return offered;
}

// There, this phone has it on record until it is saved.
static bool receive(const Reward& gift, const std::function<bool()>& give) {
    return NetworkManager::knowsKeys() ? give() : InAppPurchase::receive(gift, give);
}

// False when the player has it already. What this version of the game doesn't know counts as given.
static bool giveAtOnce(const std::string& receipt, const Reward& gift, const char* reason) {
    RewardItem item{gift};
    return !receipts::has(receipt) && receipts::giveOnce(receipt, [&] {
        return !item.isKnown() || receive(gift, [&] { return item.give({reason, reason, reason}); });
    });
}

void RewardList::parseSpecialRewards(const Reply& list) {
    auto receipts = receiptsFor("speReds", list);
    for (size_t i = 0; i < list.size(); ++i) {
        Reply row = list[i];
        Reward gift = RewardItem::read(row.text("rewardType"), row.text("itemType"), row.integer("itemNo"),
                                       row.integer("itemCnt"));
        if (!RewardItem{gift}.isKnown() || !giveAtOnce(receipts[i], gift, "스페셜 아이템 지급")) continue;
        settings::set("eventTitle", row.text("title"));
        settings::set("eventMsg", row.text("comment"));
        settings::set("special", 1);
        settings::set("cnt", gift.kind == Reward::Diamonds ? gift.amount : 0);
    }
}

// What the rows say, and once the welcome gift of the last one's kind.
void RewardList::parseSleepRewards(const Reply& list) {
    auto receipts = receiptsFor("sleepItems", list);
    db::Durable durable;
    db::Scope scope;  // who has the rows has the welcome gift, too
    int egg = 0, kind = -1;
    for (size_t i = 0; i < list.size(); ++i) {
        Reply row = list[i];
        Reward gift = RewardItem::read(row.text("reward_type"), row.text("item_type"), row.integer("item_no"),
                                       row.integer("item_cnt"));
        if (!giveAtOnce(receipts[i], gift, "휴먼유저 아이템 지급")) continue;
        if (gift.kind == Reward::Egg) egg = gift.no;
        kind = row.integer("days");
    }
    if (kind < 0) return;
    Reason reason("휴면유저 복귀 이벤트 지급");
    for (Reward& reward : comebackRewards(kind, egg)) {
        auto give = [&] {  // as its window names it: no event doubles the gold
            return reward.kind == Reward::Gold ? UserStatus::returnMoney(reward.amount) : reward.give();
        };
        if (!receive(reward, give))
            logLine("RewardList::parseSleepRewards: " + reward.name() + " isn't given");
    }
    if (!scope.commit()) return;
    settings::set("eggNo", egg);
    settings::set("sleep", kind);
}
