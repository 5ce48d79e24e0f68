#include "Classes/Session/DataManager.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Request.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/DBManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Manager/Scrambled.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Item/Inventory.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/MovementLog.h"
#include "Classes/Model/Player/ScenarioManager.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Session/LoginManager.h"
#include "Classes/Session/StateSender.h"
#include "engine/files/settings.h"

// --- the third anniversary --------------------------------------------------------------------------------

static constexpr const char* anniversary = "event_3th";  // in the movement log

struct Prize {
    enum Kind { Diamonds, Item, Package } kind;
    int no;
    int amount;
};

// By the "itemNo" that the server draws; 0 and 1 are none.
static constexpr Prize prizes[] = {
    {Prize::Diamonds, 0, 0}, {Prize::Diamonds, 0, 0}, {Prize::Package, 1, 1},   {Prize::Package, 2, 1},
    {Prize::Item, 415, 1},   {Prize::Diamonds, 0, 3}, {Prize::Diamonds, 0, 33}, {Prize::Diamonds, 0, 333},
    {Prize::Item, 302, 1},   {Prize::Item, 363, 1},   {Prize::Item, 364, 1},    {Prize::Item, 365, 1},
};

static bool give(const Prize& prize) {
    if (prize.kind == Prize::Diamonds)
        return !prize.amount || UserStatus::updateCash(prize.amount, anniversary);
    if (prize.kind == Prize::Package) return ScenarioManager::updateScenarioPackage(prize.no);
    return Item::updateUserItemByNo(prize.no, prize.amount, anniversary);
}

// What the choice costs and brings, all or nothing.
static bool settle(const Reply& reply, const Prize& prize) {
    Reason reason(anniversary);
    db::Durable received;
    db::Scope scope;
    return (reply.integer("result") == 1 || UserStatus::updateCash(-10, anniversary)) &&
           (!reply.has("gold") || UserStatus::updateMoney(reply.integer("gold"))) && give(prize) &&
           scope.commit();
}

static void onEvent3thReceiveResult(const Reply& reply) {
    int result = reply.integer("result");
    if (result != 1 && result != 2) return;
    settings::set("threeYearEvent", false);
    settings::flush();
    auto drawn = static_cast<size_t>(reply["item"].integer("itemNo"));
    const Prize& prize = prizes[drawn < std::size(prizes) ? drawn : 0];
    (void)settle(reply, prize);
    LoginManager::save();
}

void DataManager::event3th(Node* window, const std::string& check, int diamonds, OnReply onReply,
                           OnFail onFail) {
    auto failed = whileAlive(window, [onFail] {
        if (onFail) onFail();
    });
    auto answered = [tell = whileAlive(window, std::move(onReply)), failed](const Reply& reply) mutable {
        if (!reply.isReadable()) return failed();
        onEvent3thReceiveResult(reply);
        tell(reply);
    };
    NetworkManager::getInstance()->loadJson("event/threeYearEvent.php",
                                            {{"check", check}, {"dia", std::to_string(diamonds)}}, answered,
                                            failed, false);
}

// --- what windows ask for ---------------------------------------------------------------------------------

void DataManager::requestItemCodeList(Node* window, OnReply onReply, OnFail onFail) {
    request(window, "trade/item_code_list.php", {}, std::move(onReply),
            {.failed = std::move(onFail), .says = false});
}

void DataManager::requestSMSAgree(Node* window, bool agrees, const std::string& phoneNumber, OnReply onReply,
                                  OnFail onFail) {
    request(window, "account/users_phone.php", {{"check", agrees ? "1" : "0"}, {"phoneNum", phoneNumber}},
            std::move(onReply), {.failed = std::move(onFail)});
}

void DataManager::requestResearch(Node* window, int schoolChild, const std::string& schoolName,
                                  const std::string& age, OnReply onReply, OnFail onFail) {
    request(window, "event/questionnaire.php",
            {{"schoolChild", std::to_string(schoolChild)}, {"schoolName", schoolName}, {"age", age}},
            std::move(onReply), {.failed = std::move(onFail)});
}

// --- codes for friends ------------------------------------------------------------------------------------

// An egg that becomes a code leaves the player's file with its price right before the state goes up. It
// stands in a table of its own, with the codes that there were before, until it is known what became of it.
static constexpr const char* codeList = "trade/item_code_list.php";

static int openCode() { return db::value("DataManager::openCode", "SELECT ITEM_NO FROM TB_CODE_MAKING", 0); }

static std::string codesOf(const Reply& list, int egg) {
    for (Reply row : list["list"])
        if (row.integer("itemNo") == egg) return row.text("itemCode");
    return {};
}

static bool payCode(int egg, const std::string& codes) {
    db::Scope scope;
    return UserStatus::getCash() >= DataManager::codePrice && Item::getMyItemEggCnt(egg) > 0 &&
           UserStatus::updateCash(-DataManager::codePrice, "itemCode") &&
           Item::updateUserItem(ItemType::Egg, egg, -1) &&
           db::exec("DataManager::payCode", "INSERT INTO TB_CODE_MAKING (ITEM_NO, CODES) VALUES (?, ?)", egg,
                    codes) &&
           scope.commit();
}

// Gives back what wasn't taken after all. An egg that was there before is no new one for missions and honors.
static void closeCode(int diamonds, int eggs) {
    const db::Op op = "DataManager::closeCode";
    db::Scope scope;
    int egg = openCode();
    if (!egg || !db::exec(op, "DELETE FROM TB_CODE_MAKING")) return;
    if (diamonds && !UserStatus::updateCash(diamonds, "itemCode")) return;
    if (eggs) {
        auto before = Inventory::eggs.change(op, egg, eggs);
        if (!before || !logMovement(op, {.type = "EGG",
                                         .no = egg,
                                         .count = eggs,
                                         .usage = "GET",
                                         .total = *before + eggs,
                                         .reason = "itemCode"}))
            return;
    }
    (void)scope.commit();
}

static void tellCode(int egg) { noticeText(text("codeCompleteMsg", Item::getEggByNo(egg)->getName())); }

static void settleBy(const Reply& list) {
    int egg = openCode();
    if (!egg || list.integer("rs") != 1) return;
    std::string before = db::value("DataManager::settleItemCode", "SELECT CODES FROM TB_CODE_MAKING", "");
    bool isMade = false;
    for (const std::string& code : Util::strSplit(codesOf(list, egg), "|"))
        isMade |= !code.empty() && before.find(code) == std::string::npos;
    closeCode(isMade ? 0 : DataManager::codePrice, isMade ? 0 : 1);
    if (isMade) tellCode(egg);
}

void DataManager::settleItemCode() {
    if (!openCode()) return;
    StateSender::send({.path = codeList,
                       .state = false,
                       .quiet = true,
                       .says = false,
                       .before = [] { return openCode() != 0; },
                       .taken = settleBy});
}

void DataManager::requestItemToCode(const std::string& scrambledItemNo, std::function<void()> then) {
    struct Plan {
        int egg;
        bool goesOn = false;
        std::string codes = {};
    };
    auto plan = std::make_shared<Plan>(Plan{decodeXOR(scrambledItemNo)});
    auto goesOn = [plan](bool does) {
        plan->goesOn = does;
        if (!does) notice("networkError2");
    };
    auto listed = [=](const Reply& list) {
        settleBy(list);
        plan->codes = codesOf(list, plan->egg);
        goesOn(list.integer("rs") == 1);
    };
    auto counted = [=](const Reply& reply) {
        goesOn(reply.integer("r") == 1);
        if (plan->goesOn) DBManager::setSaveCnt(int64_t{DBManager::getSaveCnt()} + 1);
    };
    auto pay = Reason::keep([=] {
        if (!plan->goesOn || payCode(plan->egg, plan->codes)) return plan->goesOn;
        notice("systemError");
        return false;
    });
    auto answered = [=](const Reply& reply) {
        if (reply.integer("r") != 1) {
            closeCode(codePrice, 1);
            return noticeText(reply.text("msg"));
        }
        closeCode(codePrice + reply.integer("dia", -codePrice), reply.has("itemNo") ? 0 : 1);
        tellCode(plan->egg);
        if (then) then();
    };
    auto lost = [] {
        if (openCode()) LoginManager::save({}, {.says = false});
    };
    StateSender::send({.path = codeList, .state = false, .taken = listed});
    StateSender::send({.path = "save_count.php",
                       .state = false,
                       .before = [plan] { return plan->goesOn; },
                       .taken = counted});
    StateSender::send({.path = "trade/item_to_code.php",
                       .fields = {{"itemNo", std::to_string(plan->egg)}},
                       .logSave = 1,
                       .ownAnswer = -3,
                       .before = pay,
                       .taken = answered,
                       .failed = lost});
}
