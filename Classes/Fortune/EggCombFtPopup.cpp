#include "Classes/Fortune/EggCombFtPopup.h"

#include "Classes/Common/Pictures/DragonPictures.h"
#include "Classes/Common/Pictures/ItemPictures.h"
#include "Classes/Common/Screens.h"
#include "Classes/Fortune/EggRecipes.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Item/Item.h"

#include <algorithm>

static const Window window{"EggCombFtPopup", [] { return EggCombFtPopup::create(); }};

bool EggCombFtPopup::init() {
    if (!setUp({"fortune/egg_combine",
                {300, 228},
                "fortune/basic_box",
                {{300, 304}, {162, 150}, {438, 150}},
                "eggCombine",
                5}))
        return false;
    table->add(Label::create(text("comboNoti"), {.size = 15, .bold = true, .align = Align::Left}),
               {.at = {20, 418}, .anchor = {0, 1}});
    return true;
}

// Of an egg that is in no recipe, one can be tried.
std::vector<SlotPopup::Thing> EggCombFtPopup::thingsFor(int) {
    std::vector<Thing> things;
    for (const Ref<Item>& egg : Item::getUserItem(ItemType::Egg)) {
        int no = egg->getNo();
        if (no < 0) continue;  // belongs to an element, not to a dragon
        int taken = static_cast<int>(std::ranges::count(chosen, no));
        bool fits = taken == 0 || taken < std::min(eggs::mostNeeded(no), egg->getCount());
        things.push_back(
            {no, egg->getCount() - taken, [egg] { return getItemSpriteWithBox(*egg, false); }, fits});
    }
    return things;
}

void EggCombFtPopup::choose(int slot, int no) {
    chosen[static_cast<size_t>(slot)] = no;
    lay(slot, Sprite::frame(getEggPicture(no)), eggs::nameOf(no));
    setReady(std::ranges::all_of(chosen, [](auto& egg) { return egg.has_value(); }));
}

void EggCombFtPopup::finish() {
    auto outcome = eggs::combine({*chosen[0], *chosen[1], *chosen[2]});
    if (!outcome) return showFailure();
    if (!outcome->egg) return showResult(Sprite::frame("language/egg_fail"), text("fail"));
    std::string name = eggs::nameOf(outcome->egg), words = text("noComboRandomEgg1", name);
    if (outcome->recipe) {
        auto& [first, second, third] = outcome->recipe->eggs;
        words = text("foundCombo1",
                     eggs::nameOf(first) + " + " + eggs::nameOf(second) + " + " + eggs::nameOf(third), name);
    }
    showResult(Sprite::frame(getEggPicture(outcome->egg)), words);
}
