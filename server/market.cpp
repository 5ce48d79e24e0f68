#include "server/clock.h"
#include "server/luck.h"
#include "server/people.h"
#include "server/route.h"
#include "server/store.h"
#include "server/world.h"

#include <algorithm>
#include <set>

// The card market. Players offer cards for one that they want. The people of the sample world do so too, and
// take what the player offers after a while. And beyond the market lies the way to another game.
namespace server {

static constexpr int patience = 120;  // seconds until somebody takes a card
static constexpr size_t stalls = 80;  // sales of the people

static std::vector<int> cardsIn(const std::string& text) {
    std::vector<int> cards;
    for (size_t at = 0; (at = text.find_first_of("0123456789", at)) != std::string::npos;) {
        cards.push_back(std::atoi(&text[at]));
        at = std::min(text.find_first_not_of("0123456789", at), text.size());
    }
    return cards;
}
static std::string textOf(const std::vector<int>& cards) {
    std::string text = "|";
    for (int card : cards) text += std::to_string(card) + "|";
    return text;
}

static Json load() { return store::load("market", "cards"); }
static void save(const Json& market) { store::save("market", "cards", market); }
static bool isOpen(const Json& sale) { return sale["r_user_no"].integer() == 0; }
static bool isOf(const Json& sale, const std::string& player) { return sale["user_no"].string() == player; }

static Json* find(Json& market, const std::string& code) {
    for (Json& sale : market["sales"].elements())
        if (sale["code"].string() == code) return &sale;
    return nullptr;
}

// Every other seller wants something that the player has.
static void fillStalls(Json& market, const std::vector<int>& own) {
    std::vector<int> all;
    for (const Json& row : world::rows("cards"))
        if (int no = number(row["CARD_NO"])) all.push_back(no);
    std::vector<int> popular = all;  // today
    std::erase_if(popular, [](int card) { return (card + today()) % 3 != 0; });
    std::vector<Person> sellers = people();
    std::vector<Json>& sales = market["sales"].elements();
    auto open = std::ranges::count_if(
        sales, [](const Json& sale) { return isOpen(sale) && !sale["user_nick"].isNull(); });
    for (; open < static_cast<int64_t>(stalls); ++open) {
        const Person& seller = anyOf(sellers);
        int wanted = !own.empty() && roll(2) ? anyOf(own) : anyOf(all);
        std::vector<int> offered{anyOf(popular), anyOf(popular)};
        std::erase(offered, wanted);
        if (offered.empty()) continue;
        sales.push_back(Json{{"code", newCode()},
                             {"user_no", std::to_string(seller.no)},
                             {"user_nick", seller.name},
                             {"card_sale", textOf(offered)},
                             {"card_want", wanted},
                             {"r_user_no", 0}});
    }
}

// --- buying -----------------------------------------------------------------------------------------------

static Reply listCards(const Request& request) {
    Json market = load();
    fillStalls(market, cardsIn(request["cards_no"]));
    save(market);
    std::set<int> offered;
    for (const Json& sale : market["sales"].elements())
        if (isOpen(sale) && !isOf(sale, request["user_no"]))
            for (int card : cardsIn(sale["card_sale"].string())) offered.insert(card);
    return Json{{"cardsSale", Json::list({offered.begin(), offered.end()})}};
}

static bool offers(const Json& sale, int card) {
    return isOpen(sale) && std::ranges::count(cardsIn(sale["card_sale"].string()), card);
}

// Those first that want what the player has.
static Reply listOffers(const Request& request) {
    Json market = load(), list = Json::list();
    for (const Json& sale : market["sales"].elements())
        if (!isOf(sale, request["user_no"]) && offers(sale, number(request["card_want"])))
            list.elements().push_back(Json{{"user_no", sale["user_no"]},
                                           {"user_nick", sale["user_nick"]},
                                           {"card_want", sale["card_want"]},
                                           {"card_code", sale["code"]}});
    auto isAffordable = [own = cardsIn(request["card_have"])](const Json& offer) {
        return std::ranges::count(own, offer["card_want"].integer()) > 0;
    };
    std::ranges::stable_sort(list.elements(), std::greater(), isAffordable);
    return Json{{"result", 1}, {"list", list}};
}

static Reply buy(const Request& request) {
    Json market = load();
    Json* sale = find(market, request["card_code"]);
    int card = number(request["card_no"]);
    if (!sale || !offers(*sale, card)) return Json{{"result", 0}};
    (*sale)["r_user_no"] = request["user_no"];
    (*sale)["r_card"] = card;
    save(market);
    return Json{{"result", 1}, {"card", (*sale)["card_want"]}};
}

// --- selling ----------------------------------------------------------------------------------------------

static Reply sell(const Request& request) {
    Json market = load();
    std::string code = newCode();
    market["sales"].elements().push_back(Json{{"code", code},
                                              {"user_no", request["user_no"]},
                                              {"card_sale", request["card_sale"]},
                                              {"card_want", number(request["card_want"])},
                                              {"r_user_no", 0},
                                              {"since", now()}});
    save(market);
    return Json{{"result", 1}, {"code", code}};
}

static Reply listSales(const Request& request) {
    Json market = load(), list = Json::list();
    for (Json& sale : market["sales"].elements()) {
        if (request["code_list"].find(sale["code"].string() + "|") == std::string::npos) continue;
        if (isOpen(sale) && now() - sale["since"].number() > patience) {
            sale["r_user_no"] = anyOf(people()).no;
            sale["r_card"] = anyOf(cardsIn(sale["card_sale"].string()));
        }
        list.elements().push_back(sale);
    }
    save(market);
    return Json{{"result", 1}, {"list", list}};
}

static Reply end(const Request& request, bool isOver) {
    Json market = load();
    Json* sale = find(market, request["card_code"]);
    if (!sale || !isOf(*sale, request["user_no"]) || isOpen(*sale) == isOver) return Json{{"result", 0}};
    Json reply{{"result", 1}, {"code", (*sale)["code"]}, {"sale", (*sale)["card_sale"]}};
    if (isOver) reply["want"] = (*sale)["card_want"], reply["r_card"] = (*sale)["r_card"];
    std::erase_if(market["sales"].elements(),
                  [&](const Json& one) { return one["code"].string() == request["card_code"]; });
    save(market);
    return reply;
}
static Reply collect(const Request& request) { return end(request, true); }
static Reply takeBack(const Request& request) { return end(request, false); }

// --- a dragon's journey to the other game -----------------------------------------------------------------

static Reply welcome(const Request& request) { return Json{{"rs", request["data"].empty() ? -1 : 0}}; }

static const Route routes[] = {{"card_trade/can_buy_card.php", listCards},
                               {"card_trade/trade_list.php", listOffers},
                               {"card_trade/trade_buy.php", buy},
                               {"card_trade/trade_sale.php", sell},
                               {"card_trade/trade_sale_list.php", listSales},
                               {"card_trade/trade_sale_request.php", collect},
                               {"card_trade/trade_sale_cancel.php", takeBack},
                               {"sequel1/game_fortune/push_wh1_to_wh2_dragon.hb", welcome},
                               {"sequel2/game_fortune/push_wh1_to_wh2_dragon.hb", welcome}};

}  // namespace server
