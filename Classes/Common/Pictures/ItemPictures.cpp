#include "Classes/Common/Pictures/ItemPictures.h"

#include "Classes/Common/Pictures/DragonPictures.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/World/Catalogue.h"
#include "engine/base/text.h"
#include "engine/draw/label.h"

#include <algorithm>

Sprite* getItemSpriteMedium(const Item& item) { return Sprite::frame("item/medium/" + item.getPhotoUrl()); }

Sprite* getItemSpriteSmall(const Item& item) {
    Sprite* box = Sprite::frame("common/pop_item_box");
    box->setCascadeOpacity(true);
    // The best three gems of each kind share a picture.
    int no = item.getNo();
    for (int gem : {160, 163, 166})
        if (no > gem && no <= gem + 2) no = gem;
    sheets::load("item/medium.plist");  // the small ones lie on it too
    box->add(Sprite::frame(format("item/small/%d", no)),
             {.at = box->getContentSize().middle() + Point{1, 2}, .anchor = {0.5f, 0.5f}});
    return box;
}

// The box of bags and shops: a picture below a line of text.
static Sprite* itemBox() {
    Sprite* box = Sprite::frame("common/item_box");
    box->setCascadeOpacity(true);
    return box;
}

static const Point pictureOffset{0, -12};

static void addCaption(Sprite* box, const std::string& text, float size) {
    constexpr float room = 90;
    TextStyle style{.size = size, .bold = true, .color = black};
    // What is a little too long gets smaller letters; more takes two lines, clear of the field's edges.
    float part = room / std::max(room, Label::measure(text, style).width);
    style.size *= part >= 0.8f ? part : 0.9f;
    style.box = {room + 1, 50};
    style.vertical = VerticalAlign::Center;
    box->add(Label::create(text, style), {.at = {box->width() / 2, box->height() - 21}});
}

// Read anew only when something was written: a shop shows many foods.
static const std::string& elementOfMain() {
    static Kept<std::string, db::state> element([](std::string& into) {
        if (const Dragon* main = Dragon::getVisibleDragon()) into = main->getTypeStr();
        return true;
    });
    return *element;
}

Sprite* getItemSpriteWithBox(const Item& item, bool glow) {
    Sprite* box = itemBox();
    Point middle = box->getContentSize().middle();

    const std::string& type = item.getTypeStr();
    bool isFavourite = glow && !type.empty() && type == elementOfMain();
    if (isFavourite) box->add(Sprite::frame("shop/item_box_glow"), {.at = middle});

    bool isDragonEgg =
        type == "EGG" && item.getSellerType().empty() && item.getMoneyType().empty() && item.getNo() > 0;
    Sprite* picture = isDragonEgg ? Sprite::frame(getEggPicture(item.getNo())) : getItemSpriteMedium(item);
    box->add(picture, {.at = middle + pictureOffset, .scale = type == "I" ? 0.8f : 1});
    if (isFavourite) picture->run(forever(scaleTo(0.5, 1.1f), scaleTo(0.5, 1)));
    addCaption(box, item.getName(), 15);
    return box;
}

Sprite* getEventItemSpriteWithBox(const std::string& frame, int amount, int caption, bool covered) {
    Sprite* box = itemBox();
    if (!box) return nullptr;
    Point middle = box->getContentSize().middle();
    box->add(Sprite::frame(frame), {.at = middle + pictureOffset});
    Sprite* badge =
        box->add(Sprite::frame("common/item_number"), {.at = {box->width(), 8}, .anchor = {1, 0}});
    badge->setCascadeOpacity(true);
    badge->add(Label::create(format("+%d", amount), {.size = 23, .bold = true}),
               {.at = {badge->width() - 12, badge->height() / 2}, .anchor = {1, 0.5f}});
    addCaption(box, text("mine_amount", caption), 20);
    if (covered) {
        Size size{box->width() + 5, box->height()};
        auto* cover = box->add(NineSlice::frame("present/danpung_offbox", {8, 8, 8, 1}, size),
                               {.at = middle, .anchor = {0.5f, 0.5f}});
        cover->setCascadeOpacity(true);
    }
    return box;
}
