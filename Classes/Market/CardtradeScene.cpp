#include "Classes/Market/CardtradeScene.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/GridTable.h"
#include "Classes/Common/Items/PrizePopup.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Session/Request.h"
#include "engine/base/text.h"

#include <algorithm>
#include <utility>

static const Screen screen{"CardtradeScene", CardtradeScene::createScene};

static constexpr size_t mostOffered = 5;
static constexpr float small = 0.6f;  // cards in a list
static constexpr Point middle{276, 218};
static constexpr Color dark{77, 77, 77};

bool CardtradeScene::init() {
    if (!Layer::init()) return false;
    setBackKeyEnabled(true);
    addFrame();
    tabs->choose(0);
    return true;
}

static Node* captioned(const char* frame, const char* key, Color color) {
    Sprite* tab = Sprite::frame(frame);
    tab->add(fitted(text(key), {.bold = true, .color = color}, tab->width() - 16),
             {.at = tab->getContentSize().middle()});
    return tab;
}

void CardtradeScene::addFrame() {
    constexpr Color grey{200, 200, 200};
    add(Sprite::file("trade_bg.jpg"), {.at = getContentSize().middle()});
    Rect frame = add(Sprite::frame("cardtrade/main_bg"), {.at = middle, .z = 2})->getBoundingBox();
    title = add(Label::create("", {.bold = true}), {.at = {middle.x, frame.top() - 25}, .z = 3});
    Sprite* plate = add(Sprite::frame("cardtrade/need_card_bg"), {.at = {668, 411}});
    guide = plate->add(Label::create("", {.bold = true}), {.at = plate->getContentSize().middle()});

    std::vector<Tab> looks;
    for (const char* key : {"cardTradeBtn1", "cardTradeBtn2", "cardTradeBtn3"})
        looks.push_back({captioned("cardtrade/trade_tab_off", key, grey),
                         captioned("cardtrade/trade_tab_on", key, white)});
    static constexpr Step steps[] = {Buy, Sell, Sales};
    constexpr float apart = 122;
    Point first = Point{frame.x + 13, frame.top() - 2} + looks.front().usual->getContentSize().middle();
    tabs = add(TabGroup::create(std::move(looks), apart, [this](int tab) { open(steps[tab]); }),
               {.at = first + Point{apart, 0}, .z = 3});

    next = button(
        "next", [this] { onclickTradeBtn(); }, ButtonColor::Style4);
    exit = MenuItemCustom::create("common/exit_1");
    exit->setOnTap([this] {
        exit->setEnabled(false);
        Screens::open("Worldmap", fade(0.3));
    });
    Menu* menu = add(Menu::of(), {.at = {0, 0}, .z = 3});
    menu->add(next, {.at = {668, 42}});
    menu->add(exit, {.at = {width() - 10, height() - 10}, .anchor = {1, 1}});
}

// --- a step -----------------------------------------------------------------------------------------------

void CardtradeScene::open(Step to) {
    if (list) offsets[step] = list->getOffset();
    step = to;
    chosen = none;
    owned.clear();
    sales.clear();
    for (const Card* card : Card::getUserCards()) owned.insert(card->no);
    if (page) page->remove();
    page = add(Node::create(), {.z = 1});
    preview = nullptr;
    bool hasFilter = to == Buy || to == Wanted;
    constexpr float top = 392;
    float bottom = hasFilter ? 46 : 26;
    static constexpr float rows[] = {150, 176, 150, 150, 170};
    list = page->add(
        GridTable::create({542, top - bottom}, {.count = [this] { return count(); },
                                                .columns = to == Sales ? 1 : 5,
                                                .step = {107, rows[to]},
                                                .thing = [this](int index) { return thing(index); }}),
        {.at = {middle.x - 271, bottom}});
    cards = Card::getUserCards();
    std::erase_if(cards, [](const Ref<Card>& card) { return card->no == 0; });
    if (hasFilter) addFilter();
    static constexpr const char* titles[] = {"", "cardTradeTitle4", "cardTradeTitle5", "", "cardTradeTitle3"};
    title->setText(hasFilter ? text("cardTradeTitle1") + " - " + text("cardTradeTitle2") : text(titles[to]));
    guide->setText(text(to == Sales ? "cardTradeTitle2" : "cardTradeTitle6"));
    switch (to) {
    case Buy:
        getCanBuyCards();
        if (owned.empty())  // beside the cards, where the chosen one would be
            page->add(
                Label::create(text("cardNeedOne"), {.size = 18, .bold = true, .box = {220, 0}, .outline = 2}),
                {.at = {669, 258}});
        break;
    case Offers:
        showPreview({wanted});
        explain("cardNoOffers");
        break;
    case Sell:
        offered.clear();
        explain("cardNothingToOffer");
        break;
    case Wanted: break;
    case Sales: showSales();
    }
    list->reload();
    if ((to == Buy || to == Sell) && offsets.contains(to)) list->setOffset(offsets[to]);
    showNext();
}

void CardtradeScene::explain(const char* why) {
    if (count() == 0) page->add(emptyList(why, white), {.at = {276, 210}});
}

// The strip shows the elements, and the chosen one lights up on it.
void CardtradeScene::addFilter() {
    Sprite* strip = page->add(Sprite::frame("cardtrade/elemental_off"),
                              {.at = {middle.x, 10}, .anchor = {0.5f, 0}, .z = 2});
    std::vector<Tab> elements;
    for (const char* name : {"all", "1", "2", "3", "4", "5", "6"}) {
        std::string frame = format("common/elemen_s_%s", name);
        Sprite* marked = Sprite::frame(frame);
        marked->add(Sprite::frame("common/elemen_s_select"), {.at = marked->getContentSize().middle()});
        Sprite* unlit = Sprite::frame(frame);
        unlit->setOpacity(0);
        elements.push_back({unlit, marked});
    }
    constexpr float first = 20, apart = 36;
    Point at{first + 3 * apart, elements.front().usual->height() / 2};
    strip
        ->add(TabGroup::create(std::move(elements), apart, [this](int element) { filter(element); }),
              {.at = at})
        ->choose(0);
}

void CardtradeScene::filter(int element) {
    cards = Card::getAllCards(static_cast<CardType>(element));
    std::erase_if(cards, [](const Ref<Card>& card) { return card->no == 0; });
    chosen = none;
    showPreview({});
    showNext();
    list->reload();
    list->toStart();
}

int CardtradeScene::count() const {
    return static_cast<int>(step == Offers ? offers.size() : step == Sales ? sales.size() : cards.size());
}

// --- what there is to choose from -------------------------------------------------------------------------

Node* CardtradeScene::thing(int index) {
    MenuItem* item = step == Offers ? offerAt(index) : step == Sales ? saleAt(index) : cardAt(index);
    item->setOnTap([this, index] { choose(index); });
    return item;
}

void CardtradeScene::mark(MenuItem* item, const char* frame) {
    item->add(Sprite::frame(frame), {.at = item->getContentSize().middle(), .z = 1});
}

MenuItem* CardtradeScene::cardAt(int index) {
    int no = cards[static_cast<size_t>(index)]->no;
    Node* picture = cardPicture(no, small);
    MenuItem* item = MenuItemCustom::of(picture);
    bool isChosen = step == Sell ? std::ranges::count(offered, no) > 0 : index == chosen;
    bool isThere = step == Buy && onSale.contains(no), isOwned = step == Wanted && owned.contains(no);
    if (step != Sell && !isChosen && !isThere) picture->setColor(dark);
    if (isThere || isOwned)
        item->add(Sprite::frame(isThere ? "language/card_buy" : "language/card_got"),
                  {.at = item->getContentSize().middle() + Point{0, 40}, .z = 2});
    if (isChosen) mark(item, "cardtrade/card_select");
    return item;
}

// The card that the seller wants, and the seller's name.
MenuItem* CardtradeScene::offerAt(int index) {
    const trades::Offer& offer = offers[static_cast<size_t>(index)];
    MenuItem* item = MenuItemCustom::of(cardPicture(offer.wanted, small));
    Sprite* plate = item->add(Sprite::frame("cardtrade/user_name_bg"),
                              {.at = {item->width() / 2, -6}, .anchor = {0.5f, 1}});
    plate->add(fitted(offer.nickname, {.bold = true}, plate->width() - 8),
               {.at = plate->getContentSize().middle()});
    if (index == chosen) mark(item, "cardtrade/card_select");
    return item;
}

MenuItem* CardtradeScene::saleAt(int index) {
    const trades::Sale& sale = sales[static_cast<size_t>(index)];
    MenuItem* item = MenuItemCustom::create("cardtrade/card_back");
    constexpr float apart = 103;
    Point at = item->getContentSize().middle() - Point{(mostOffered - 1) * apart / 2, 0};
    for (int card : sale.cards) {
        item->add(cardPicture(card, small), {.at = at});
        at.x += apart;
    }
    if (sale.isOver) mark(item, "cardtrade/txt_sold_out");
    if (index == chosen) mark(item, "cardtrade/card_back_select");
    return item;
}

void CardtradeScene::choose(int index) {
    if (step == Sell) {
        int no = cards[static_cast<size_t>(index)]->no;
        if (!std::erase(offered, no) && offered.size() < mostOffered) offered.push_back(no);
        showPreview(offered);
    } else {
        chosen = index == chosen && step != Sales ? none : index;
        if (step == Sales) showPreview({sales[static_cast<size_t>(chosen)].wanted});
        else if (step != Offers)
            showPreview(chosen == none ? std::vector<int>()
                                       : std::vector{cards[static_cast<size_t>(chosen)]->no});
    }
    list->reload();
    showNext();
}

// Floating: several behind each other, a single one turns to and fro.
void CardtradeScene::showPreview(const std::vector<int>& shown) {
    if (preview) preview->remove();
    preview = page->add(Node::create(), {.at = step == Sell ? Point{705, 242} : Point{669, 258}});
    for (size_t i = 0; i < shown.size(); ++i) {
        Node* card = preview->add(cardPicture(shown[i], 1), {.at = Point{-15, 7} * static_cast<float>(i)});
        if (step != Sell) card->run(forever(turnTo(4, 0, 15), turnTo(4, 15, 0)));
    }
    preview->run(forever(easeOut(moveBy(2, {0, -10}), 0.8f), easeIn(moveBy(2, {0, 10}), 0.8f)));
}

void CardtradeScene::showNext() {
    bool isChosen = step == Sell ? !offered.empty() : chosen != none;
    bool leadsBack = !isChosen && (step == Offers || step == Wanted);
    bool isOver = step == Sales && isChosen && sales[static_cast<size_t>(chosen)].isOver;
    const char* key = leadsBack      ? "cancel"
                    : step == Offers ? "ok"
                    : step != Sales  ? "next"
                    : isOver         ? "cardTradeBtn4"
                                     : "cardTradeBtn5";
    next->setLabelText(text(key));
    next->setColor(!isChosen ? ButtonColor::Cancel : step == Offers ? ButtonColor::Go : ButtonColor::Style4);
    next->setEnabled(isChosen || leadsBack);
}

void CardtradeScene::onclickTradeBtn() {
    if (chosen == none && step == Offers) return open(Buy);
    if (chosen == none && step == Wanted) return open(Sell);
    size_t index = static_cast<size_t>(std::max(chosen, 0));
    switch (step) {
    case Buy:
        wanted = cards[index]->no;
        if (owned.contains(wanted)) ask(text("alreadyHaveCard"), whileAlive(this, [this] { findOffers(); }));
        else findOffers();
        break;
    case Offers: buy(offers[index]); break;
    case Sell: open(Wanted); break;
    case Wanted:
        wanted = cards[index]->no;
        ask(text("cardTradeCashMsg2"), whileAlive(this, [this] { sell(); }));
        break;
    case Sales:
        if (sales[index].isOver) finish(sales[index]);
        else ask(text("cardTradeMsg9"), whileAlive(this, [this, sale = sales[index]] { finish(sale); }));
    }
}

// --- buying -----------------------------------------------------------------------------------------------

void CardtradeScene::getCanBuyCards() {
    std::string own = Card::getMyCards();
    if (own.empty()) return;  // has nothing to give
    request(this, "card_trade/can_buy_card.php", {{"cards_no", own}}, [this](const Reply& reply) {
        onSale.clear();
        for (Reply card : reply["cardsSale"]) onSale.insert(card.asInteger());
        if (step == Buy) list->reload();
    });
}

void CardtradeScene::findOffers() {
    request(this, "card_trade/trade_list.php",
            {{"card_have", Card::getMyCards()}, {"card_want", std::to_string(wanted)}},
            [this](const Reply& reply) {
                if (reply.integer("result") != 1) return notice("networkError2");
                offers = trades::offersIn(reply);
                open(Offers);
            });
}

void CardtradeScene::buy(const trades::Offer& offer) {
    if (!owned.contains(offer.wanted)) return notice("noCardWant");
    auto bought = [this](const Exchange::End& end) {
        if (end.answer == Exchange::Refused)  // the offer has gone
            notice("cardTradeMsg2", whileAlive(this, [this] { findOffers(); }));
        if (end.answer == Exchange::Waits) tabs->choose(0);  // the card has gone
        if (end.answer == Exchange::Done)
            showPrizes(end.gain, text("cardTradeMsg1"), whileAlive(this, [this] { tabs->choose(0); }));
    };
    ask(text("cardTradeCashMsg1", offer.nickname), whileAlive(this, [=, this, card = wanted] {
            Reason reason("카드 거래");
            trades::buying.begin(this,
                                 {.price = {{Reward::Card, offer.wanted}},
                                  .form = {{"card_user_no", std::to_string(offer.seller)},
                                           {"card_no", std::to_string(card)},
                                           {"card_code", offer.code}}},
                                 bought);
        }));
}

// --- selling ----------------------------------------------------------------------------------------------

static void tellSale(const Exchange::End& end) {
    if (end.answer == Exchange::Refused) notice("networkError2");
    if (end.answer == Exchange::Done) notice("cardTradeMsg3");
}

void CardtradeScene::sell() {
    Reason reason("카드 등록");
    std::vector<Reward> cards;
    for (int card : offered) cards.push_back({Reward::Card, card});
    trades::selling.begin(
        this,
        {.price = cards,
         .form = {{"card_sale", trades::textOf(offered)}, {"card_want", std::to_string(wanted)}}},
        [this](const Exchange::End& end) {
            tellSale(end);
            if (end.answer == Exchange::Done || end.answer == Exchange::Waits)
                tabs->choose(1);  // without them
        });
}

static void tellEnd(const trades::Sale& sale) {
    if (sale.isOver) showPrizes({{Reward::Card, sale.wanted}}, text("cardTradeMsg5"));
}

static const char* whyNoSales() { return trades::selling.isOpen() ? "paidLater" : "cardTradeMsg8"; }

// Cards may still be on their way to the market, or back.
void CardtradeScene::showSales() {
    if (trades::unheard.isOpen()) Exchange::settle();
    auto arrived = [this](const Exchange::End& end) {
        tellSale(end);
        if (step == Sales) loadSales();
    };
    if (!trades::selling.resume(this, arrived)) loadSales();
}

void CardtradeScene::loadSales() {
    std::string codes = Card::getUserCardTrade();
    if (codes.empty()) return explain(whyNoSales());
    request(this, "card_trade/trade_sale_list.php", {{"code_list", codes}}, [this](const Reply& reply) {
        if (step != Sales) return;
        if (reply.integer("result") != 1) return notice("networkError2");
        sales = trades::salesIn(reply);
        list->reload();
        explain(whyNoSales());
    });
}

// The cards come back, or the wanted one in place of one of them.
void CardtradeScene::finish(const trades::Sale& sale) {
    const Exchange& ending = sale.isOver ? trades::collecting : trades::cancelling;
    ending.begin(this, {.form = {{"card_code", sale.code}, {"card_sale", sale.text}}},
                 [this, sale, &ending](const Exchange::End& end) {
                     if (end.answer == Exchange::Waits && !ending.isOpen())
                         (void)trades::unheard.promise(trades::formFor(sale));
                     if (end.answer == Exchange::Refused) {  // it isn't as it was
                         auto look = whileAlive(this, [this] { open(Sales); });
                         trades::unheard.isOpen() ? look() : notice("networkError2", look);
                     }
                     if (end.answer != Exchange::Done) return;
                     tellEnd(sale);
                     std::erase_if(sales, [&](const trades::Sale& one) { return one.code == sale.code; });
                     chosen = none;
                     showPreview({});
                     showNext();
                     list->reload();
                     explain(whyNoSales());
                 });
}
