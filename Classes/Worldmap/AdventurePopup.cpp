#include "Classes/Worldmap/AdventurePopup.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Hub/Fields.h"
#include "Classes/Common/Hub/Travel.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Random.h"
#include "Classes/Model/Item/Item.h"
#include "engine/base/text.h"

#include <algorithm>

static const Window window{"AdventurePopup", [](int field) {
                               const Field* known = findField(field);
                               return AdventurePopup::create(known ? *known : fields.front());
                           }};

static Item::List findsOf(const Field& field) {
    Item::List items;
    for (int no : Random::getAllValues(field.finds))
        if (Item* item = Item::getItemByNo(no)) items.push_back(item);
    return items;
}

bool AdventurePopup::init(const Field& field) {
    constexpr float largest = 45;  // in its box
    std::string name = text(field.name);
    auto find = [items = findsOf(field)](int index) {
        Ref<Item> item = items[static_cast<size_t>(index)];
        auto explain = [item] { Alert::create(item->getName(), item->getComment())->show(windowHost()); };
        Sprite* picture = Sprite::frame("item/small/" + item->getPhotoUrl());
        picture->setScale(std::min(1.0f, largest / picture->width()));
        return Find{picture, explain};
    };
    auto go = button("explore", [this, &field](MenuItem* item) { explore(item, field); });
    return setUp(name + format(" Lv. %d", field.level), {static_cast<int>(findsOf(field).size()), find},
                 text("exploreAdventureField", name, name), go);
}

void AdventurePopup::explore(MenuItem* button, const Field& field) {
    button->setEnabled(false);
    ::explore({"FieldAdventure", field.type});
}
