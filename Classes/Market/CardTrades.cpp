#include "Classes/Market/CardTrades.h"

#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Database.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Item/Card.h"
#include "Classes/Model/Player/UserStatus.h"

#include <algorithm>
#include <cstdlib>

namespace trades {

std::vector<Offer> offersIn(const Reply& reply) {
    constexpr int nothing = -999;
    std::vector<Offer> offers;
    for (Reply offer : reply["list"])
        if (int wanted = offer.integer("card_want"); wanted != nothing)
            offers.push_back(
                {offer.integer("user_no"), offer.text("user_nick"), offer.text("card_code"), wanted});
    return offers;
}

static std::vector<int> cardsOf(std::string_view sale) {
    std::vector<int> cards;
    for (const std::string& card : Util::strSplit(sale, "|")) cards.push_back(std::atoi(card.c_str()));
    return cards;
}

std::string textOf(const std::vector<int>& cards) {
    std::string text = "|";
    for (int card : cards) text += std::to_string(card) + "|";
    return text;
}

std::vector<Sale> salesIn(const Reply& reply) {
    std::vector<Sale> sales;
    for (Reply sale : reply["list"]) {
        std::string text = sale.text("card_sale");
        sales.push_back({sale.text("code"), cardsOf(text), text, sale.integer("card_want"),
                         sale.integer("r_user_no") != 0, sale.integer("r_card")});
    }
    return sales;
}

bool owns(int card) {
    return std::ranges::any_of(Card::getUserCards(), [=](const Card* owned) { return owned->no == card; });
}

bool move(const std::vector<int>& cards, int change, const char* why) {
    Reason reason(why);
    db::Scope scope;
    for (int card : cards)
        if ((change < 0 && !owns(card)) || !Card::updateUserCard(card, change)) return false;
    return scope.commit();
}

static Exchange::Answer judge(const Reply& reply) { return Exchange::yesOrNo(reply, "result"); }

const Exchange buying{"card purchase",
                      {.path = "card_trade/trade_buy.php", .judge = judge, .receive = [](Exchange::End& end) {
                           end.gain = {{Reward::Card, end.asked.integer("card_no")}};
                           return true;
                       }}};

const Exchange selling{
    "card sale",
    {.path = "card_trade/trade_sale.php",
     .judge =
         [](const Reply& reply) {
             bool lacksCode = reply.integer("result") == 1 && reply.text("code").empty();
             return lacksCode ? Exchange::Waits : judge(reply);
         },
     .receive = [](Exchange::End& end) { return Card::updateUserCardCode(end.reply.text("code"), true); },
     .words = [](const Exchange::End&) { return text("cardTradeMsg3"); }}};

const Exchange collecting{"card sale end",
                          {.path = "card_trade/trade_sale_request.php",
                           .judge = judge,
                           .receive = [](Exchange::End& end) { return collect(end.reply); },
                           .words = [](const Exchange::End&) { return text("cardTradeMsg5"); },
                           .savesFirst = true}};

const Exchange cancelling{"card sale cancel",
                          {.path = "card_trade/trade_sale_cancel.php",
                           .judge = judge,
                           .receive = [](Exchange::End& end) { return takeBack(end.reply); },
                           .savesFirst = true}};

static std::vector<int> leftOf(const Sale& sale) {
    std::vector<int> left = sale.cards;
    if (sale.isOver) std::erase(left, 0), std::erase(left, sale.taken);
    return left;
}

static bool finish(const Sale& sale) {
    db::Scope scope;
    return (!sale.isOver || move({sale.wanted}, 1, "등록된 카드 거래 완료")) &&
           move(leftOf(sale), 1, sale.isOver ? "등록된 카드 나머지 돌려줌" : "카드 거래 취소") &&
           Card::updateUserCardCode(sale.code, false) && scope.commit();
}

bool collect(const Reply& reply) {
    return finish({.code = reply.text("code"),
                   .cards = cardsOf(reply.text("sale")),
                   .wanted = reply.integer("want"),
                   .isOver = true,
                   .taken = reply.integer("r_card")});
}

bool takeBack(const Reply& reply) {
    db::Scope scope;
    return finish({.code = reply.text("code"), .cards = cardsOf(reply.text("sale"))}) &&
           (reply.integer("refund") != 1 || UserStatus::updateCash(1, "카드 거래 취소")) && scope.commit();
}

Params formFor(const Sale& sale) {
    return {{"code_list", sale.code + "|"},
            {"_code", sale.code},
            {"_sale", sale.text},
            {"_want", std::to_string(sale.wanted)},
            {"_over", std::to_string(sale.isOver)},
            {"_taken", std::to_string(sale.taken)}};
}

// Nobody else can end a sale: once the market has it no more, the player has to have what it brought.
static bool finishUnheard(Exchange::End& end) {
    if (end.reply.integer("result") != 1) return false;  // without a sale, there may be no list
    Sale sale{.code = end.asked.text("_code"),
              .cards = cardsOf(end.asked.text("_sale")),
              .wanted = end.asked.integer("_want"),
              .isOver = end.asked.integer("_over") == 1,
              .taken = end.asked.integer("_taken")};
    bool isClosed = Card::getUserCardTrade().find(sale.code) == std::string::npos;
    if (isClosed || std::ranges::count(salesIn(end.reply), sale.code, &Sale::code)) return true;
    std::vector<int> cards = leftOf(sale);
    if (sale.isOver) cards.insert(cards.begin(), sale.wanted);
    for (int card : cards) end.gain.push_back({.kind = Reward::Card, .no = card, .isGiven = true});
    return finish(sale);
}

const Exchange unheard{"card sale unheard",
                       {.path = "card_trade/trade_sale_list.php", .receive = finishUnheard}};

}  // namespace trades
