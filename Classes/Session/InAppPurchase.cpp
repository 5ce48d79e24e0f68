#include "Classes/Session/InAppPurchase.h"

#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/DBManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/Market.h"
#include "Classes/Manager/Random.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Manager/ScreenHooks.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Item/ItemNo.h"
#include "Classes/Model/Player/Receipts.h"
#include "Classes/Model/Player/ScenarioManager.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Session/Exchange.h"
#include "Classes/Session/LoginManager.h"
#include "engine/base/events.h"
#include "engine/java/java.h"
#include "engine/scene/scene.h"

#include <algorithm>
#include <optional>
#include <utility>

namespace {

// How far a purchase is.
enum Step { Asked, Paid };

constexpr const char* products[] = {"gem10_3",  "gem25_3",      "gem70_3",     "gem200_3",    "gem400_3",
                                    "gem600_3", "gold100000_3", "scenario1_3", "scenario2_3", "scenario3_3"};

struct Record : Purchase {
    int bonus = 0;  // as promised when the store was asked: its answer may come before the next start's news
    int result = 0;
    std::string receipt;
};

std::vector<Record> recordsOf(int user, int step) {  // the newest first; of everybody for user -1
    return db::list(
        "InAppPurchase::recordsOf",
        "SELECT NO, KIND, FRIEND_NO, IS_DOUBLE, EVENT_ITEM, BONUS, RESULT, RECEIPT FROM TB_PURCHASES"
        " WHERE (USER_NO = ?1 OR ?1 < 0) AND STEP = ?2 ORDER BY NO DESC",
        [](const db::Row& row) {
            Record record;
            row.read(0, record.no, record.kind, record.friendNo, record.isDouble, record.eventItem,
                     record.bonus, record.result, record.receipt);
            return record;
        },
        user, step);
}

bool finish(int no) { return db::exec("InAppPurchase::close", "DELETE FROM TB_PURCHASES WHERE NO = ?", no); }
bool finish(const std::string& receipt) {
    if (receipt.empty()) return true;  // an older app's gift, whose record has gone before
    return db::exec("InAppPurchase::close", "DELETE FROM TB_PURCHASES WHERE RECEIPT = ?", receipt);
}

// A package's result is its number, and no pack has so few diamonds.
constexpr int lastPackage = 3;

bool canBring(const Purchase& purchase, int result) {
    if (result <= 0) return true;
    if (purchase.kind >= Purchase::Package) return result <= lastPackage;
    if (purchase.kind == Purchase::SkyCastle) return result == 1;
    return gemPacks[static_cast<size_t>(purchase.kind)].diamonds == result;
}

std::optional<size_t> packOf(int diamonds) {
    auto pack = std::ranges::find(gemPacks, diamonds, &GemPack::diamonds);
    if (pack == gemPacks.end()) return {};
    return static_cast<size_t>(pack - gemPacks.begin());
}

// What the Polish event adds to that pack now.
int bonusOf(int diamonds) {
    const GameManager* game = GameManager::getInstance();
    auto pack = packOf(diamonds);
    return pack && Market::current().name == "POLAND" && game->polEvent == 1 ? game->polMultipliers[*pack]
                                                                             : 0;
}

bool creditGems(const Record& record, InAppPurchase::Settled& settled) {
    auto pack = packOf(record.result);
    int diamonds = record.result + record.bonus;
    settled.credited = record.isDouble ? 2 * diamonds : diamonds;
    if (!UserStatus::updateCash(settled.credited, "다이아 결제")) return false;
    if (!pack) return true;
    const GemPack& its = gemPacks[*pack];
    int item = record.eventItem, count = item == ItemNo::eventBall ? its.balls : its.presents;
    settled.eventItems = InAppPurchase::giveExtras(its.gold, item, item ? count : 0);
    return true;
}

// The server credits the friend. The record stays until it has said so, whoever is signed in meanwhile.
const Exchange gift{
    "diamonds for a friend",
    {.path = "social/givecash.php",
     .receive = [](Exchange::End& end) { return finish(end.asked.text("_receipt")); },
     .words = [](const Exchange::End& end) { return text("diaGiftSent", end.asked.integer("cashCode")); },
     .waiting = ""}};

// The server hears that its offer of double diamonds was used, and says whether that ends it.
bool hearOfOffer(Exchange::End& end) {
    if (end.reply.integer("rs") != 1) events::tell("double_offer_lasts");
    return true;
}
const Exchange doubleOffer{"double offer", {.path = "cashEventDone.php", .receive = hearOfOffer}};

// Its story begins at the next visit of the village, unless it has.
bool openSkyCastle() {
    constexpr int paid = 2;
    return ScenarioManager::getSkyCastleScenarioStatus() || ScenarioManager::updateScenarioParameter(paid);
}

void give(const Record& record) {
    using enum InAppPurchase::Settled::Outcome;
    InAppPurchase::Settled settled{.outcome = record.kind >= Purchase::Package ? Package : Credited,
                                   .diamonds = record.result,
                                   .isDouble = record.isDouble};
    auto credit = [&] {
        if (record.kind >= Purchase::Package) return ScenarioManager::updateScenarioPackage(record.result);
        if (record.kind == Purchase::SkyCastle) return openSkyCastle();
        return creditGems(record, settled) &&
               (!record.isDouble || doubleOffer.promise({{"cnt", std::to_string(record.result)}}));
    };
    if (receipts::has(record.receipt)) return;
    if (!receipts::giveOnce(record.receipt, credit)) return InAppPurchase::tell({Checking});
    if (record.kind != Purchase::SkyCastle) InAppPurchase::tell(settled);
}

// To a state that has come back without it. Gold is what it came to at first, whatever an event doubles now.
void giveAgain(const Record& record, std::vector<Reward>& given) {
    if (receipts::has(record.receipt)) return;
    Reward present{static_cast<Reward::Kind>(record.bonus), record.eventItem, record.result};
    Reason reason("보상 지급");
    auto give = [&] {
        return present.kind == Reward::Gold ? UserStatus::returnMoney(present.amount) : present.give();
    };
    if (receipts::giveOnce(record.receipt, give)) given.push_back(present);
}

void send(const Record& record) {
    using enum InAppPurchase::Settled::Outcome;
    gift.begin(Director::get().running(),
               {.form = {{"nick", GameManager::getInstance()->getUserNick()},
                         {"cashCode", std::to_string(record.result)},
                         {"friendNo", std::to_string(record.friendNo)},
                         {"bonusCash", std::to_string(record.bonus)},
                         {"event", "0"},
                         {"_receipt", record.receipt}},
                .key = record.receipt},
               [diamonds = record.result](const Exchange::End& end) {
                   if (end.answer != Exchange::Off)
                       InAppPurchase::tell({end.answer == Exchange::Done ? Sent : Sending, diamonds});
               });
}

// False: the phone has no room to write it down.
bool onResult(int result) {
    using enum InAppPurchase::Settled::Outcome;
    db::Durable durable;
    // Whoever asked last: it may be somebody who has logged out since.
    auto records = recordsOf(-1, Step::Asked);
    auto asked =
        std::ranges::find_if(records, [=](const Record& record) { return canBring(record, result); });
    if (result <= 0) {
        if (asked != records.end()) (void)finish(asked->no);
        InAppPurchase::tell({result ? Failed : Cancelled});
        return true;
    }
    // What nobody here has asked for is who plays', or the next one's to sign in.
    int kind = result <= lastPackage ? Purchase::Package : Purchase::Gems;
    bool isKept =
        asked != records.end()
            ? db::exec("InAppPurchase::onResult", "UPDATE TB_PURCHASES SET STEP = ?, RESULT = ? WHERE NO = ?",
                       Step::Paid, result, asked->no)
            : db::exec("InAppPurchase::onResult",
                       "INSERT INTO TB_PURCHASES (USER_NO, KIND, BONUS, STEP, RESULT) VALUES (?, ?, ?, ?, ?)",
                       GameManager::getInstance()->getUserNo(), kind, bonusOf(result), Step::Paid, result);
    if (isKept) InAppPurchase::settle();
    return isKept;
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
    const int bonus = purchase.kind < Purchase::SkyCastle
                        ? bonusOf(gemPacks[static_cast<size_t>(purchase.kind)].diamonds)
                        : 0;
    db::Durable durable;
    if (!db::exec("InAppPurchase::buyCashItem",
                  "INSERT INTO TB_PURCHASES (USER_NO, KIND, FRIEND_NO, IS_DOUBLE, EVENT_ITEM, BONUS)"
                  " VALUES (?, ?, ?, ?, ?, ?)",
                  user, purchase.kind, purchase.friendNo, purchase.isDouble, purchase.eventItem, bonus))
        return false;
    int no = db::value("InAppPurchase::buyCashItem", "SELECT max(NO) FROM TB_PURCHASES", 0);
    const char* product =
        purchase.kind >= 0 && purchase.kind < std::ssize(products) ? products[purchase.kind] : "";
    if (java::call(java::activity, "requestPurchase", user, std::string(product))) return true;
    (void)finish(no);
    return false;
}

// In the record, its kind stands as the bonus, and its number as the event's item.
bool InAppPurchase::receive(const Reward& present, const std::function<bool()>& give) {
    std::string receipt = "present-" + newKey();
    auto giveAndKeep = [&] {
        int gold = UserStatus::getMoney();
        if (!give()) return false;
        int amount = present.kind == Reward::Gold ? UserStatus::getMoney() - gold : present.amount;
        return db::exec("InAppPurchase::receive",
                        "INSERT INTO TB_PURCHASES (USER_NO, KIND, EVENT_ITEM, BONUS, STEP, RESULT, RECEIPT)"
                        " VALUES (?, ?, ?, ?, ?, ?, ?)",
                        GameManager::getInstance()->getUserNo(), Purchase::Present, present.no, present.kind,
                        Step::Paid, amount, receipt);
    };
    return receipts::giveOnce(receipt, giveAndKeep);
}

void InAppPurchase::completed(int result) {
    write([=] { return onResult(result); });
}

// The store says it only once: what the phone has no room for now is written down later.
static std::vector<std::function<bool()>> unwritten;

void InAppPurchase::write(std::function<bool()> report) {
    DBManager::whenOpen([=] {
        if (report()) return;
        unwritten.push_back(report);
        tell({Settled::Checking});
    });
}

void InAppPurchase::settle() {
    for (auto& report : std::exchange(unwritten, {})) write(report);
    const int user = GameManager::getInstance()->getUserNo();
    if (!user) return;
    const db::Op op = "InAppPurchase::settle";
    if (!db::exec(op, "UPDATE TB_PURCHASES SET USER_NO = ? WHERE USER_NO = 0", user) ||
        !db::exec(op,
                  "UPDATE TB_PURCHASES SET RECEIPT = 'purchase-' || hex(randomblob(8))"
                  " WHERE RECEIPT = '' AND STEP = ?",
                  Step::Paid))
        return tell({Settled::Checking});  // the phone has no room now
    std::vector<Reward> presents;
    bool isCredited = false;
    for (const Record& record : recordsOf(user, Step::Paid)) {
        if (record.kind == Purchase::Present) giveAgain(record, presents);
        else if (record.friendNo) send(record);
        else give(record);
        isCredited |= receipts::has(record.receipt);
    }
    if (!presents.empty()) Exchange::onLate(text("arrivedLate"), presents);
    if (isCredited) LoginManager::save({}, inBackground);  // the records go with that state
    if (doubleOffer.isOpen()) Exchange::settle();
    settlePayments(user);
}

std::string InAppPurchase::Settled::words() const {
    switch (outcome) {
    case Cancelled: return text("inapp_cancel_mesg");
    case Failed: return text("inapp_error_mesg");
    case Package: return text("itemGived");
    case Checking: return text("paymentChecked");
    case Sent: return text("diaGiftSent", diamonds);
    case Sending: return text("giftPaidLater");
    case Credited: break;
    }
    return text(isDouble ? "gemPurchased2" : "gemPurchased", diamonds);
}

void InAppPurchase::tell(const Settled& settled) {
    bool isHeard = settled.outcome != Settled::Package && onSettled && onSettled(settled);
    if (!isHeard) screenHooks.tell({settled.words()});
}

bool InAppPurchase::isDoubleUsed() { return doubleOffer.isOpen(); }
