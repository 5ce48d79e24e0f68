#include "Classes/Worldmap/AdventurePopup.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Hub/Fields.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Random.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/UserStatus.h"
#include "engine/base/text.h"
#include "engine/ui/tableview.h"

static const Window window{"AdventurePopup", [](int field) {
                               const Field* known = findField(field);
                               return AdventurePopup::create(known ? *known : fields.front());
                           }};

bool AdventurePopup::init(const Field& field) {
    if (!setUp(PopupType::ThickTitle, {432, 333}, {207, 58, 0})) return false;
    std::string name = text(field.name);
    setTitleNode(Label::create(name + format(" Lv. %d", field.level),
                               {.size = 22, .bold = true, .outline = 2, .outlineColor = night}));

    Node* finds = addFinds(field.finds);
    MenuItem* go = button("explore", [this, &field](MenuItem* item) { explore(item, field); });
    MenuItem* stay = cancelButton(this);
    addButtons(go, stay);

    float free = finds->getPosition().y - finds->height() - 58;
    add(Label::create(text("exploreAdventureField", name, name),
                      {.size = 20, .color = black, .box = {370, free}, .vertical = VerticalAlign::Center}),
        {.at = {width() / 2, 58 + free / 2}});
    return true;
}

Node* AdventurePopup::addFinds(const char* table) {
    Sprite* ground = Sprite::frame("language/dropitemlist_bg");
    add(ground, {.at = {width() / 2, height() - titleBar->height() - 2}, .anchor = {0.5f, 1}});
    Item::List items;
    for (int no : Random::getAllValues(table))
        if (Item* item = Item::getItemByNo(no)) items.push_back(item);
    auto fill = [items](Node* cell, int index) {
        Ref<Item> item = items[static_cast<size_t>(index)];
        auto explain = [item] { Alert::create(item->getName(), item->getComment())->show(windowHost()); };
        MenuItem* picture = MenuItemCustom::of(item->getItemSpriteSmall(), explain);
        picture->setScale(0.78f);
        cell->add(Menu::of(picture), {.at = cell->getContentSize().middle()});
    };
    ground->add(TableView::create({ground->width() - 10, ground->height() - 18},
                                  {.count = [count = static_cast<int>(items.size())] { return count; },
                                   .size = {65, 0},
                                   .cell = fill,
                                   .direction = Scroll::Horizontal}),
                {.at = {5, 0}});
    return ground;
}

void AdventurePopup::explore(MenuItem* button, const Field& field) {
    if (!Screens::has("Adventure")) {
        notice("notBuiltYet");
        return;
    }
    button->setEnabled(false);
    UserStatus::getInstance()->setHealth(-1);
    UserStatus::getInstance()->setAdventure(true);
    Screens::open({"Adventure", field.type}, fade(0.3));
}
