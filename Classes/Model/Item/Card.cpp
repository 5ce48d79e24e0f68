/*
 * Reads the card catalogue together with the player's counts, draws cards by chance, and books
 * changes to what the player holds. Most lists start from getAllCards and then strike out what
 * doesn't fit, so they share its order and its counts. Changes to the player's cards go through
 * Inventory and the movement log in one database scope. Card codes live in two tables of their
 * own, one for cards being traded and one for codes received.
 */
#include "Classes/Model/Item/Card.h"

#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Item/Inventory.h"
#include "Classes/Model/Player/MovementLog.h"
#include "Classes/Model/World/Catalogue.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/files/settings.h"

#include <algorithm>
#include <cstdlib>

bool Card::containsDragon(int species) const { return std::ranges::count(dragons, species) > 0; }

// True if at least one of the species has this element. Species that the catalogue of dragons
// lacks are passed over.
bool Card::containsDragonType(DragonType type) const {
    return std::ranges::any_of(dragons, [&](int species) {
        Dragon* dragon = Dragon::getDragon(species);
        return dragon && dragon->getTypeStr() == Dragon::convertDragonTypeToStr(type);
    });
}

// --- the catalogue -----------------------------------------------------------------------------------

static Ref<Card> readCard(const db::Row& row) {
    // Columns are read by position, so each query that uses this must select number, count, shown
    // species and species list in that order.
    Ref<Card> card = Card::create();
    card->no = row.integer(0);
    card->count = row.integer(1);
    card->dragon = row.integer(2);
    // The list is text with bars: "3|7" becomes 3 and 7.
    for (const std::string& species : Util::strSplit(row.text(3), "|"))
        card->dragons.push_back(std::atoi(species.c_str()));
    return card;
}

// The left join keeps cards that the player has never had, and ifnull gives them the count 0.
Card::List Card::getAllCards() {
    return db::list("Card::getAllCards",
                    "SELECT TB_CARD.CARD_NO, ifnull(TB_MYCARD.CARD_CNT, 0), D_NO, D_NOS FROM TB_CARD "
                    "LEFT JOIN TB_MYCARD USING (CARD_NO) ORDER BY D_NO, TB_CARD.CARD_NO",
                    readCard);
}

Card::List Card::getAllCards(CardType type) {
    List cards = getAllCards();
    if (type == CardType::All || cards.empty()) return cards;
    // The first card goes before the elements are compared, whatever its own is. This relies on
    // the order of the query, and on the check above, since erasing from an empty list is
    // undefined.
    cards.erase(cards.begin());
    std::erase_if(cards, [&](const Ref<Card>& card) {
        // The cast works only while both enums list the elements in the same order.
        return !card->containsDragonType(static_cast<DragonType>(type));
    });
    return cards;
}

Card::List Card::getAllCardsFriends(const Reply& counts) {
    List cards = getAllCards();
    // Replaces the player's own counts by those of the reply, whose keys are the card numbers as
    // text.
    for (Card* card : cards) card->count = counts.integer(std::to_string(card->no).c_str());
    return cards;
}

// The constant 0 fills the place of the count that readCard expects, so the count here says
// nothing about what the player holds.
Card* Card::getCard(int no) {
    auto found = db::list("Card::getCard", "SELECT CARD_NO, 0, D_NO, D_NOS FROM TB_CARD WHERE CARD_NO = ?",
                          readCard, no);
    return found.empty() ? nullptr : found[0].get();
}

std::string Card::getCardName(int no) {
    // The joker's name comes from the texts, not from the dragon tables.
    if (no == 0) return text("cardJoker");
    return db::value("Card::getCardName",
                     "SELECT D_NAME FROM TB_CARD JOIN TB_DRAGONS_NEW USING (D_NO) WHERE CARD_NO = ?", "", no);
}

Card::List Card::getCardsWithDno(int species) {
    List cards = getAllCards();
    std::erase_if(cards, [&](const Ref<Card>& card) {
        // With 0 the shown species is compared, otherwise the whole list of species a card stands
        // for.
        return species == 0 ? card->dragon != 0 : !card->containsDragon(species);
    });
    return cards;
}

bool Card::updateCardDataSet(const Reply& rows) {
    static const CatalogueTable table("TB_CARD", {{"CARD_NO"}, {"D_NO"}, {"D_NOS", CatalogueTable::Text}});
    return table.store("Card::updateCardDataSet", rows);
}

// --- chance ------------------------------------------------------------------------------------------

// Takes one out.
static Ref<Card> draw(Card::List& cards) {
    // The list must not be empty, or the range would end at -1. Callers check that first.
    auto one = cards.begin() + randomInt(0, static_cast<int>(cards.size()) - 1);
    // The reference is copied before the erase, so that the card outlives its place in the list.
    Ref<Card> drawn = *one;
    cards.erase(one);
    return drawn;
}

// With counts 0, 2 and 0, only the first and third card are in the draw; with 1, 2 and 1, all
// three are. The list comes by value, so the caller's stays whole.
static int drawLacking(Card::List cards) {
    Card::List lacking = cards;
    std::erase_if(lacking, [](const Ref<Card>& card) { return card->count > 0; });
    if (cards.empty()) return 0;
    return draw(lacking.empty() ? cards : lacking)->no;
}

// Goes by the species that the card shows, not by those it stands for as getAllCards does for an
// element.
int Card::getRandomCard(std::string_view element) {
    List cards = getAllCards();
    std::erase_if(cards, [&](const Ref<Card>& card) {
        Dragon* dragon = Dragon::getDragon(card->dragon);
        return !dragon || dragon->getTypeStr() != element;
    });
    return drawLacking(cards);
}

int Card::getRandomCard(const std::vector<int>& among) {
    List cards = getAllCards();
    std::erase_if(cards, [&](const Ref<Card>& card) { return !std::ranges::count(among, card->no); });
    return drawLacking(cards);
}

Card::List Card::getRandomCard(int howMany) {
    // Drawn cards leave the list, so none comes twice, and asking for more than there are yields
    // them all in random order.
    List cards = getAllCards(), drawn;
    while (std::ssize(drawn) < howMany && !cards.empty()) drawn.push_back(draw(cards));
    return drawn;
}

// --- the player's cards ------------------------------------------------------------------------------

Card::List Card::getUserCards() {
    List cards = getAllCards();
    std::erase_if(cards, [](const Ref<Card>& card) { return card->count < 1; });
    return cards;
}

std::string Card::getMyCards() {
    std::string numbers;
    // Only the numbers are sent, not how many of each are held.
    for (Stack card : Inventory::cards.stacks("Card::getMyCards"))
        numbers += (numbers.empty() ? "[" : ",[") + std::to_string(card.no) + "]";
    return numbers.empty() ? "" : "{\"CARD\":[" + numbers + "]}";
}

// The new count and its log entry belong together: commit is reached only when both have
// succeeded, and any failure returns false before the settings are touched.
bool Card::updateUserCard(int no, int change) {
    db::Scope scope;
    auto before = Inventory::cards.change("Card::updateUserCard1", no, change);
    if (!before ||
        !logMovement("Card::updateUserCard2", {.type = "CARD",
                                               .no = no,
                                               .count = change,
                                               .usage = change < 0 ? "USE" : "GET",
                                               .total = *before == 0 ? change : *before,
                                               .reason = Reason::now()}) ||
        !scope.commit())
        return false;
    // A card that wasn't held before is marked as new, card 12 under "c12", along with a general
    // mark. This waits for the commit, so that no mark stands for a change that failed.
    if (*before == 0) {
        settings::set(format("c%d", no), 1);
        settings::set("showNewCard", 1);
        settings::flush();
    }
    return true;
}

void Card::deleteAbnormalCard() {
    (void)db::exec("Card::deleteAbnormalCard", "DELETE FROM TB_MYCARD WHERE CARD_NO < 0");
}

// --- codes -------------------------------------------------------------------------------------------

bool Card::updateUserCardCode(const std::string& code, bool add) {
    return add
             ? db::exec("Card::updateUserCardCode1", "INSERT INTO TB_CARD_TRADE (CARD_CODE) VALUES (?)", code)
             : db::exec("Card::updateUserCardCode2", "DELETE FROM TB_CARD_TRADE WHERE CARD_CODE = ?", code);
}

// Each code is followed by a bar, the last one too, so whoever splits the text meets an empty end.
std::string Card::getUserCardTrade() {
    std::string codes;
    for (const std::string& code : db::list("Card::getUserCardTrade", "SELECT CARD_CODE FROM TB_CARD_TRADE",
                                            [](const db::Row& row) { return row.text(0); }))
        codes += code + "|";
    return codes;
}

Card::List Card::getCardCodes() {
    return db::list("Card::getCardCodes", "SELECT CARD_CODE FROM TB_CARD_CODE", [](const db::Row& row) {
        // Only the code and a count of 1 are set. The number stays 0, so these cards can't be told
        // apart by it.
        Ref<Card> card = create();
        card->code = row.text(0);
        card->count = 1;
        return card;
    });
}

bool Card::insertCardCode(const std::string& code) {
    return db::exec("Card::insertCardCode", "INSERT INTO TB_CARD_CODE (CARD_CODE) VALUES (?)", code);
}

// Dashes are taken out on both sides of the comparison, so "AB12" also deletes a stored "AB-12".
bool Card::deleteCardCode(const std::string& code) {
    return db::exec("Card::deleteCardCode",
                    "DELETE FROM TB_CARD_CODE WHERE replace(CARD_CODE, '-', '') = replace(?, '-', '')", code);
}
