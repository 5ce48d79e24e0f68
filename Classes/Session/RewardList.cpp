#include "Classes/Session/RewardList.h"

#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Database.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/NetworkManager.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Item/RewardItem.h"
#include "Classes/Model/Player/Comeback.h"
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
        for (Reply row : reply["rewards"])
            if (Ref<RewardItem> reward = readPending(row)) waiting.push_back(reward);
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

enum class Receipt { Given, GivenBefore, Failed };

// The mark that the player has it is written together with what is given.
static Receipt receive(const RewardItem& reward, int user, int event, const RewardReasons& reasons) {
    const db::Op op = "RewardList::receiveRewards";
    db::Scope scope;
    if (db::value(op, "SELECT count(*) FROM TB_REWARDS_GOT WHERE USER_NO = ? AND R_NO = ? AND EVENT_NO = ?",
                  0, user, reward.rowNo, event))
        return Receipt::GivenBefore;
    bool given = db::exec(op, "INSERT INTO TB_REWARDS_GOT (USER_NO, R_NO, EVENT_NO) VALUES (?, ?, ?)", user,
                          reward.rowNo, event) &&
                 reward.give(reasons) && scope.commit();
    return given ? Receipt::Given : Receipt::Failed;
}

RewardList::Report RewardList::receiveRewards(const RewardReasons& reasons) {
    GameManager& game = *GameManager::getInstance();
    if (waiting.empty() || game.getUserNo() == 0) return {};

    int event = std::exchange(game.package.event, 0);
    int64_t next = 0;  // the first row that the server has to send again
    bool gotEvent = false, whole = true;
    std::string lines;
    std::vector<Ref<RewardItem>> given;
    db::Durable received;  // before the server hears so
    for (const Ref<RewardItem>& reward : std::exchange(waiting, {})) {
        bool ofEvent = reward->rowNo < 1;
        if (!reward->isKnown()) {  // what follows doesn't wait for it
            logLine(format("RewardList::receiveRewards: nobody knows item %d", reward->no));
            if (!ofEvent) next = int64_t{reward->rowNo} + 1;
            continue;
        }
        Receipt receipt = receive(*reward, game.getUserNo(), ofEvent ? event : 0, reasons);
        if (receipt == Receipt::Failed) {  // it comes again, with all that follow
            if (!ofEvent) next = reward->rowNo;
            whole = false;
            break;
        }
        if (ofEvent) gotEvent = true;
        else next = int64_t{reward->rowNo} + 1;
        if (receipt != Receipt::Given) continue;
        lines += reward->getLine() + "\n";
        given.push_back(reward);
    }
    NetworkManager::getInstance()->loadJson("update_reward_v2.php",
                                            {{"r_no", std::to_string(next)},
                                             {"appEvent", std::to_string(gotEvent)},
                                             {"eventNum", std::to_string(event)}},
                                            {}, {}, false);
    if (whole && lines.empty()) return {};  // the player has seen it all before
    return {text(whole ? "rewardReceivedMsg" : "rewardReceivedFailMsg") + "\n \n" + localTime(listTime) +
                "\n \n" + lines,
            std::move(given)};
}

// --- gifts ------------------------------------------------------------------------------------------------

static bool giveAtOnce(const RewardItem& gift, const char* reason) {
    return gift.give({reason, reason, reason});
}

void RewardList::parseSpecialRewards(const Reply& list) {
    for (Reply row : list) {
        Ref<RewardItem> gift = readReward(row, "itemNo", "rewardType", "itemType", "itemCnt");
        if (!gift || !giveAtOnce(*gift, "스페셜 아이템 지급")) continue;
        settings::set("eventTitle", row.text("title"));
        settings::set("eventMsg", row.text("comment"));
        settings::set("special", 1);
        settings::set("cnt", gift->itemType == "dia" ? gift->amount : 0);
    }
}

void RewardList::parseSleepRewards(const Reply& list) {
    for (Reply row : list) {
        Ref<RewardItem> gift = readReward(row, "item_no", "reward_type", "item_type", "item_cnt");
        if (!gift) continue;
        (void)giveAtOnce(*gift, "휴먼유저 아이템 지급");
        int egg = gift->rewardType == "egg" ? gift->no : 0, kind = row.integer("days");
        Reason reason("휴면유저 복귀 이벤트 지급");
        for (Reward& reward : comebackRewards(kind, egg))
            if (!reward.give()) logLine("RewardList::parseSleepRewards: " + reward.name() + " isn't given");
        settings::set("eggNo", egg);
        settings::set("sleep", kind);
    }
}
