/*
 * Sends small requests for windows and books what the anniversary event brings. Most calls pass
 * their fields and both callbacks to the shared request helper. event3th goes to the network
 * itself, because the prize must be booked before the window hears of it, and even when the window
 * is gone. Its answer runs through settle, which writes cost, gold and prize in one database
 * scope, and then the state is saved.
 */
#include "Classes/Manager/DataManager.h"

#include "Classes/Common/Request.h"
#include "Classes/Manager/Database.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/LoginManager.h"
#include "Classes/Manager/StateSender.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/ScenarioManager.h"
#include "Classes/Model/Player/UserStatus.h"
#include "engine/files/settings.h"

// --- the third anniversary --------------------------------------------------------------------------------

static constexpr const char* anniversary = "event_3th";  // in the movement log

// The kind decides how `no` is read: as an item number, as a scenario package, or not at all for
// diamonds.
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

// True lets the commit go ahead. Zero diamonds succeed without a booking, so a draw of nothing can
// still be settled. A package passes untouched, as onEvent3thReceiveResult hands it out after the
// commit.
static bool give(const Prize& prize) {
    if (prize.kind == Prize::Diamonds)
        return !prize.amount || UserStatus::updateCash(prize.amount, anniversary);
    return prize.kind != Prize::Item || Item::updateUserItemByNo(prize.no, prize.amount, anniversary);
}

// What the choice costs and brings, all or nothing.
static bool settle(const Reply& reply, const Prize& prize) {
    GameManager::getInstance()->reason = anniversary;
    db::Scope scope;
    // The chain stops at the first false, and leaving without commit() makes the scope roll back.
    // With result 2 and prize 6, 10 diamonds go and 33 come, a gain of 23; with result 1 nothing
    // is taken.
    return (reply.integer("result") == 1 || UserStatus::updateCash(-10, anniversary)) &&
           (!reply.has("gold") || UserStatus::updateMoney(reply.integer("gold"))) && give(prize) &&
           scope.commit();
}

static void onEvent3thReceiveResult(const Reply& reply) {
    int result = reply.integer("result");
    // Any other result leaves the setting and the player's state as they were.
    if (result != 1 && result != 2) return;
    settings::set("threeYearEvent", false);
    settings::flush();
    auto drawn = static_cast<size_t>(reply["item"].integer("itemNo"));
    // A negative number becomes a huge size_t and fails the bound just as 12 does; both fall back
    // to entry 0, which gives nothing.
    const Prize& prize = prizes[drawn < std::size(prizes) ? drawn : 0];
    if (settle(reply, prize) && prize.kind == Prize::Package)
        ScenarioManager::updateScenarioPackage(prize.no);
    LoginManager::save();
}

void DataManager::event3th(Node* window, const std::string& check, int diamonds, OnReply onReply,
                           OnFail onFail) {
    // Both callbacks are tied to the window, the booking in `answered` is not. An unreadable reply
    // ends like a missing one.
    auto failed = whileAlive(window, [onFail] {
        if (onFail) onFail();
    });
    auto answered = [tell = whileAlive(window, std::move(onReply)), failed](const Reply& reply) mutable {
        if (!reply.isReadable()) return failed();
        onEvent3thReceiveResult(reply);
        tell(reply);
    };
    NetworkManager::getInstance()->loadJson(
        "event/threeYearEvent.php",
        {{"check", NetworkManager::escape(check)}, {"dia", std::to_string(diamonds)}}, answered, failed,
        false);
}

// --- what windows ask for ---------------------------------------------------------------------------------

void DataManager::requestItemCodeList(Node* window, OnReply onReply, OnFail onFail) {
    request(window, "trade/item_code_list.php", {}, std::move(onReply),
            {.failed = std::move(onFail), .says = false});
}

void DataManager::requestSaveCountPlus(Node* window, OnReply onReply, OnFail onFail) {
    request(window, "save_count.php", {}, std::move(onReply),
            {.failed = std::move(onFail), .loading = false});
}

void DataManager::requestSMSAgree(Node* window, bool agrees, const std::string& phoneNumber, OnReply onReply,
                                  OnFail onFail) {
    request(window, "account/users_phone.php",
            {{"check", agrees ? "1" : "0"}, {"phoneNum", NetworkManager::escape(phoneNumber)}},
            std::move(onReply), {.failed = std::move(onFail)});
}

void DataManager::requestResearch(Node* window, int schoolChild, const std::string& schoolName,
                                  const std::string& age, OnReply onReply, OnFail onFail) {
    request(window, "event/questionnaire.php",
            {{"schoolChild", std::to_string(schoolChild)},
             {"schoolName", NetworkManager::escape(schoolName)},
             {"age", NetworkManager::escape(age)}},
            std::move(onReply), {.failed = std::move(onFail)});
}

void DataManager::requestItemToCode(const std::string& scrambledItemNo, OnReply onDone, OnFail onFail) {
    // No window is passed here, so nothing in this method ties the callbacks to one.
    int item = GameManager::decodeXOR(scrambledItemNo, SCRAMBLE_KEY);
    StateSender::send({.path = "trade/item_to_code.php",
                       .fields = {{"itemNo", std::to_string(item)}},
                       .logSave = 1,
                       .ownAnswer = -3,
                       .taken = std::move(onDone),
                       .failed = std::move(onFail)});
}
