#include "Classes/Fortune/CardCombFtPopup.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Pictures/ItemPictures.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Fortune/CardSets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Model/Dragon/Dragon.h"

static const Window window{"CardCombFtPopup", [] { return CardCombFtPopup::create(); }};

bool CardCombFtPopup::init() {
    if (!setUp({"fortune/card_combine",
                {300, 225},
                "fortune/card_box",
                {{104, 225}, {300, 225}, {494, 225}},
                "eggCombine",
                6}))
        return false;
    table->add(Label::create(text("card_combine_tip")), {.at = {300, 403}, .anchor = {0.5f, 1}});
    return true;
}

Card::List CardCombFtPopup::chosen() const {
    Card::List laid(cards.begin(), cards.end());
    std::erase(laid, nullptr);
    return laid;
}

std::vector<SlotPopup::Thing> CardCombFtPopup::thingsFor(int) {
    std::vector<Thing> things;
    for (const Card* card : Card::getUserCards())
        if (cards::canJoin(*card, chosen()))
            things.push_back({card->no, card->count, [no = card->no] { return cardPicture(no, 0.7f); }});
    return things;
}

void CardCombFtPopup::put(int slot, const Ref<Card>& card) {
    cards[static_cast<size_t>(slot)] = card;
    lay(slot, cardPicture(card->no, 0.75f));
}

void CardCombFtPopup::choose(int slot, int no) {
    Ref<Card> card = Card::getCard(no);
    if (!card) return;
    put(slot, card);
    int other = 0;
    for (const Ref<Card>& partner : cards::partnersOf(*card)) {
        if (other == slot) ++other;
        put(other++, partner);
    }
    setReady(chosen().size() == cards.size() && cards::dragonOf(chosen()));
}

bool CardCombFtPopup::begin() {
    int dragon = cards::dragonOf(chosen());
    if (Item::getItemByDRATE(dragon)) return true;
    const Dragon* species = Dragon::getDragon(dragon);
    noticeText(text("cardNoCapsule", species ? species->getName() : ""));
    return false;
}

void CardCombFtPopup::finish() {
    const Item* capsule = cards::combine(chosen());
    if (!capsule) return showFailure();
    showResult(getItemSpriteMedium(*capsule), text("getSomething", capsule->getName()));
}
