#include "Classes/Session/MyCard.h"

#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/DBManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/NetworkManager.h"
#include "Classes/Manager/Services.h"
#include "Classes/Model/Item/ItemNo.h"
#include "Classes/Model/Player/Receipts.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Session/Exchange.h"
#include "Classes/Session/InAppPurchase.h"
#include "Classes/Session/LoginManager.h"
#include "engine/base/text.h"
#include "engine/java/java.h"
#include "engine/scene/scene.h"

#include <algorithm>
#include <set>

namespace {

using Settled = InAppPurchase::Settled;

struct Payment {
    int no = 0, friendNo = 0;
    bool isEvent = false;
    std::string transaction;
    int price = 0;  // once it is confirmed

    std::string receipt() const { return "mycard-" + transaction; }  // as StateUpload knows it, too
};

// And its payer plays.
bool isOpen(const Payment& payment) {
    return db::value("MyCard::isOpen",
                     "SELECT count(*) FROM TB_PAYMENTS WHERE NO = ? AND USER_NO = ? AND NOT IS_DONE", false,
                     payment.no, GameManager::getInstance()->getUserNo());
}
bool finish(const std::string& transaction) {
    if (transaction.empty()) return true;  // an older app's gift, whose payment was done before
    return db::exec("MyCard::finish", "UPDATE TB_PAYMENTS SET IS_DONE = 1 WHERE TX = ?", transaction);
}

// Also for a payer who has left meanwhile: the service may say so only once.
void confirm(const Payment& payment, int price) {
    db::Durable durable;
    (void)db::exec("MyCard::confirm", "UPDATE TB_PAYMENTS SET PRICE = ? WHERE NO = ?", price, payment.no);
}

void give(const Payment& payment, const MyCardPack& pack, int diamonds) {
    int balls = 0;
    auto credit = [&] {
        if (!UserStatus::updateCash(diamonds, "다이아 결제")) return false;
        balls = InAppPurchase::giveExtras(pack.gold, ItemNo::eventBall, payment.isEvent ? pack.balls : 0);
        return true;
    };
    if (!receipts::giveOnce(payment.receipt(), credit)) return InAppPurchase::tell({Settled::Checking});
    InAppPurchase::tell(
        {.outcome = Settled::Credited, .diamonds = diamonds, .credited = diamonds, .eventItems = balls});
    LoginManager::save({}, inBackground);
}

const Exchange log{"log of a mycard gift", {.path = "cash_log.php"}};

// The server credits the friend. Until then the payment stays open.
const Exchange gift{
    "mycard gift",
    {.path = "social/givecash_mycard.php",
     .receive =
         [](Exchange::End& end) {
             return finish(end.asked.text("_transaction")) &&
                    log.promise({{"userNo", std::to_string(GameManager::getInstance()->getUserNo())},
                                 {"itemCode", end.asked.text("cashCode")}});
         },
     .words = [](const Exchange::End& end) { return text("diaGiftSent", end.asked.integer("cashCode")); },
     .waiting = ""}};

void send(const Payment& payment, int diamonds) {
    gift.begin(
        Director::get().running(),
        {.form = {{"nick", GameManager::getInstance()->getUserNick()},
                  {"cashCode", std::to_string(diamonds)},
                  {"friendNo", std::to_string(payment.friendNo)},
                  {"event", "0"},
                  {"_transaction", payment.transaction}},
         .key = payment.receipt()},
        [diamonds](const Exchange::End& end) {
            if (end.answer == Exchange::Off) return;
            InAppPurchase::tell({end.answer == Exchange::Done ? Settled::Sent : Settled::Sending, diamonds});
            Exchange::settle();
        });
}

bool deliver(const Payment& payment, int price) {
    auto pack = std::ranges::find(myCardPacks, price, &MyCardPack::price);
    if (pack == myCardPacks.end()) return false;
    int diamonds = payment.isEvent ? pack->eventDiamonds : pack->diamonds;
    payment.friendNo ? send(payment, diamonds) : give(payment, *pack, diamonds);
    return true;
}

// Transactions that the service is being asked about. It may take longer than the way to the next map.
auto& asked() {
    static auto& all = *new std::set<std::string>;
    return all;
}

// Asks what was paid, as often as it takes. Only who has just paid hears that it isn't known yet.
void complete(const Payment& payment, bool isNew) {
    if (receipts::has(payment.receipt())) return LoginManager::save({}, inBackground);  // then it is over
    if (deliver(payment, payment.price) || !asked().insert(payment.transaction).second) return;
    auto wait = [=] {
        asked().erase(payment.transaction);
        if (isNew) InAppPurchase::tell({Settled::Checking});
    };
    auto answered = [=](const Reply& reply) {
        asked().erase(payment.transaction);
        int price = reply.integer("amount");
        if (reply.integer("ResultCode") == 1) confirm(payment, price);
        if (!isOpen(payment) || receipts::has(payment.receipt())) return;  // who has paid has left, or has it
        if (reply.has("ResultCode") && reply.integer("ResultCode") != 1) {
            if (finish(payment.transaction)) InAppPurchase::tell({Settled::Cancelled});
        } else if (!reply.has("ResultCode") || !deliver(payment, price)) {
            logLine(format("MyCard: nothing is sold for %d", price));
            wait();
        }
    };
    NetworkManager::getInstance()->loadJson(
        services::address("web") + "mycard/mycard_complete.php", {{"CP_TxID", payment.transaction}}, answered,
        {.failed = wait, .loading = isNew, .says = false, .isApart = true});
}

std::vector<Payment> paid(int user) {
    return db::list(
        "MyCard::paid",
        "SELECT NO, FRIEND_NO, IS_EVENT, TX, PRICE FROM TB_PAYMENTS"
        " WHERE USER_NO = ? AND TX != '' AND NOT IS_DONE",
        [](const db::Row& row) {
            Payment payment;
            row.read(0, payment.no, payment.friendNo, payment.isEvent, payment.transaction, payment.price);
            return payment;
        },
        user);
}

// It belongs to the newest purchase that waits for one. Without any it is paid by who plays, or signs in
// next. False: the phone has no room to write it down.
bool onTransaction(const std::string& transaction) {
    const db::Op op = "MyCard::onTransaction";
    const int user = GameManager::getInstance()->getUserNo();
    db::Durable durable;
    if (transaction.empty() || db::value(op, "SELECT NO FROM TB_PAYMENTS WHERE TX = ?", 0, transaction))
        return true;
    int no = db::value(op, "SELECT NO FROM TB_PAYMENTS WHERE TX = '' ORDER BY NO DESC LIMIT 1", 0);
    bool isKept = no ? db::exec(op, "UPDATE TB_PAYMENTS SET TX = ? WHERE NO = ?", transaction, no)
                     : db::exec(op, "INSERT INTO TB_PAYMENTS (USER_NO, TX) VALUES (?, ?)", user, transaction);
    for (const Payment& payment : paid(user))
        if (isKept && payment.transaction == transaction) complete(payment, true);
    return isKept;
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
    (void)db::exec("MyCard::buy", "DELETE FROM TB_PAYMENTS WHERE NO = ?", no);
    return false;
}

void InAppPurchase::completed(std::string transaction) {
    write([transaction = std::move(transaction)] { return onTransaction(transaction); });
}

void InAppPurchase::settlePayments(int user) {
    if (db::exec("MyCard::settle", "UPDATE TB_PAYMENTS SET USER_NO = ? WHERE USER_NO = 0", user))
        for (const Payment& payment : paid(user)) complete(payment, false);
}
