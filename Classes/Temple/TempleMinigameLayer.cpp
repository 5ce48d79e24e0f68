#include "Classes/Temple/TempleMinigameLayer.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/SoundManager.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Session/Request.h"
#include "Classes/Temple/QuizGame.h"
#include "Classes/Temple/TempleGameLayer.h"

static const Window window{"TempleMinigameLayer", [] { return TempleMinigameLayer::create(); }};

static constexpr Size board{740, 420};
static constexpr float titleY = board.height - 25;

bool TempleMinigameLayer::init() {
    if (!setUp(PopupType::None, board)) return false;
    add(Sprite::frame("darov/pop_darov2"), {.at = board.middle(), .z = -1});
    add(Sprite::frame("darov/title_game_rank"), {.at = {187, titleY}, .anchor = {0.5f, 1}});
    Sprite* shopTitle =
        add(Sprite::frame("darov/title_game_item"), {.at = {board.width - 10, titleY}, .anchor = {1, 1}});
    shopTop = titleY - shopTitle->height() - 38;
    addExit("common/exit_6", {board.width - 5, board.height - 5});
    table = add(TableView::create({380, board.height - 110},
                                  {.count = [this] { return static_cast<int>(ranks.size()); },
                                   .size = {0, 53},
                                   .cell = [this](Node* row, int place) { setRankList(row, place); }}),
                {.at = {22, 20}});
    addShop();
    auto start = MenuItemCustom::create("language/btn_game_start", [this] { onClickStartBtn(); });
    add(Menu::of(), {.at = {0, 0}})->add(start, {.at = {board.width - 47, 60}, .anchor = {1, 0}});
    Sprite* cost =
        add(Sprite::frame("darov/icon_gold_mini"), {.at = {board.width - 150, 25}, .anchor = {1, 0}});
    cost->add(Label::create(Util::withCommas(QuizGame::price), {.size = 17}),
              {.at = {cost->width() / 2 + 14, cost->height() / 2}});
    refreshWidget();
    return true;
}

// --- the best ---------------------------------------------------------------------------------------------

void TempleMinigameLayer::refreshWidget() {
    auto onReply = [this](const Reply& reply) {
        ranks.clear();
        for (Reply rank : reply["rankList"])
            ranks.push_back({rank.integer("userNo"), rank.integer("point"), rank.text("nick")});
        if (!ranks.empty()) ranks.pop_back();  // the server tells of one more
        table->reload();
    };
    request(this, "temple/temple_minigameRank.php", {}, onReply);
}

void TempleMinigameLayer::setRankList(Node* row, int place) const {
    const Rank& rank = ranks[static_cast<size_t>(place)];
    bool isOwn = rank.userNo == GameManager::getInstance()->getUserNo();
    Sprite* box =
        row->add(Sprite::frame(isOwn ? "darov/box_my_rank" : "darov/box_friend_rank"), {.at = {168, 26}});
    float y = box->height() / 2;
    box->add(Label::create(std::to_string(place + 1), {.size = 20, .color = black}),
             {.at = {14, y}, .anchor = {0, 0.5f}});
    box->add(fitted(rank.name, {.size = 16, .color = black}, 150), {.at = {60, y}, .anchor = {0, 0.5f}});
    box->add(Label::create(Util::withCommas(rank.points), {.size = 20, .color = black}),
             {.at = {box->width() - 15, y}, .anchor = {1, 0.5f}});
}

// --- what helps -------------------------------------------------------------------------------------------

static constexpr struct {
    const char *picture, *name, *ability;
} items[] = {{"darov/item_darov", "mini_star", "mini_itemA1"},
             {"darov/item_quiz", "mini_quiz", "mini_itemA2"},
             {"darov/item_shield_miss", "mini_miss", "mini_itemA3"},
             {"darov/item_time", "mini_time", "mini_itemA4"}};

void TempleMinigameLayer::addShop() {
    if (shop) shop->remove();
    Menu* menu = add(Menu::of(), {.at = {0, 0}});
    shop = menu;
    for (int i = 0; i < std::ssize(items); ++i) {
        int no = i + 1;
        auto box = MenuItemCustom::create("darov/box_shop_item", [this, no] { onClickItemBtn(no); });
        menu->add(box, {.at = {board.width / 2 + 65 + box->width() * static_cast<float>(i % 2),
                               shopTop - box->height() * static_cast<float>(i / 2)},
                        .anchor = {0, 1},
                        .tag = no});
        Point middle = box->getContentSize().middle();
        box->add(Sprite::frame(items[i].picture), {.at = middle + Point{0, 14}, .scale = 0.7f});
        box->add(fitted(text(items[i].name), {.size = 14, .bold = true}, box->width() - 20),
                 {.at = middle - Point{0, 18}});
        Sprite* badge = box->add(Sprite::frame("darov/box_shop_item2"), {.at = {24, box->height()}, .z = 1});
        int held = std::max(Item::loadMinigameItem(no), 0);
        badge->add(Label::create(std::to_string(held), {.size = 17, .color = black}),
                   {.at = badge->getContentSize().middle()});
    }
}

void TempleMinigameLayer::onClickItemBtn(int item) {
    const auto& [picture, name, ability] = items[item - 1];
    ask(text("mini_totalText", text("mini_buyItem", text(name)), text("mini_ability", text(ability)),
             text("mini_price", QuizGame::itemPrice)),
        whileAlive(this, [this, item] { onClickBuyItem(item); }));
}

void TempleMinigameLayer::onClickBuyItem(int item) {
    if (UserStatus::getMoney() < QuizGame::itemPrice) return notice("notEnoughGold");
    if (!QuizGame::buy(item)) return notice("systemError");
    SoundManager::getInstance()->playEffect("clickOk.mp3");
    addShop();
}

void TempleMinigameLayer::onClickStartBtn() {
    if (UserStatus::getMoney() < QuizGame::price) return notice("notEnoughGold");
    if (!QuizGame::enter()) return notice("systemError");
    SoundManager::getInstance()->stopBackgroundMusic();
    Node* hub = getParent();
    hide();
    TempleGameLayer::create()->show(hub);
}
