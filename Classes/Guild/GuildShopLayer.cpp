#include "Classes/Guild/GuildShopLayer.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/GoodsShade.h"
#include "Classes/Common/Request.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Player/Guild.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Session/LoginManager.h"
#include "engine/base/text.h"

static const Window window{"GuildShopLayer", [] { return GuildShopLayer::create(); }};

static bool isRubies(const Item& good) { return good.getNo() >= 405 && good.getNo() <= 407; }
static int purseFor(const Item& good) {
    return isRubies(good) ? UserStatus::getCash() : Guild::getInstance()->money;
}
static bool isLocked(const Item& good) { return Guild::getInstance()->level < good.getGuildLevel(); }

// Null where the player can't get it. An egg's item tells its dragon.
static std::function<bool(int count)> creditOf(const Item& good) {
    const std::string& type = good.getTypeStr();
    int no = good.getNo(), dragon = good.getRate();
    if (type == "EGG" && Dragon::getDragon(dragon))
        return [=](int count) {
            Reason reason("길드 알 구매");
            return Dragon::updateEgg(dragon, count) != Dragon::EggFailed;
        };
    if (type == "ETC" || type.empty())
        return [=](int count) { return Item::updateUserItemByNo(no, count, "길드상점 아이템구매"); };
    return {};
}

bool GuildShopLayer::init() {
    if (!setUp("guild/subject_box_txt2", "guild_comment_shop")) return false;
    goods = Item::getGuildItems();
    grid = addPaper()->add(
        GridTable::create({460, 338}, {.count = [this] { return static_cast<int>(goods.size()); },
                                       .columns = 3,
                                       .step = {149, 179},
                                       .thing = [this](int index) { return createGood(index); },
                                       .inset = 8}),
        {.at = {0, 8}});
    return true;
}

MenuItem* GuildShopLayer::createGood(int index) {
    const Item& good = *goods[static_cast<size_t>(index)];
    MenuItem* cell =
        MenuItemCustom::of(good.getItemSpriteWithBox(false), [=, this] { onClickItemBtn(index); });
    Node* price = cell->add(Sprite::frame("shop/number_box"), {.at = {cell->width() / 2, 24}});
    price->add(Sprite::frame(isRubies(good) ? "common/top_dia" : "guild/guild_icon_cash"),
               {.at = {14, price->height() / 2}, .scale = isRubies(good) ? 0.8f : 1});
    price->add(Label::create(Util::withCommas(good.getPrice()), {.size = 20, .bold = true}),
               {.at = {price->width() / 2 + 8, price->height() / 2}});
    cell->add(levelBadge(good.getGuildLevel(), "guild/shop_levelbox"), {.at = {14, cell->height() - 60}});
    if (isLocked(good))
        cell->add(Sprite::frame("guild/guild_shop_lock"), {.at = cell->getContentSize().middle()});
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
    if (!isRubies(*good) && !creditOf(*good)) return notice("guild_shop_cannot_buy");
    Params params{{"price", std::to_string(good->getPrice())},
                  {"item_no", std::to_string(good->getNo())},
                  {"bufLv", std::to_string(Guild::loadBufLevel(3))},
                  {"item_count", std::to_string(count)}};
    afterSave(this, [=, this] {
        request(this, "guild/buy_item.php", params,
                [=, this](const Reply& reply) { parseBuyItem(*good, count, reply); });
    });
}

void GuildShopLayer::parseBuyItem(const Item& good, int count, const Reply& reply) {
    constexpr int hasAlready = 2, isRefused = -1;
    int result = reply.integer("rs");
    if (result == hasAlready) return notice("guild_shop_already");
    if (result == isRefused) return notice("guild_shop_cannot_buy");

    Guild* guild = Guild::getInstance();
    int price = good.getPrice() * count;
    bool isStored;
    if (isRubies(good)) {
        isStored = UserStatus::updateCash(-price, format("길드상점 루비구매 --%d개", price));
        guild->money += reply.integer("ruby");
    } else {
        isStored = creditOf(good)(count);
        guild->money -= price;
    }
    if (!isStored) notice("systemError");
    say(text("guild_item_buy", good.getName()));
    chosen = -1;
    grid->reload();
    LoginManager::save({}, {.loading = false});
}
