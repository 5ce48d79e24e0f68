#pragma once

#include "Classes/Manager/Reply.h"
#include "Classes/Model/Dragon/Species.h"
#include "engine/base/object.h"

#include <string>
#include <string_view>
#include <vector>

// Elements in the order of DragonType.
enum class CardType { All, Earth, Water, Fire, Wind, Light, Dark };

// A collectable card that shows a dragon: one of the catalogue, some that a player holds, or a card's code.
class Card : public Object {
public:
    using List = std::vector<Ref<Card>>;  // empty also when the database fails

    static Card* create() { return make<Card>(); }
    bool init() { return true; }

    int no = 0;
    int count = 0;             // held
    int combinationSlot = 0;   // noted by the window that combines cards
    int dragon = 0;            // the species it shows
    std::vector<int> dragons;  // the species it stands for
    std::string code;

    bool containsDragon(int species) const;
    bool containsDragonType(DragonType type) const;

    // --- the catalogue, in the order of the dragons --------------------------------------------------
    static List getAllCards();               // with the player's counts
    static List getAllCards(CardType type);  // of an element: without the very first card
    static List getAllCardsFriends(const Reply& counts);
    static Card* getCard(int no);  // null when there is none
    static std::string getCardName(int no);
    static List getCardsWithDno(int species);  // that stand for it; 0: that show none
    // One that the player lacks, or any when none is lacking; 0 when there is no card at all.
    static int getRandomCard(std::string_view element);
    static int getRandomCard(const std::vector<int>& among);
    static List getRandomCard(int howMany);
    [[nodiscard]] static bool updateCardDataSet(const Reply& rows);

    // --- the player's cards --------------------------------------------------------------------------
    static List getUserCards();
    static std::string getMyCards();  // as the market's server takes them: {"CARD":[[3],[7]]}, or empty
    // Logged with the present reason. Who takes cards looks first whether they are there.
    [[nodiscard]] static bool updateUserCard(int no, int change);
    static void deleteAbnormalCard();  // repairs what early releases have stored

    // --- codes: of cards that the player sells, and those received -----------------------------------
    [[nodiscard]] static bool updateUserCardCode(const std::string& code, bool add);
    static std::string getUserCardTrade();  // "A1|B2|"
    static List getCardCodes();
    [[nodiscard]] static bool insertCardCode(const std::string& code);
    [[nodiscard]] static bool deleteCardCode(const std::string& code);  // with or without its dashes
};
