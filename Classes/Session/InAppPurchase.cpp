#include "Classes/Session/InAppPurchase.h"

#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Database.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/Market.h"
#include "Classes/Manager/NetworkManager.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Manager/ScreenHooks.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Item/ItemNo.h"
#include "Classes/Model/Player/ScenarioManager.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Session/LoginManager.h"
#include "engine/base/post.h"
#include "engine/java/java.h"

#include <algorithm>
#include <optional>

namespace {

// How far a purchase is.
enum Step {
    Asked,
    Paid,
    Told
};  // Told: given, but the server hasn't heard yet that its doubled purchase is used

constexpr const char* products[] = {"gem10_3",  "gem25_3",      "gem70_3",     "gem200_3",    "gem400_3",
                                    "gem600_3", "gold100000_3", "scenario1_3", "scenario2_3", "scenario3_3"};

struct Record : Purchase {
    int step = 0, result = 0;
};

Record read(const db::Row& row) {
    Record record;
    row.read(0, record.no, record.kind, record.friendNo, record.isDouble, record.eventItem, record.step,
             record.result);
    return record;
}

std::vector<Record> open(int step) {
    return db::list("InAppPurchase::open",
                    "SELECT NO, KIND, FRIEND_NO, IS_DOUBLE, EVENT_ITEM, STEP, RESULT FROM TB_PURCHASES"
                    " WHERE USER_NO = ? AND STEP = ? ORDER BY NO DESC",
                    read, GameManager::getInstance()->getUserNo(), step);
}

bool finish(int no) { return db::exec("InAppPurchase::close", "DELETE FROM TB_PURCHASES WHERE NO = ?", no); }

bool canBring(const Purchase& purchase, int result) {
    if (result <= 0) return true;
    if (purchase.kind >= Purchase::Package) return result <= 3;
    if (purchase.kind == Purchase::SkyCastle) return result == 1;
    return gemPacks[static_cast<size_t>(purchase.kind)].diamonds == result;
}

std::optional<size_t> packOf(int diamonds) {
    auto pack = std::ranges::find(gemPacks, diamonds, &GemPack::diamonds);
    if (pack == gemPacks.end()) return {};
    return static_cast<size_t>(pack - gemPacks.begin());
}

bool creditGems(const Record& record, int& eventItems) {
    auto pack = packOf(record.result);
    int diamonds = record.result + (pack ? InAppPurchase::bonusOf(static_cast<int>(*pack)) : 0);
    if (!UserStatus::updateCash(record.isDouble ? 2 * diamonds : diamonds, "다이아 결제")) return false;
    if (!pack) return true;
    const GemPack& its = gemPacks[*pack];
    int item = record.eventItem, count = item == ItemNo::eventBall ? its.balls : its.presents;
    eventItems = InAppPurchase::giveExtras(its.gold, item, item ? count : 0);
    return true;
}

// The player has it, and the record is closed: both, or neither.
void give(const Record& record) {
    db::Durable durable;
    db::Scope scope;
    int eventItems = 0;
    bool isGiven = record.kind >= Purchase::Package   ? ScenarioManager::updateScenarioPackage(record.result)
                 : record.kind != Purchase::SkyCastle ? creditGems(record, eventItems)
                                                      : true;
    if (!isGiven) return;
    bool isClosed = record.isDouble
                      ? db::exec("InAppPurchase::give", "UPDATE TB_PURCHASES SET STEP = ? WHERE NO = ?",
                                 Step::Told, record.no)
                      : finish(record.no);
    if (isClosed && scope.commit()) InAppPurchase::tell({record.result, eventItems, record.isDouble, false});
}

// The server credits the friend, and knows by the key when it has done so already.
void send(const Record& record) {
    const GameManager* game = GameManager::getInstance();
    auto pack = packOf(record.result);
    Params params{{"nick", game->getUserNick()},
                  {"cashCode", std::to_string(record.result)},
                  {"friendNo", std::to_string(record.friendNo)},
                  {"bonusCash", std::to_string(pack ? InAppPurchase::bonusOf(static_cast<int>(*pack)) : 0)},
                  {"event", "0"},
                  {"key", std::to_string(game->getUserNo()) + "-" + std::to_string(record.no)}};
    auto sent = [record](const Reply& reply) {
        if (reply.isReadable() && finish(record.no)) InAppPurchase::tell({record.result, 0, false, true});
    };
    NetworkManager::getInstance()->loadJson(
        "social/givecash.php", std::move(params), sent, [] {}, false, false);
}

void tellDoubled(const Record& record) {
    auto told = [no = record.no](const Reply& reply) {
        if (reply.isReadable()) (void)finish(no);
    };
    NetworkManager::getInstance()->loadJson(
        "cashEventDone.php", {{"cnt", std::to_string(record.result)}}, told, [] {}, false, false);
}

void onResult(int result) {
    const int user = GameManager::getInstance()->getUserNo();
    db::Durable durable;
    // Whoever asked last: it may be somebody who has logged out since.
    auto records =
        db::list("InAppPurchase::onResult",
                 "SELECT NO, KIND, FRIEND_NO, IS_DOUBLE, EVENT_ITEM, STEP, RESULT FROM TB_PURCHASES"
                 " WHERE STEP = ? ORDER BY NO DESC",
                 read, Step::Asked);
    auto asked =
        std::ranges::find_if(records, [=](const Record& record) { return canBring(record, result); });
    if (result <= 0) {
        if (asked != records.end()) (void)finish(asked->no);
        return InAppPurchase::tell({result, 0, false, false});
    }
    bool isKept =
        asked != records.end()
            ? db::exec("InAppPurchase::onResult", "UPDATE TB_PURCHASES SET STEP = ?, RESULT = ? WHERE NO = ?",
                       Step::Paid, result, asked->no)
            : db::exec("InAppPurchase::onResult",
                       "INSERT INTO TB_PURCHASES (USER_NO, STEP, RESULT) VALUES (?, ?, ?)", user, Step::Paid,
                       result);
    if (isKept) InAppPurchase::settle();
}

}  // namespace

int InAppPurchase::giveExtras(int gold, int eventItem, int count) {
    if (gold) {
        Reason reason("결제 보상");
        db::Scope scope;
        if (UserStatus::updateMoney(gold)) (void)scope.commit();
    }
    Reason reason("결제 이벤트");
    db::Scope scope;
    return count && Item::updateUserItemByNo(eventItem, count) && scope.commit() ? count : 0;
}

bool InAppPurchase::buyCashItem(const Purchase& purchase) {
    const int user = GameManager::getInstance()->getUserNo();
    db::Durable durable;
    if (!db::exec("InAppPurchase::buyCashItem",
                  "INSERT INTO TB_PURCHASES (USER_NO, KIND, FRIEND_NO, IS_DOUBLE, EVENT_ITEM) VALUES (?, ?, "
                  "?, ?, ?)",
                  user, purchase.kind, purchase.friendNo, purchase.isDouble, purchase.eventItem))
        return false;
    int no = db::value("InAppPurchase::buyCashItem", "SELECT max(NO) FROM TB_PURCHASES", 0);
    const char* product =
        purchase.kind >= 0 && purchase.kind < std::ssize(products) ? products[purchase.kind] : "";
    if (java::call(java::activity, "requestPurchase", user, std::string(product))) return true;
    (void)finish(no);
    return false;
}

void InAppPurchase::completed(int result) {
    post([=] { onResult(result); });
}

void InAppPurchase::settle() {
    if (!GameManager::getInstance()->getUserNo()) return;
    for (const Record& record : open(Step::Paid)) record.friendNo ? send(record) : give(record);
    for (const Record& record : open(Step::Told)) tellDoubled(record);
    settlePayments();
}

void InAppPurchase::tell(const Settled& settled) {
    constexpr int packages = 3;
    bool isPaid = settled.result > 0, isPackage = isPaid && settled.result <= packages;
    if (isPaid && !settled.isGift) LoginManager::save({}, inBackground);
    if (onSettled && !isPackage) return onSettled(settled);
    screenHooks.tell({isPackage        ? text("itemGived")
                      : !isPaid        ? text(settled.result ? "inapp_error_mesg" : "inapp_cancel_mesg")
                      : settled.isGift ? text("diaGiftSent", settled.result)
                                       : text("gemPurchased", settled.result)});
}

bool InAppPurchase::isDoubleUsed() { return !open(Step::Told).empty(); }

int InAppPurchase::bonusOf(int pack) {
    const GameManager* game = GameManager::getInstance();
    return Market::current().name == "POLAND" && game->polEvent == 1
             ? game->polMultipliers[static_cast<size_t>(pack)]
             : 0;
}
