#include "Classes/Event/Event3th.h"

#include "Classes/Manager/CSVManager.h"
#include "Classes/Model/Item/Deals.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/ScenarioManager.h"
#include "engine/base/text.h"
#include "engine/files/settings.h"

#include <algorithm>

namespace anniversary {

// By the "itemNo" that the server draws. Codes that aren't here bring nothing.
struct Extra {
    int code;
    Reward prize;
    int package = 0;  // of a story
};
static constexpr int byPost[] = {12, 13}, nothing = 1;

static const Extra& extraIn(const Reply& reply) {
    static const Extra all[] = {
        {2, {.amount = 0}, 1},         {3, {.amount = 0}, 2},          {4, {Reward::Item, 415}},
        {5, {Reward::Diamonds, 0, 3}}, {6, {Reward::Diamonds, 0, 33}}, {7, {Reward::Diamonds, 0, 333}},
        {8, {Reward::Item, 302}},      {9, {Reward::Item, 363}},       {10, {Reward::Item, 364}},
        {11, {Reward::Item, 365}},
    };
    static const Extra none{0, {.amount = 0}};
    auto found = std::ranges::find(all, reply["item"].integer("itemNo"), &Extra::code);
    return found == std::end(all) ? none : *found;
}

bool isOfServer(const Reply& reply) { return std::ranges::count(byPost, reply["item"].integer("itemNo")); }

static std::string nameOf(const Extra& extra) {
    if (extra.package) return text(format("scPackageName%d", extra.package));
    if (extra.code == 4) return text("skyRealm");
    if (extra.prize.kind == Reward::Diamonds) return text("sleep_user_event_dia", extra.prize.amount);
    return extra.code ? extra.prize.name() : "";
}

std::string extra(const Reply& reply) {
    if (isOfServer(reply)) return reply.text("msg");
    if (reply["item"].integer("itemNo") == nothing) return text("event3thResult3");
    return text("event3thResult2", nameOf(extraIn(reply)));
}

// What the player has of the packages and the sky castle: the machine doesn't bring it again.
static std::string ownedPrizes() {
    constexpr int lastChapter = 21, lastOfSecond = 12;
    int package = ScenarioManager::getScenarioPackage();
    bool first = ScenarioManager::getMyScenarioStatus() > lastChapter || package > 0;
    bool second = package > 1 || ScenarioManager::getZezadScenarioStatus() == lastOfSecond;
    bool sky = Item::getMyEtcItem(deals::skyTicket) || ScenarioManager::getSkyCastleScenarioStatus() ||
               ScenarioManager::getScenarioParameter() > 1;
    return format("%d|%d|%d", first, second, sky);
}

Exchange::Offer offer(bool isPaid) {
    Exchange::Offer offer{.form = {{"check", ownedPrizes()}, {"dia", isPaid ? "1" : "0"}}};
    if (isPaid) offer.price = {{Reward::Diamonds, 0, price}};
    return offer;
}

// 1 for the free spin, 2 for a paid one.
static Exchange::Answer judge(const Reply& reply) {
    int result = reply.integer("result");
    return result == 1 || result == 2 ? Exchange::Done : Exchange::Refused;
}

static bool receive(Exchange::End& end) {
    bool wasFree = end.reply.integer("result") == 1 && end.asked.integer("dia") == 1;
    if (wasFree && !Reward{Reward::Diamonds, 0, price}.payBack()) return false;
    settings::set("threeYearEvent", false);
    settings::flush();
    if (int gold = end.reply.integer("gold")) end.gain.push_back({Reward::Gold, 0, gold});
    const Extra& extra = extraIn(end.reply);
    if (extra.prize.amount) end.gain.push_back(extra.prize);
    return !extra.package || ScenarioManager::updateScenarioPackage(extra.package);
}

const Exchange spin{"anniversary spin",
                    {.path = "event/threeYearEvent.php",
                     .judge = judge,
                     .receive = receive,
                     .words = [](const Exchange::End& end) { return extra(end.reply); },
                     .savesFirst = true}};

}  // namespace anniversary
