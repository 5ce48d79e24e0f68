#include "Classes/Guild/GuildShopLayer.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/GoodsShade.h"
#include "Classes/Common/Pictures/ItemPictures.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Guild/GuildParts.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Player/Guild.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Session/Request.h"
#include "engine/base/text.h"

static const Window window{"GuildShopLayer", [] { return GuildShopLayer::create(); }};

static bool isRubies(const Item& good) { return good.getNo() >= 405 && good.getNo() <= 407; }
static int purseFor(const Item& good) {
    return isRubies(good) ? UserStatus::getCash() : Guild::getInstance()->money;
}
static bool isLocked(const Item& good) { return Guild::getInstance()->level < good.getGuildLevel(); }

// The eggs that only guilds can have go by their number; any other's item tells its dragon.
static int dragonIn(const Item& egg) {
    static constexpr int first = 383, dragons[] = {213, 211, 212, 214, 205};
    int place = egg.getNo() - first;
    return place >= 0 && place < std::ssize(dragons) ? dragons[place] : egg.getRate();
}

// Nothing where the player can't get it.
static std::optional<Reward> gainOf(const Item& good, int count) {
    const std::string& type = good.getTypeStr();
    if (type == "EGG" && Dragon::getDragon(dragonIn(good))) return Reward{Reward::Egg, dragonIn(good), count};
    if (type == "ETC" || type.empty()) return Reward{Reward::Item, good.getNo(), count};
    return {};
}

static Exchange::Answer judge(const Reply& reply) {
    constexpr int hasAlready = 2, isRefused = -1;
    int result = reply.integer("rs");
    if (!reply.has("rs")) return Exchange::Waits;
    return result == hasAlready || result == isRefused ? Exchange::Refused : Exchange::Done;
}

// Rubies are the guild's, and its server has them.
static bool receive(Exchange::End& end) {
    const Item* good = Item::getItemByNo(end.asked.integer("item_no"));
    if (!good) return false;
    if (isRubies(*good)) return true;
    if (auto gain = gainOf(*good, end.asked.integer("item_count"))) end.gain = {*gain};
    return !end.gain.empty();
}

static std::string wordsFor(const Exchange::End& end) {
    const Item* good = Item::getItemByNo(end.asked.integer("item_no"));
    return text("guild_item_buy", good ? good->getName() : "");
}

static const Exchange buying{"guild shop",
                             {.path = "guild/buy_item.php",
                              .judge = judge,
                              .receive = receive,
                              .words = wordsFor,
                              .savesFirst = true}};

bool GuildShopLayer::init() {
    if (!setUp("guild/subject_box_txt2", "guild_comment_shop")) return false;
    goods = Item::getGuildItems();
    grid = ground->add(GridTable::create({ground->width(), ground->height() - 80},
                                         {.count = [this] { return static_cast<int>(goods.size()); },
                                          .columns = 3,
                                          .step = {143, 177},
                                          .thing = [this](int index) { return createGood(index); }}),
                       {.at = {0, 28}});
    return true;
}

MenuItem* GuildShopLayer::createGood(int index) {
    const Item& good = *goods[static_cast<size_t>(index)];
    MenuItem* cell = MenuItemCustom::create("common/item_box", [=, this] { onClickItemBtn(index); });
    Point middle = cell->getContentSize().middle();
    TextStyle caption{
        .size = 15, .bold = true, .color = black, .box = {90, 50}, .vertical = VerticalAlign::Center};
    cell->add(Label::create(good.getName(), caption), {.at = {middle.x + 5, cell->height() - 20}});
    cell->add(getItemSpriteMedium(good), {.at = middle - Point{0, 5}, .scale = 0.9f});
    Node* price = cell->add(Sprite::frame("shop/number_box"), {.at = {middle.x, 7}, .anchor = {0.5f, 0}});
    price->add(Sprite::frame(isRubies(good) ? "common/top_dia" : "guild/guild_icon_cash"),
               {.at = {14, price->height() / 2}, .scale = isRubies(good) ? 0.8f : 1});
    price->add(Label::create(Util::withCommas(good.getPrice()), {.size = 20, .bold = true}),
               {.at = {price->width() / 2 + 8, price->height() / 2}});
    cell->add(levelBadge(good.getGuildLevel(), "guild/shop_levelbox"),
              {.at = {-8, cell->height()}, .anchor = {0, 1}});
    if (isLocked(good)) cell->add(Sprite::frame("guild/guild_shop_lock"), {.at = middle});
    if (index != chosen) return cell;

    auto change = [this](int steps) {
        if (amount.change(steps)) grid->reload();
    };
    cell->add(GoodsShade::create(cell, {"shop/buy_arrow", "language/bt_buy"}, amount.value,
                                 isRubies(good) ? std::function<void(int)>() : change,
                                 [this] { onClickBuyBtn(); }));
    return cell;
}

void GuildShopLayer::onClickItemBtn(int index) {
    const Item& good = *goods[static_cast<size_t>(index)];
    int price = std::max(good.getPrice(), 1), affordable = purseFor(good) / price;
    amount = {.most = isRubies(good) ? 1 : affordable};
    chosen = isLocked(good) || affordable < 1 ? -1 : index;
    say(text(isLocked(good)   ? "guild_item_levelX"
             : affordable     ? "guild_buy"
             : isRubies(good) ? "guild_item_moneyX2"
                              : "guild_no_cash"));
    grid->reload();
}

void GuildShopLayer::onClickBuyBtn() {
    Ref<Item> good = goods[static_cast<size_t>(chosen)];
    int count = amount.value;
    if (purseFor(*good) < good->getPrice() * count)
        return notice(isRubies(*good) ? "notEnoughCash" : "guild_no_cash");
    if (!isRubies(*good) && !gainOf(*good, count)) return notice("guild_shop_cannot_buy");
    Params form{{"price", std::to_string(good->getPrice())},
                {"item_no", std::to_string(good->getNo())},
                {"bufLv", std::to_string(Guild::loadBufLevel(3))},
                {"item_count", std::to_string(count)}};
    int price = good->getPrice() * count;
    std::vector<Reward> paid;
    if (isRubies(*good)) paid = {{Reward::Diamonds, 0, price}};
    Reason reason(isRubies(*good)               ? format("길드상점 루비구매 --%d개", price)
                  : good->getTypeStr() == "EGG" ? "길드 알 구매"
                                                : "길드상점 아이템구매");
    buying.begin(this, {.price = paid, .form = form},
                 [=, this](const Exchange::End& end) { parseBuyItem(*good, price, end); });
}

void GuildShopLayer::parseBuyItem(const Item& good, int price, const Exchange::End& end) {
    constexpr int hasAlready = 2;
    if (end.answer == Exchange::Refused) {
        learnMoney(end.reply);
        bool isTooPoor = !isRubies(good) && purseFor(good) < price;
        return notice(end.reply.integer("rs") == hasAlready ? "guild_shop_already"
                      : isTooPoor                           ? "guild_no_cash"
                                                            : "guild_shop_cannot_buy");
    }
    if (end.answer != Exchange::Done) return;
    Guild::getInstance()->money += isRubies(good) ? end.reply.integer("ruby") : -price;
    say(text("guild_item_buy", good.getName()));
    chosen = -1;
    grid->reload();
}
