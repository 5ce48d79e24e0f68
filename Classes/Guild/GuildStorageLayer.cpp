#include "Classes/Guild/GuildStorageLayer.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/GoodsShade.h"
#include "Classes/Common/Pictures/DragonPictures.h"
#include "Classes/Common/Pictures/ItemPictures.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Guild/GuildParts.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/Guild.h"
#include "Classes/Session/LoginManager.h"
#include "Classes/Session/Request.h"

#include <algorithm>

static const Window window{"GuildStorageLayer", [] { return GuildStorageLayer::create(); }};
static const Window comings{"GuildStorageLogLayer", [] { return GuildStorageLogLayer::create(); }};

bool GuildStorageLayer::init() {
    if (!setUp("guild/subject_box_txt4", "guild_comment_storage")) return false;
    addCorner("guild/guild_board_write3", [this] { showLog(); });
    capacity = ground->add(Label::create("", {.size = 20, .color = black}),
                           {.at = {ground->width() - 22, ground->height() - 76}, .anchor = {1, 0.5f}});
    grid = ground->add(
        GridTable::create({ground->width(), 312}, {.count = [this] { return static_cast<int>(goods.size()); },
                                                   .columns = 4,
                                                   .step = {110, 100},
                                                   .thing = [this](int index) { return createGood(index); },
                                                   .isOnPaper = true}),
        {.at = {0, 28}});
    nothing = ground->add(emptyList("nothing", {98, 50, 38}), {.at = ground->getContentSize().middle()});
    tabs = add(TabGroup::create({::Tab::framed("common/top", "guild/warehouse_in"),
                                 ::Tab::framed("common/top", "guild/warehouse_out")},
                                Point{0, -66}, [this](int tab) { changeTab(tab); }),
               {.at = {284, 300}});
    tabs->choose(TakeOut);
    return true;
}

void GuildStorageLayer::changeTab(int tab) {
    capacity->setVisible(tab == TakeOut);
    showGoods({});
    nothing->setVisible(false);  // that isn't known yet
    if (tab == TakeOut) return loadShelves();
    std::vector<Good> own;
    for (const Ref<Item>& item : Item::getAbleList())
        own.push_back({item->getNo(), item->getCount(), item->getListKind() == 'D', 0, item->getName()});
    showGoods(own);
}

void GuildStorageLayer::showGoods(std::vector<Good> to) {
    goods = std::move(to);
    chosen = -1;
    grid->reload();
    nothing->setVisible(goods.empty());
}

// --- the list ---------------------------------------------------------------------------------------------

static Params paramsFor(int what, int no, int count, const std::string& name, const std::string& type) {
    return {{"status", std::to_string(what)},
            {"item_count", std::to_string(count)},
            {"item_no", std::to_string(no)},
            {"item_name", name},
            {"type", type},
            guildNo()};
}
static constexpr const char* path = "guild/storage_info.php";
enum { List = 1, Put, Take };

void GuildStorageLayer::loadShelves(std::function<void()> then) {
    auto load = [=, this] {
        request(this, path, paramsFor(List, 0, 0, "", ""), [=, this](const Reply& reply) {
            showShelves(reply);
            if (then) then();
        });
    };
    afterSave(this, load, {.failed = whileAlive(this, [this] { hide(); })});
}

static std::string nameOf(int no, bool isEgg) {
    if (const Dragon* dragon = isEgg ? Dragon::getDragon(no) : nullptr) return dragon->getName();
    const Item* item = isEgg ? nullptr : Item::getItemByNo(no);
    return item ? item->getName() : "";
}

void GuildStorageLayer::showShelves(const Reply& reply) {
    learnMoney(reply);
    constexpr int room = 99;
    std::vector<Good> stored;
    for (Reply row : reply["itemList"]) {
        bool isEgg = row.text("type") != "ETC";
        int no = row.integer("item_no");
        stored.push_back({no, row.integer("item_count"), isEgg, row.integer("tag"), nameOf(no, isEgg)});
    }
    capacity->setText(text("guild_storage_ableCount", std::ssize(stored), room));
    if (tabs->getChosen() == TakeOut) showGoods(std::move(stored));
    if (std::string message = reply.text("msg"); !message.empty()) noticeText(message);
}

MenuItem* GuildStorageLayer::createGood(int index) {
    const Good& good = goods[static_cast<size_t>(index)];
    MenuItem* cell = MenuItemCustom::create("guild/warehouse_box1", [=, this] {
        chosen = index;
        amount = 1;
        grid->reload();
    });
    Point middle = cell->getContentSize().middle();
    if (good.isEgg) {
        Sprite* egg = cell->add(Sprite::frame(getEggPicture(good.no)), {.at = middle});
        egg->setScale(72 / std::max(egg->height(), 1.0f));
    } else if (const Item* item = Item::getItemByNo(good.no)) {
        cell->add(getItemSpriteMedium(*item), {.at = middle, .scale = 0.85f});
    }
    cell->add(Label::create(std::to_string(good.count), {.size = 18, .bold = true, .outline = 2}),
              {.at = {cell->width() - 8, 6}, .anchor = {1, 0}});
    if (index != chosen) return cell;
    GoodsLook look = tabs->getChosen() == PutIn
                       ? GoodsLook{"shop/sell_arrow", "guild/warehouse_bt_in", "guild/warehouse_box2"}
                       : GoodsLook{"shop/buy_arrow", "guild/warehouse_bt_out", "guild/warehouse_box2"};
    cell->add(GoodsShade::create(
        cell, look, amount, [this](int steps) { changeAmount(steps); }, [this] { onClickMainBtn(); }));
    return cell;
}

// --- how many ---------------------------------------------------------------------------------------------

int GuildStorageLayer::mostPerMove(const Good& good) {
    if (good.isEgg) return 1;
    if (std::ranges::count(Item::elementNo, good.no)) return 20;
    return good.no >= 150 && good.no <= 308 ? 10 : 1;
}

void GuildStorageLayer::changeAmount(int steps) {
    const Good& good = goods[static_cast<size_t>(chosen)];
    bool isOwn = tabs->getChosen() == PutIn;
    int next = amount + steps, most = mostPerMove(good);
    if (next > most && (!isOwn || next <= good.count))
        return noticeText(text(isOwn ? "guild_storage_max_count" : "guild_storage_max_count2", most));
    if (next < 1 || next > good.count) return;
    amount = next;
    grid->reload();
}

// --- moving it --------------------------------------------------------------------------------------------

static Exchange::Answer judge(const Reply& reply) {
    constexpr int isStored = 2, isTaken = 3;
    if (!reply.has("rs")) return Exchange::Waits;
    int answer = reply.integer("rs");
    bool hasMoved = answer == isStored || (answer == isTaken && reply.integer("result", -1) == 0);
    return hasMoved ? Exchange::Done : Exchange::Refused;
}

static Reward takenIn(const Exchange::End& end) {
    int no = end.reply.integer("item_no", end.asked.integer("item_no"));  // the server knows what was there
    return Reward::of(end.asked.text("type"), no, end.asked.integer("item_count"));
}

static std::string wordsFor(const Exchange::End& end) {
    if (end.asked.integer("status") == Put) return text("guild_save");
    return text("guild_get", nameOf(takenIn(end).no, takenIn(end).kind == Reward::Egg));
}

static bool receive(Exchange::End& end) {
    if (end.asked.integer("status") == Take) end.gain = {takenIn(end)};
    return true;
}

static const Exchange moving{
    "guild storehouse",
    {.path = path, .judge = judge, .receive = receive, .words = wordsFor, .savesFirst = true}};

void GuildStorageLayer::onClickMainBtn() {
    const Good& good = goods[static_cast<size_t>(chosen)];
    if (Guild::getInstance()->money < 1) return notice("guild_no_cash");
    if (good.name.empty()) return notice("systemError");  // the bag couldn't take what nobody here knows
    bool isIn = tabs->getChosen() == PutIn;
    Params form = paramsFor(isIn ? Put : Take, good.no, amount, good.name, good.isEgg ? "EGG" : "ETC");
    if (!isIn) form.push_back({"item_tag", std::to_string(good.tag)});
    std::vector<Reward> price;
    if (isIn) price = {{good.isEgg ? Reward::Egg : Reward::Item, good.no, amount}};
    Reason why(good.isEgg ? "길드 창고" : isIn ? "길드창고 아이템 보관" : "길드창고 아이템 꺼내기");
    moving.begin(this, {.price = price, .form = form}, [=, this](const Exchange::End& end) {
        if (isIn) putIn(end);
        else takeOut(end);
    });
}

// The server may have words of its own for it.
static void tellRefusal(const Exchange::End& end, const char* why, std::function<void()> then) {
    learnMoney(end.reply);
    std::string message = end.reply.text("msg");
    noticeText(message.empty() ? text(why) : message, std::move(then));
}

void GuildStorageLayer::putIn(const Exchange::End& end) {
    auto refresh = whileAlive(this, [this] { changeTab(PutIn); });
    if (end.answer == Exchange::Refused)
        return tellRefusal(end, end.reply.integer("rs2") == 1 ? "guild_storage_full" : "networkError4",
                           refresh);
    refresh();
    if (end.answer != Exchange::Done) return;
    --Guild::getInstance()->money;
    notice("guild_save");
}

void GuildStorageLayer::takeOut(const Exchange::End& end) {
    constexpr int isGone = 1;
    if (end.answer == Exchange::Refused) {
        int result = end.reply.integer("result", -1);
        const char* why = !end.reply.has("result") ? "networkError4"
                        : result == isGone         ? "guild_storage_empty"
                                                   : "guild_storage_empty2";
        return tellRefusal(end, why, whileAlive(this, [this] { loadShelves(); }));
    }
    if (end.answer != Exchange::Done) return;
    --Guild::getInstance()->money;
    loadShelves([words = wordsFor(end)] { noticeText(words); });
}

// --- its log ----------------------------------------------------------------------------------------------

void GuildStorageLayer::showLog() {
    tabs->setVisible(false);
    openAbove(GuildStorageLogLayer::create(), [this] { tabs->setVisible(true); });
}

bool GuildStorageLogLayer::init() {
    if (!setUp("guild/subject_box_txt4", "guild_comment_storage", "guild/guild_board2",
               {"", text("guild_storage_log"), text("guild_storage_date"), {230, 192, 189}}))
        return false;
    addCorner("guild/guild_board_write2", [this] { hide(); });
    requestLogData(0);
    return true;
}

void GuildStorageLogLayer::requestLogData(int page) {
    constexpr int perPage = 9;
    constexpr Color red{196, 1, 0};
    auto show = [=, this](const Reply& reply) {
        std::vector<Line> lines;
        for (Reply row : reply["logList"]) {
            std::string words = row.text("msg");
            lines.push_back({"", words, row.text("date"), row.integer("flag") == 1 ? red : black,
                             [=] { noticeText(words); }});
        }
        setLines(lines);
        setPages(reply.integer("count"), perPage, page, [this](int other) { requestLogData(other); });
    };
    request(this, "guild/load_storage_log.php", {{"page", std::to_string(page)}, guildNo()}, show,
            {.failed = [this] { hide(); }});
}
