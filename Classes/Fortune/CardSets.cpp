#include "Classes/Fortune/CardSets.h"

#include "Classes/Manager/Database.h"

#include <algorithm>

namespace cards {

int dragonOf(const Card::List& three) {
    Card::List plain = three;
    std::erase_if(plain, [](const Ref<Card>& card) { return card->no == joker; });
    if (plain.empty() || (plain.size() == 1 && plain[0]->dragons.size() > 1)) return 0;
    for (int dragon : plain[0]->dragons)
        if (std::ranges::all_of(plain, [=](const Card* card) { return card->containsDragon(dragon); }))
            return dragon;
    return 0;
}

Card::List partnersOf(const Card& card) {
    if (card.no == joker) return {};
    for (int dragon : card.dragons) {
        Card::List partners = Card::getCardsWithDno(dragon);
        std::erase_if(partners, [&](const Ref<Card>& other) { return other->no == card.no; });
        if (partners.size() < 2) continue;
        partners.resize(2);
        if (std::ranges::all_of(partners, [](const Card* partner) { return partner->count > 0; }))
            return partners;
    }
    return {};
}

bool canJoin(const Card& card, const Card::List& chosen) {
    auto times = std::ranges::count(chosen, card.no, [](const Card* other) { return other->no; });
    return times == 0 || (card.no == joker && times == 1 && card.count > 1);
}

Item* combine(const Card::List& three) {
    Reason reason("점술집 카드 조합");
    Item* capsule = Item::getItemByDRATE(dragonOf(three));
    if (!capsule) return nullptr;
    db::Scope scope;
    for (const Card* card : three)
        if (!Card::updateUserCard(card->no, -1)) return nullptr;
    bool isDone = Item::updateUserItemByNo(capsule->getNo(), 1) && scope.commit();
    return isDone ? capsule : nullptr;
}

}  // namespace cards
