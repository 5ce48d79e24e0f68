#include "Classes/Spirit/SpiritBench.h"

#include "Classes/Common/Follow.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/SkyStory.h"
#include "Classes/Spirit/SpiritPieces.h"

bool SpiritBench::init(std::string_view ground, std::string_view buttonKey, std::function<void()> act) {
    Sprite* back = Sprite::frame(ground);
    setContentSize(back->getContentSize());
    setAnchor({0.5f, 0.5f});
    add(back, {.at = getContentSize().middle()});
    chosen = add(Node::create(), {.z = 1});

    Sprite* purse =
        add(Sprite::frame("skypalace/box_devine_cost"), {.at = {0, height() + 5}, .anchor = {0, 0}});
    PictureLabel* coins =
        purse->add(PictureLabel::create("0", "fonts/shop_money.fnt"),
                   {.at = {purse->width() - 15, purse->height() / 2}, .anchor = {1, 0.5f}, .scale = 0.8f});
    follow(purse, [coins] { coins->setText(Util::withCommas(Item::getItemInfo(skyStory::coin))); });

    Sprite* box = add(Sprite::frame("skypalace/box_enhancost"), {.at = {width() / 2 - 60, 43}});
    price =
        box->add(Label::create("0", {.bold = true}), {.at = {133, box->height() / 2}, .anchor = {1, 0.5f}});
    button = ::button(buttonKey, std::move(act));
    add(Menu::of(button), {.at = {width() / 2 + 75, 43}});
    return true;
}

void SpiritBench::clear(int cost, bool isReady) {
    chosen->removeChildren();
    price->setText(Util::withCommas(cost));
    button->setEnabled(isReady);
    button->setColor(isReady ? ButtonColor::Style8 : ButtonColor::Cancel);
}

void SpiritBench::addCard(const std::optional<Spirit>& spirit, const char* emptyKey, Point at,
                          std::function<void()> tapped, bool isNext) {
    if (spirit) {
        chosen->add(Menu::of(MenuItemCustom::of(pieces::card(*spirit), std::move(tapped))), {.at = at});
        return;
    }
    Sprite* empty = chosen->add(Sprite::frame("skypalace/box_empty"), {.at = at});
    Point middle = empty->getContentSize().middle();
    empty->add(Label::create(text(emptyKey), {.size = 15, .bold = true, .box = {130, 0}}), {.at = middle});
    if (isNext)
        empty->add(Sprite::frame("skypalace/boxef_focus"), {.at = middle})
            ->run(forever(fadeIn(0.5), fadeOut(0.5)));
}
