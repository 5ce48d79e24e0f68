#include "Classes/Common/Hub/FieldPopup.h"

#include "engine/ui/tableview.h"

bool FieldPopup::setUp(std::string_view title, Finds finds, std::string_view question, MenuItem* go) {
    constexpr float buttons = 58;
    if (!Popup::setUp(PopupType::ThickTitle, {432, 333}, {207, 58, 0})) return false;
    setTitleNode(Label::create(title, {.size = 22, .bold = true, .outline = 2, .outlineColor = night}));
    addButtons(go, cancelButton(this));

    Sprite* ground = Sprite::frame("language/dropitemlist_bg");
    add(ground, {.at = {width() / 2, height() - titleBar->height() - 2}, .anchor = {0.5f, 1}});
    auto fill = [find = finds.at](Node* cell, int index) {
        auto [picture, explain] = find(index);
        Sprite* box = Sprite::frame("worldmap/dropitem_bg");
        box->add(picture, {.at = box->getContentSize().middle()});
        Node* thing = explain ? Menu::of(MenuItemCustom::of(box, explain)) : static_cast<Node*>(box);
        cell->add(thing, {.at = cell->getContentSize().middle()});
    };
    ground->add(TableView::create({ground->width() - 10, ground->height() - 18},
                                  {.count = [count = finds.count] { return count; },
                                   .size = {65, 0},
                                   .cell = fill,
                                   .direction = Scroll::Horizontal}),
                {.at = {5, 0}});

    float free = ground->getPosition().y - ground->height() - buttons;
    add(Label::create(question,
                      {.size = 20, .color = black, .box = {370, free}, .vertical = VerticalAlign::Center}),
        {.at = {width() / 2, buttons + free / 2}});
    return true;
}
