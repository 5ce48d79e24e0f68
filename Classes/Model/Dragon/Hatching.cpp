/*
 * Checks what the player has for hatching an egg, offers what is missing for diamonds and carries
 * out the hatching; it also turns mystery eggs into the eggs of drawn dragons. The constructor
 * takes a snapshot from which refusal, price and question answer, so a new Hatching is needed once
 * the player's things have changed. hatch and MysteryEgg::open make their changes inside a
 * db::Scope and commit last, after the other steps have succeeded.
 */
#include "Classes/Model/Dragon/Hatching.h"

#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Database.h"
#include "Classes/Manager/Random.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Dragon/DragonBook.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Item/ItemNo.h"
#include "Classes/Model/Player/UserStatus.h"

static constexpr int nightEgg = 53;
static constexpr int freePlaces = 5, mostDragons = 50;

struct Hatching::Offer {
    bool incubator, place;  // what is missing
    int price;
    const char *question, *tooPoor, *reason;
};

// The members are set in the order of their declaration, which matters here: hasIncubator reads
// incubator, and needsPlace reads dragons.
Hatching::Hatching(int of) :
    egg(of),
    incubator(egg == nightEgg ? ItemNo::blackIncubator : ItemNo::incubator),
    dragons(static_cast<int>(Dragon::getMyDragons().size())),
    diamonds(UserStatus::getCash()),
    hasIncubator(Item::getMyEtcItem(incubator)),
    hasPlace(Item::getMyEtcItem(ItemNo::nestPlace)),
    needsPlace(dragons >= freePlaces) {
    static constexpr Offer offers[] = {
        {false, true, 3, "cave_addEgg", "cave_charge_2", "부화할때 부화기 구매"},
        {true, false, 5, "cave_newEgg", "cave_charge_1", "부화 할때 용 보유수 구매"},
        {true, true, 8, "cave_newAddEgg", "cave_charge_3", "부화 할때 용보유수 부화기 구매"},
    };
    // With 7 dragons, an incubator and no place, the first offer fits, for 3 diamonds. If nothing
    // is missing none fits and offer stays null. The table is static because offer points into it
    // after the constructor has ended.
    for (const Offer& one : offers)
        if (one.incubator == !hasIncubator && one.place == (needsPlace && !hasPlace)) offer = &one;
}

const char* Hatching::refusal() const {
    if (dragons >= mostDragons) return "caveFull3";
    // A missing black incubator is a refusal even though an offer was found for it, so it can't be
    // bought on the spot.
    return incubator == ItemNo::blackIncubator && !hasIncubator ? "noBlackIncuvator" : nullptr;
}

int Hatching::price() const { return offer ? offer->price : 0; }
bool Hatching::isAffordable() const { return diamonds >= price(); }

std::string Hatching::question() const {
    if (!offer) return "";
    return isAffordable() ? text(offer->question, diamonds, offer->price) : text(offer->tooPoor);
}

bool Hatching::hatch() const {
    // The diamonds are read afresh, as the snapshot may be old by now.
    if (refusal() || UserStatus::getCash() < price()) return false;
    db::Scope scope;
    // What is bought is used up at once and never becomes an item: whoever lacks only the place
    // pays 3 diamonds and still gives an incubator.
    return (!offer || UserStatus::updateCash(-offer->price, offer->reason)) &&
           (!hasIncubator || Item::updateUserItemByNo(incubator, -1)) &&
           (!needsPlace || !hasPlace || Item::updateUserItemByNo(ItemNo::nestPlace, -1)) &&
           Item::updateUserItem(ItemType::Egg, egg, -1) && Dragon::setVisibleDragon(0) &&
           Dragon::hatchDragon(egg) && scope.commit();
}

// --- eggs that draw a dragon --------------------------------------------------------------------------

static int drawDragon(int egg) {
    constexpr const char* elements[] = {"E", "W", "F", "w", "L", "D"};  // of eggs -1 to -6
    constexpr int firstDragons = 33;
    // The fallback when no egg is drawn: those of dragons 1 to 33 that getDragon finds. If there
    // are none either, the result is 0 and open changes nothing.
    std::vector<int> known;
    for (int no = 1; no <= firstDragons; ++no)
        if (Dragon::getDragon(no)) known.push_back(no);
    Item* drawn = nullptr;
    if (egg == 0) drawn = Item::getRandomEgg(Item::EggDraw::Mystery, "", -1);
    else if (egg >= -6) drawn = Item::getRandomEgg(Item::EggDraw::Element, elements[-egg - 1], -1);
    return drawn ? drawn->getNo() : known.empty() ? 0 : pick(known);
}

MysteryEgg MysteryEgg::open(int no) {
    int dragon = drawDragon(no);
    if (!dragon) return {};
    db::Scope scope;
    Reason use("의문의 알 사용");
    if (updateEgg(no, -1) == EggFailed) return {};
    Reason result("의문의 알 결과");
    EggChange received = updateEgg(dragon, 1);
    if (received == EggFailed || !scope.commit()) return {};
    return {dragon, received == EggHonor};
}
