#include "Classes/Common/Items/UsingAccPopup.h"

#include "Classes/Common/Alert.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Item/ItemUse.h"

bool UsingAccPopup::init(int accessoryTag, Node* over, std::function<void()> then) {
    Ref<Item> accessory = Item::getMyAccItem(accessoryTag);
    Ref<Dragon> dragon = Dragon::getVisibleDragon(), wearer = Dragon::getUsingAccDragon(accessoryTag);
    if (!accessory || !dragon || !setUp(PopupType::Plain, {620, 220})) return false;

    bool isOn = wearer && wearer->getTag() == dragon->getTag();
    const std::string &name = accessory->getName(), &who = dragon->getName(), effect = effectOf(*accessory);
    std::string message =
        isOn     ? text("usingAccMsg1", name, who, effect)
        : wearer ? text("usingAccMsg2", wearer->getLevel(), wearer->getName(), name, name, who, effect)
                 : text("usingAccMsg3", name, who, effect);
    add(Label::create(message, {.size = 20, .color = black, .box = {580, 0}}), {.at = {310, 135}});

    auto change = [=, this, then = whileAlive(over, std::move(then))]() mutable {
        hide();
        if (isOn ? takeOffAccessory(*dragon) : wearAccessory(accessoryTag)) then();
        else notice("systemError");
    };
    addButtons(button(isOn ? "remove" : "ok", change), cancelButton(this));
    return true;
}
