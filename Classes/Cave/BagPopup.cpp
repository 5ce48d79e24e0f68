#include "Classes/Cave/BagPopup.h"

#include "Classes/Cave/HatchingEgg.h"
#include "Classes/Common/Alert.h"
#include "Classes/Common/Follow.h"
#include "Classes/Common/Items/ItemPopup.h"
#include "Classes/Common/NewMark.h"
#include "Classes/Common/Pictures/ItemPictures.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Session/DataManager.h"
#include "engine/base/text.h"

static const Window window{"BagPopup", [] { return BagPopup::create(); }};

bool BagPopup::init() {
    if (!setUp(2, 177)) return false;
    struct Page {
        const char *picture, *newKey;
    };
    constexpr Page pages[] = {{"common/top_food", ""},           {"common/top_gem", "showNewGem"},
                              {"common/top_item", "showNewAcc"}, {"common/top_egg", "showNewEgg"},
                              {"common/top_etc", "showNewEtc"},  {"common/top_code", "showNewCode"}};
    std::vector<Tab> tabs;
    for (auto [picture, newKey] : pages) tabs.push_back(Tab::framed("common/top", picture, newKey));
    if (!GameManager::getInstance()->itemToCode) tabs.pop_back();
    auto change = [this](int tab) { changeBag(static_cast<Kind>(tab)); };
    add(TabGroup::create(std::move(tabs), 65, change), {.at = tabsAt(), .z = 1})->choose(Food);
    follow(this, [this] { refresh(); });
    return true;
}

void BagPopup::changeBag(Kind to) {
    kind = to;
    items.clear();
    if (kind == Code) requestCodes();
    refresh();
    list->toStart();
}

// What was used is gone from the list, which stays where it is.
void BagPopup::refresh() {
    if (kind != Code) items = Item::getUserItem(static_cast<ItemType>(kind));
    reload();
}

void BagPopup::requestCodes() {
    auto show = [this](const Reply& reply) {
        if (kind != Code || reply.integer("rs") != 1) return;
        items.clear();
        for (Reply code : reply["list"]) {
            int no = code.integer("itemNo");
            Ref<Item> item = no > 0 ? Item::getEggByNo(no) : Item::getItemByNo(no);
            if (!item) continue;
            item->setTypeStr("EGG");
            item->setItemCode(code.text("itemCode"));
            item->setCount(code.integer("count"));
            items.push_back(item);
        }
        refresh();
    };
    DataManager::requestItemCodeList(this, show, [this] {
        if (kind == Code) reload("networkError");
    });
}

// --- one thing --------------------------------------------------------------------------------------------

static std::string newKeyOf(const Item& item) {
    constexpr std::pair<std::string_view, char> letters[] = {
        {"G", 'g'}, {"I", 'a'}, {"EGG", 'd'}, {"ETC", 'e'}};
    char letter = 'f';
    for (auto [type, mark] : letters)
        if (item.getTypeStr() == type) letter = mark;
    return format("%c%d", letter, item.getNo());
}

Node* BagPopup::thing(int index) {
    const Item& item = *items[index];
    MenuItem* box = MenuItemCustom::of(getItemSpriteWithBox(item, false),
                                       [=, this](MenuItem* button) { openItem(button, index); });
    bool isAccessory = kind == Accessory;
    box->add(countPlate(isAccessory ? format("+%d%%", item.getRate()) : format("x%d", item.getCount())),
             {.at = {box->width() - 4, 8}, .anchor = {1, 0}});
    if (isAccessory)
        box->add(Label::create(Item::getEnchantment(item.getTag()),
                               {.size = 17, .bold = true, .color = {205, 45, 45}}),
                 {.at = box->getContentSize().middle() + Point{0, 30}});
    if (item.isWorn()) {
        box->add(shadeOf("common/item_box"), {.at = box->getContentSize().middle()});
        box->add(Sprite::frame("language/used"), {.at = box->getContentSize().middle() - Point{0, 10}});
    }
    addNewMark(box, newKeyOf(item), box->getContentSize().middle() + Point{-50, 35});
    return box;
}

// A capsule makes another figure of it.
static std::pair<int, int> mainDragon() {
    Dragon* dragon = Dragon::getVisibleDragon();
    return dragon ? std::pair(dragon->getTag(), dragon->getCapsule()) : std::pair(0, 0);
}

void BagPopup::openItem(MenuItem* button, int index) {
    Ref<Item> item = items[index];
    clearNewMark(button, newKeyOf(*item));
    auto then = [this, before = mainDragon(), item] {
        if (mainDragon() == before) return;
        bool hatches = item->getTypeStr() == "EGG";
        Node* cave = getParent();
        showInCave(hatches);
        constexpr double firstLook = 2;
        if (hatches && before.first)  // it takes the place of another one
            cave->once(HatchingEgg::seconds + firstLook,
                       [] { noticeText(text("hatchedLeads", Dragon::getVisibleDragon()->getName())); });
    };
    ItemPopup::create(item, this, then, "동굴 가방", item->getTag())->show(this);
}

void BagPopup::showInCave(bool hatches) {
    Node* flash = getParent()->add(ColorLayer::create(white), {.z = Popup::z + 1});
    flash->run(sequence(wait(0.7), fadeTo(0.7, 0), removeSelf()));
    if (hatches) flash->add(HatchingEgg::create(*Dragon::getVisibleDragon()), {.at = {420, 220}});
    hide();
}
