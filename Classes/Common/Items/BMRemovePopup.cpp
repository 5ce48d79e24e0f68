#include "Classes/Common/Items/BMRemovePopup.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Item/ItemNo.h"

#include <algorithm>

static const Window window{"BMRemovePopup", [] { return BMRemovePopup::create(windowHost(), "R", [] {}); }};

bool BMRemovePopup::init(Node* over, std::string_view spell, std::function<void()> then) {
    struct Spell {
        std::string_view name;
        const char *picture, *text;
    };
    constexpr Spell spells[] = {{"O", "common/darkspell_2", "darkspell_o"},
                                {"Y", "common/darkspell_3", "darkspell_y"},
                                {"G", "common/darkspell_4", "darkspell_g"},
                                {"B", "common/darkspell_5", "darkspell_b"},
                                {"R", "common/darkspell_1", "darkspell_r"}};
    if (!setUp(PopupType::Plain, {500, 330})) return false;
    auto found = std::ranges::find(spells, spell, &Spell::name);
    const Spell& kind = found == std::end(spells) ? spells[4] : *found;

    constexpr float room = 200;  // for the words
    Sprite* picture = Sprite::frame(kind.picture);
    Size size{room + picture->width() + 100, picture->height() + 80};
    Node* box = add(NineSlice::frame("skypalace/sky_magic_pop_1", {12, 17, 2, 2}, size), {.at = {250, 250}});
    box->add(picture, {.at = size.middle() - Point{room / 2 + 5, 0}});
    box->add(Label::create(text(kind.text), {.size = 18, .color = black, .box = {room, 0}}),
             {.at = size.middle() + Point{picture->width() / 2 + 5, 0}});
    add(Label::create(text("useGhostWater"), {.size = 18, .color = {0, 0, 255}, .box = {460, 0}}),
        {.at = {250, 165}});

    Item* water = Item::getMyTowerItem(ItemNo::ghostWater);
    Sprite* bar = add(Sprite::frame("tower/sky_right_waterback"), {.at = {250, 105}});
    bar->add(Sprite::frame("tower/sky_right_water"), {.at = {25, bar->height() / 2}});
    bar->add(Label::create(std::to_string(water ? water->getCount() : 0),
                           {.size = 25, .bold = true, .color = yellow}),
             {.at = {80, bar->height() / 2}});

    auto wash = [this, then = whileAlive(over, std::move(then))]() mutable {
        if (!Item::getMyTowerItem(ItemNo::ghostWater)) return notice("notEnoughGhostWater");
        hide();
        then();
    };
    addButtons(button("ok", wash), cancelButton(this));
    return true;
}
