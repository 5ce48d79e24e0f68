#include "Classes/Session/MyCard.h"

#include "Classes/Manager/Database.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/NetworkManager.h"
#include "Classes/Manager/Services.h"
#include "Classes/Model/Item/ItemNo.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Session/InAppPurchase.h"
#include "engine/base/post.h"
#include "engine/base/text.h"
#include "engine/java/java.h"

#include <algorithm>

namespace {

// The row stays until what was paid for is there, and the server asks for the same transaction as often as
// it takes.
struct Payment {
    int no = 0, friendNo = 0;
    bool isEvent = false;
    std::string transaction;
};

// False as well when another answer was faster.
bool finish(int no) {
    return db::value("MyCard::finish", "SELECT NO FROM TB_PAYMENTS WHERE NO = ?", 0, no) &&
           db::exec("MyCard::finish", "DELETE FROM TB_PAYMENTS WHERE NO = ?", no);
}

void give(const Payment& payment, const MyCardPack& pack, int diamonds) {
    db::Durable durable;
    db::Scope scope;
    if (!finish(payment.no) || !UserStatus::updateCash(diamonds, "다이아 결제")) return;
    int balls = InAppPurchase::giveExtras(pack.gold, ItemNo::eventBall, payment.isEvent ? pack.balls : 0);
    if (scope.commit()) InAppPurchase::tell({diamonds, balls, false, false});
}

void send(const Payment& payment, int diamonds) {
    const GameManager* game = GameManager::getInstance();
    std::string user = std::to_string(game->getUserNo()), count = std::to_string(diamonds);
    auto sent = [=](const Reply& reply) {
        if (!reply.isReadable() || !finish(payment.no)) return;
        InAppPurchase::tell({diamonds, 0, false, true});
        NetworkManager::getInstance()->loadJson(
            "cash_log.php", {{"userNo", user}, {"itemCode", count}}, [](const Reply&) {}, [] {}, false,
            false);
    };
    NetworkManager::getInstance()->loadJson(
        "social/givecash_mycard.php",
        {{"nick", game->getUserNick()},
         {"cashCode", count},
         {"friendNo", std::to_string(payment.friendNo)},
         {"event", "0"},
         {"key", payment.transaction}},
        sent, [] {}, false, false);
}

// Only who has just paid hears of a failure; later it is asked again in silence.
void complete(const Payment& payment, bool isNew) {
    auto answered = [=](const Reply& reply) {
        int price = reply.integer("amount");
        auto pack = std::ranges::find(myCardPacks, price, &MyCardPack::price);
        if (reply.has("ResultCode") && reply.integer("ResultCode") != 1) {
            if (finish(payment.no)) InAppPurchase::tell({0, 0, false, false});
        } else if (!reply.has("ResultCode") || pack == myCardPacks.end()) {
            logLine(format("MyCard: nothing is sold for %d", price));
            if (isNew) InAppPurchase::tell({-1, 0, false, false});
        } else {
            int diamonds = payment.isEvent ? pack->eventDiamonds : pack->diamonds;
            payment.friendNo ? send(payment, diamonds) : give(payment, *pack, diamonds);
        }
    };
    auto failed = [isNew] {
        if (isNew) InAppPurchase::tell({-1, 0, false, false});
    };
    NetworkManager::getInstance()->loadJson(services::address("web") + "mycard/mycard_complete.php",
                                            {{"CP_TxID", payment.transaction}}, answered, failed, isNew,
                                            false);
}

std::vector<Payment> paid() {
    return db::list(
        "MyCard::paid", "SELECT NO, FRIEND_NO, IS_EVENT, TX FROM TB_PAYMENTS WHERE USER_NO = ? AND TX != ''",
        [](const db::Row& row) {
            Payment payment;
            row.read(0, payment.no, payment.friendNo, payment.isEvent, payment.transaction);
            return payment;
        },
        GameManager::getInstance()->getUserNo());
}

// It belongs to the newest purchase that waits for one. Without any it is paid by who plays.
void onTransaction(const std::string& transaction) {
    const db::Op op = "MyCard::onTransaction";
    db::Durable durable;
    if (transaction.empty() || db::value(op, "SELECT NO FROM TB_PAYMENTS WHERE TX = ?", 0, transaction))
        return;
    int no = db::value(op, "SELECT NO FROM TB_PAYMENTS WHERE TX = '' ORDER BY NO DESC LIMIT 1", 0);
    bool isKept = no ? db::exec(op, "UPDATE TB_PAYMENTS SET TX = ? WHERE NO = ?", transaction, no)
                     : db::exec(op, "INSERT INTO TB_PAYMENTS (USER_NO, TX) VALUES (?, ?)",
                                GameManager::getInstance()->getUserNo(), transaction);
    for (const Payment& payment : paid())
        if (isKept && payment.transaction == transaction) complete(payment, true);
}

}  // namespace

bool InAppPurchase::buyTaiwanCashItem(int pack, int friendNo, bool isEvent) {
    const MyCardPack& its = myCardPacks.at(static_cast<size_t>(pack));
    const int user = GameManager::getInstance()->getUserNo();
    db::Durable durable;
    if (!db::exec("MyCard::buy", "INSERT INTO TB_PAYMENTS (USER_NO, FRIEND_NO, IS_EVENT) VALUES (?, ?, ?)",
                  user, friendNo, isEvent))
        return false;
    int no = db::value("MyCard::buy", "SELECT max(NO) FROM TB_PAYMENTS", 0);
    std::string description = std::to_string(isEvent ? its.eventDiamonds : its.diamonds) + " diamonds";
    if (java::call(java::activity, "requestPurchase2", user, std::string(its.product), description))
        return true;
    (void)finish(no);
    return false;
}

void InAppPurchase::completed(std::string transaction) {
    post([transaction = std::move(transaction)] { onTransaction(transaction); });
}

void InAppPurchase::settlePayments() {
    for (const Payment& payment : paid()) complete(payment, false);
}
