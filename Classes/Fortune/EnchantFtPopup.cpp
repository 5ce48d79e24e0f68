#include "Classes/Fortune/EnchantFtPopup.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Pictures/ItemPictures.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Fortune/Enchanting.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Player/UserStatus.h"

static const Window window{"EnchantFtPopup", [] { return EnchantFtPopup::create(); }};

enum Slots { Improved, Material, Result };
static constexpr Point noteAt{300, 133};

bool EnchantFtPopup::init() {
    if (!setUp({"fortune/enchant_box",
                {300, 275},
                "fortune/basic_box",
                {{104, 275}, {321, 275}, {512, 275}},
                "enchantItem1",
                5}))
        return false;
    setSlotEnabled(Material, false);
    setSlotEnabled(Result, false);
    add(goldBox(), {.at = {442, 400}});
    note = table->add(Label::create(text("putGemOnLeft"), {.bold = true}), {.at = noteAt});
    return true;
}

std::vector<SlotPopup::Thing> EnchantFtPopup::thingsFor(int slot) {
    std::vector<Thing> things;
    for (const Ref<Item>& item :
         slot == Improved ? enchanting::improvable() : enchanting::materialsFor(*thing)) {
        bool isLaid = slot == Material && item->getNo() == thing->getNo();
        int left = item->getCount() - isLaid;
        things.push_back(
            {item->getNo(), left, [item] { return getItemSpriteWithBox(*item, false); }, left > 0});
    }
    return things;
}

std::string EnchantFtPopup::nothingFor(int slot) const {
    return slot == Material ? text("enchantNeeds", enchanting::materialNames(*thing))
                            : SlotPopup::nothingFor(slot);
}

void EnchantFtPopup::put(int slot, const Item& item) {
    Sprite* picture = getItemSpriteMedium(item);
    if (slot == Result)
        picture->run(forever(scaleTo(0.2, 1.1f), scaleTo(0.14, 0.95f), scaleTo(0.1, 1.06f),
                             scaleTo(0.14, 0.95f), scaleTo(0.1, 1.06f), scaleTo(0.1, 1), wait(0.5)));
    picture->add(fitted(item.getName(), {.bold = true}, 136), {.at = {picture->width() / 2, -40}});
    lay(slot, picture);
}

void EnchantFtPopup::choose(int slot, int no) {
    Ref<Item> item = Item::getItemByNo(no);
    if (!item) return;
    put(slot, *item);
    if (slot == Improved) {
        thing = item;
        material = nullptr;
        lay(Material, nullptr);
    } else {
        material = item;
    }
    lay(Result, nullptr);
    setSlotEnabled(Material, true);
    setReady(material);
    showPrice();
    // What becomes of a gem is seen only when it hasn't broken.
    if (!material || enchanting::chanceOf(*thing, no) < 100) return;
    if (const Item* result = Item::getItemByNo(enchanting::resultOf(*thing, no))) put(Result, *result);
}

void EnchantFtPopup::showPrice() {
    note->remove();
    note = table->add(Sprite::frame("fortune/enchant_gold"), {.at = noteAt});
    float middle = note->height() / 2;
    note->add(Label::create(Util::withCommas(enchanting::priceOf(*thing)), {.size = 26, .bold = true}),
              {.at = {184, middle}, .anchor = {1, 0.5f}});
    note->add(Label::create(material ? text("sucProb1", enchanting::chanceOf(*thing, material->getNo()))
                                     : text("sucProb2"),
                            {.bold = true}),
              {.at = {223, middle}, .anchor = {0, 0.5f}});
}

bool EnchantFtPopup::begin() {
    if (UserStatus::getMoney() >= enchanting::priceOf(*thing)) return true;
    notice("notEnoughGold2");
    return false;
}

void EnchantFtPopup::finish() {
    auto outcome = enchanting::enchant(*thing, material->getNo());
    if (!outcome) return showFailure();
    const Item* gain = outcome->gain;
    if (!gain) return showResult(Sprite::frame("fortune/enchant_fail"), text("upgradeFailed"));
    showResult(getItemSpriteMedium(*gain),
               text(outcome->isBetter ? "upgradeSucceded" : "upgradeFailedRewarded", gain->getName()));
}
