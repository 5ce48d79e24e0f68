#include "Classes/War/WarDragonPopup.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Countdown.h"
#include "Classes/Common/Follow.h"
#include "Classes/Common/Pictures/DragonPictures.h"
#include "Classes/Common/Pictures/ItemPictures.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Item/ItemUse.h"
#include "Classes/Model/World/WarManager.h"
#include "Classes/War/WarCurePopup.h"
#include "engine/base/text.h"

#include <algorithm>

static const Window window{"WarDragonPopup", [] { return WarDragonPopup::create(); }};

bool WarDragonPopup::init() {
    if (!setUp(1, 237)) return false;
    addCaption("warDragons");
    every(1, WarManager::healDragons);
    follow(this, [this] { getDragons(); });
    return true;
}

void WarDragonPopup::getDragons() {
    dragons = Dragon::getMyDragons(Dragon::Mine::Grown);
    if (Dragon* main = Dragon::getVisibleDragon())
        std::stable_partition(dragons.begin(), dragons.end(),
                              [tag = main->getTag()](Dragon* one) { return one->getTag() == tag; });
    reload();
}

Node* WarDragonPopup::thing(int index) {
    Ref<Dragon> dragon = dragons[static_cast<size_t>(index)];
    Dragon* main = Dragon::getVisibleDragon();
    bool isMain = main && main->getTag() == dragon->getTag();
    Sprite* card = Sprite::frame(isMain ? "war/mydragon_select_bg" : "war/mydragon_bg");
    Node* portrait = card->add(getThumbnailSprite(*dragon),
                               {.at = {card->width() / 2, card->height() - 15}, .anchor = {0.5f, 1}});
    portrait->add(levelBadge(dragon->getLevel(), "adventure/lv_s"), {.at = {10, 10}});
    struct Line {
        float y;
        std::string value;
        Color color;
    };
    for (auto& [y, value, color] :
         {Line{102, withBonus(dragon->getHp(), dragon->getBonusHp()), {205, 45, 45}},
          Line{80, withBonus(dragon->getAtt(), dragon->getBonusAtt()), {34, 116, 28}},
          Line{59, withBonus(dragon->getDef(), dragon->getBonusDef()), {30, 80, 190}}})
        card->add(fitted(value, {.size = 18, .bold = true, .color = color}, card->width() - 44),
                  {.at = {37, y}, .anchor = {0, 0.5f}});
    Menu* menu = card->add(Menu::of(), {.at = {0, 0}, .z = 1});
    addAccessory(menu, *dragon, {card->width() - 26, card->height() - 100});
    addState(card, *dragon);
    addBottom(card, menu, dragon);
    return card;
}

void WarDragonPopup::addAccessory(Menu* menu, const Dragon& dragon, Point corner) {
    Ref<Item> worn = dragon.getAcc(0) ? Item::getMyAccItem(dragon.getAcc(0)) : nullptr;
    if (!worn) return;
    MenuItem* box = MenuItemCustom::create(
        "war/equip_s_bg", [worn] { Alert::create(worn->getName(), effectOf(*worn))->show(windowHost()); });
    Sprite* picture = getItemSpriteSmall(*worn);
    picture->setScale(0.5f);
    box->add(picture, {.at = box->getContentSize().middle()});
    menu->add(box, {.at = corner});
}

// A trap, or else what the dragon has drunk.
void WarDragonPopup::addState(Node* card, const Dragon& dragon) {
    constexpr const char* kinds[] = {"", "atk", "hp", "def", "cri", "miss"};
    int kind = dragon.getAcc(2) / 100, uses = dragon.getAcc(2) % 100;
    std::string icon;
    if (dragon.getTrapped() > 0) icon = "war/icon_trap4";
    else if (uses > 0 && kind == 0) icon = "war/icon_buff";
    else if (uses > 0 && kind > 0 && kind < std::ssize(kinds))
        icon = format("war/icon_buff_%s%d", kinds[kind], std::clamp(dragon.getAcc(1) - 5, 1, 3));
    if (!icon.empty())
        card->add(Sprite::frame(icon), {.at = {card->width() - 18, card->height() - 18}, .z = 2});
}

void WarDragonPopup::addBottom(Node* card, Menu* menu, Ref<Dragon> dragon) {
    const WarManager* war = WarManager::getInstance();
    Point bottom{card->width() / 2, 23};
    Dragon* main = Dragon::getVisibleDragon();
    auto addButton = [&](const char* key, std::function<void()> onTap) {
        MenuItem* item = button(key, std::move(onTap), ButtonColor::Style5);
        item->setContentSize({121, 38});
        menu->add(item, {.at = bottom});
    };
    if (dragon->getStun() == 1) {
        addButton("cureDragonWar", [this, dragon] { WarCurePopup::create(dragon)->show(this); });
        Sprite* plate =
            card->add(Sprite::frame("language/mydragon_heal"),
                      {.at = {card->width() / 2, card->height() - 15}, .anchor = {0.5f, 1}, .z = 1});
        TextStyle style{.size = 20, .bold = true, .color = black};
        Label* clock =
            plate->add(Label::create("", style), {.at = {plate->width() / 2, 4}, .anchor = {0.5f, 0}});
        countDown(
            clock, [war, dragon] { return war->secondsToCure(*dragon); }, Util::clockLeft);
    } else if (main && main->getTag() == dragon->getTag()) {
        card->add(fitted(text("dragonSelected"), {.size = 25, .bold = true}, 104), {.at = bottom});
    } else {
        addButton("selectDragon", [tag = dragon->getTag()] { Dragon::updateDVisible(tag); });
    }
}
