#include "Classes/Colosseum/CapsuleWarLobbyScene.h"

#include "Classes/Colosseum/CapsuleWarScene.h"
#include "Classes/Common/Alert.h"
#include "Classes/Common/Pictures/ItemPictures.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/SoundManager.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Dragon/Grown.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/UserStatus.h"
#include "engine/base/text.h"

static const Screen screen{"CapsuleWarLobbyScene", CapsuleWarLobbyScene::createScene};
static const Window window{"CapsuleWarPopup", [] { return CapsuleWarPopup::create({}); }};

bool CapsuleWarLobbyScene::init() {
    if (!Layer::init()) return false;
    setBackKeyEnabled(true);
    SoundManager::getInstance()->playBackgroundMusic("BGM/lobby_cap.mp3", true);
    Point top{width() / 2, height()};
    add(Sprite::file("capsule0_lobby_bg.jpg"), {.at = getContentSize().middle()});
    add(Sprite::frame("capsule/capsule_top"), {.at = top, .anchor = {0.5f, 1}});
    add(Sprite::frame("language/capsule_arena"), {.at = top - Point{0, 13}, .anchor = {0.5f, 1}});
    showRewardItems();
    showItems();
    leave = MenuItemCustom::create("common/exit_5", [] { Screens::open("Worldmap", fade(0.3)); });
    Menu* menu = add(Menu::of(), {.at = {0, 0}});
    menu->add(leave.get(), {.at = {width() - 10, height() - 10}, .anchor = {1, 1}});
    menu->add(MenuItemCustom::create("language/bt_cap_fight", [this] { onClickFight(); }),
              {.at = {40, height() / 2 - 60}, .anchor = {0, 0.5f}});
    menu->add(
        MenuItemCustom::create("language/bt_ranking", [] { Screens::openWindow("CapsuleWarRankingLayer"); }),
        {.at = {10, 10}, .anchor = {0, 0}});
    return true;
}

// The eggs that a winner may find.
void CapsuleWarLobbyScene::showRewardItems() {
    static constexpr int dragons[] = {207, 208, 206};
    Sprite* board = add(Sprite::frame("capsule/noticeboard_bg"), {.at = {20, height()}, .anchor = {0, 1}});
    for (int i = 0; int no : dragons) {
        Sprite* glow = Sprite::frame("capsule/egg_back_glow");
        Point at{static_cast<float>(i) * (glow->width() + 10) + 55, 60};
        board->add(glow, {.at = at})->run(forever(rotateBy(0.5, 45)));
        float foot = at.y - glow->height() / 2;
        board->add(Sprite::frame(format("capsule/egg_%d", ++i)),
                   {.at = {at.x, foot + 10}, .anchor = {0.5f, 0}});
        Sprite* plate = board->add(Sprite::frame("capsule/noticeboard_name_bg"), {.at = {at.x, foot - 5}});
        const Dragon* dragon = Dragon::getDragon(no);
        if (dragon)
            plate->add(
                fitted(dragon->getName(), {.size = 12, .bold = true, .color = black}, plate->width() - 6),
                {.at = plate->getContentSize().middle()});
    }
}

void CapsuleWarLobbyScene::showItems() {
    panel = add(Sprite::frame("capsule/cap_shop_bg"), {.at = {width() - 20, 10}, .anchor = {1, 0}});
    sayAboveItems(text("capsule_war_bufItem"));
    Menu* menu = panel->add(Menu::of(), {.at = {0, 0}});
    for (int slot = 0; slot < std::ssize(chosen); ++slot) {
        const Item* item = Item::getItemByNo(capsulewar::firstBuff + slot);
        if (!item) continue;
        MenuItem* box = MenuItemCustom::of(getItemSpriteWithBox(*item, false),
                                           [this, slot](MenuItem* its) { onClickItem(its, slot); });
        Size size = box->getContentSize();
        int row = slot / 3, column = slot % 3;
        menu->add(box, {.at = {static_cast<float>(column) * (size.width + 20) + 20,
                               panel->height() - 40 - static_cast<float>(row) * (size.height + 10)},
                        .anchor = {0, 1}});
        Sprite* price = Sprite::frame("shop/number_box");
        box->add(price, {.at = {size.width / 2, 8 + price->height() / 2}});
        bool isDiamonds = item->getMoneyType() == "CASH";
        Sprite* coin = Sprite::frame(isDiamonds ? "shop/icon_dia" : "shop/icon_gold");
        price->add(coin, {.at = {coin->width() / 2 - 3, price->height() / 2 + (isDiamonds ? 3.0f : 0)}});
        price->add(PictureLabel::create(Util::withCommas(item->getPrice()), "fonts/shop_money.fnt"),
                   {.at = {price->width() - 8, price->height() / 2}, .anchor = {1, 0.5f}, .scale = 0.6f});
    }
}

void CapsuleWarLobbyScene::sayAboveItems(const std::string& words) {
    if (line) line->remove();
    line = panel->add(fitted(words, {.size = 15, .bold = true}, panel->width() - 40),
                      {.at = {panel->width() / 2, panel->height() - 17}});
}

void CapsuleWarLobbyScene::onClickItem(MenuItem* item, int slot) {
    constexpr int mark = 5;
    Scrambled& its = chosen.at(static_cast<size_t>(slot));
    if (its > 0) item->child(mark)->remove();
    else item->add(Sprite::frame("capsule/shop_check"), {.at = item->getContentSize().middle(), .tag = mark});
    its = its > 0 ? 0 : capsulewar::firstBuff + slot;
    sayAboveItems(Item::getItemByNo(capsulewar::firstBuff + slot)->getComment());
}

void CapsuleWarLobbyScene::onClickFight() {
    const Dragon* dragon = Dragon::getVisibleDragon();
    if (!dragon || dragon->getCapsule() == 0) return notice("multiFight_prevent");
    if (!isGrown(dragon)) return notice("cannotEnterCapsule");
    CapsuleWarPopup::create(chosen)->show(this);
}

bool CapsuleWarPopup::init(const capsulewar::Buffs& chosen) {
    if (!setUp(PopupType::Plain)) return false;
    std::string question =
        capsulewar::hasTicket() ? text("multiFight_Enter2") : text("multiFight_Enter", UserStatus::getCash());
    addWords(Director::designSize.width / 2, {{question, {.color = black}}});
    auto enter = [chosen] {
        if (UserStatus::getCash() < capsulewar::costOf(chosen)) return notice("multiFight_NoCash");
        Director::get().replace(CapsuleWarScene::createScene(chosen), fade(0.3));
    };
    addButtons(button("ok", enter), cancelButton(this));
    return true;
}
