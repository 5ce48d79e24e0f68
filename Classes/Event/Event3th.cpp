#include "Classes/Event/Event3th.h"

#include "Classes/Manager/Database.h"
#include "Classes/Manager/NetworkManager.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/ScenarioManager.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Session/LoginManager.h"
#include "engine/files/settings.h"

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

static void receive(const Reply& reply) {
    int result = reply.integer("result");
    if (result != 1 && result != 2) return;
    settings::set("threeYearEvent", false);
    settings::flush();
    auto drawn = static_cast<size_t>(reply["item"].integer("itemNo"));
    const Prize& prize = prizes[drawn < std::size(prizes) ? drawn : 0];
    (void)settle(reply, prize);
    LoginManager::save();
}

void event3th(const std::string& check, int diamonds, std::function<void(const Reply&)> onReply,
              std::function<void()> onFail) {
    auto answered = [=](const Reply& reply) {
        if (!reply.isReadable()) return onFail();
        receive(reply);
        onReply(reply);
    };
    NetworkManager::getInstance()->loadJson("event/threeYearEvent.php",
                                            {{"check", check}, {"dia", std::to_string(diamonds)}}, answered,
                                            onFail, false);
}
