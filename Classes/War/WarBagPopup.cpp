#include "Classes/War/WarBagPopup.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Follow.h"
#include "Classes/Common/Items/ItemPopup.h"
#include "Classes/Common/Pictures/ItemPictures.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/WarRequest.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/War/WarItems.h"
#include "engine/base/text.h"

static const Window window{"WarBagPopup", [] { return WarBagPopup::create(true, [](const auto&) {}); }};

bool WarBagPopup::init(bool atHome, Placing then) {
    if (!setUp(2, 177)) return false;
    isAtHome = atHome, placing = std::move(then);
    addCaption("warBag");
    follow(this, [this] { changeBag(); });
    return true;
}

void WarBagPopup::changeBag() {
    items = WarItems::getOwned();
    reload();
}

Node* WarBagPopup::thing(int index) {
    Ref<Item> item = items[static_cast<size_t>(index)];
    MenuItem* box =
        MenuItemCustom::of(getItemSpriteWithBox(*item, false), [this, item] { itemUsePopup(item); });
    box->add(countPlate(format("x%d", item->getCount())), {.at = {box->width() - 4, 8}, .anchor = {1, 0}});
    return box;
}

void WarBagPopup::itemUsePopup(Item* item) {
    if (const char* refusal = WarItems::refusal(*item, isAtHome))
        return noticeText(text(refusal, item->getName()));
    item->setFlagItemInUse(WarItems::replaces(*item));
    ItemPopup::create(
        item, this, [this] { updateUserWarData(this); }, "전쟁 가방")
        ->show(this);
}

void WarBagPopup::place(Item* item) {
    setOnClosed([placing = placing, item = Ref(item)] { placing(item); });
    hide();
}
