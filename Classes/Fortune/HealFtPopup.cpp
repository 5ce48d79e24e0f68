#include "Classes/Fortune/HealFtPopup.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Countdown.h"
#include "Classes/Common/Follow.h"
#include "Classes/Common/Pictures/DragonPictures.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Fortune/Cure.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Player/UserStatus.h"
#include "engine/base/clock.h"

static const Window window{"HealFtPopup", [] { return HealFtPopup::create(); }};

bool HealFtPopup::init() {
    if (!setUp(6)) return false;
    setContentSize({600, 428});
    add(goldBox(), {.at = {width() - 158, height() - 28}});
    add(fitted(text("cureHelp"), {.size = 18, .bold = true}, 290),
        {.at = {20, height() - 28}, .anchor = {0, 0.5f}});
    list = add(GridTable::create(
                   {width(), 372},
                   {.count = [this] { return static_cast<int>(dragons.size()); },
                    .columns = 4,
                    .step = {142, 180},
                    .thing = [this](int index) { return bedOf(*dragons[static_cast<size_t>(index)]); }}),
               {.at = {0, 5}});
    Dragon::updateCured();
    follow(this, [this] {
        dragons = Dragon::getMyDragons();
        list->reload();
    });
    if (dragons.empty()) add(emptyList("noDragon", white), {.at = {width() / 2, 200}});
    return true;
}

Node* HealFtPopup::bedOf(const Dragon& dragon) {
    Node* bed = Sprite::frame("fortune/heal_dragon_bg");
    float middle = bed->width() / 2;
    constexpr float letters = 24;
    bed->add(getThumbnailSprite(dragon), {.at = {middle, 98}});
    if (!dragon.getStun()) {
        bed->add(fitted(text("cureMsg"), {.size = letters, .bold = true, .outline = 2}, bed->width() - 24),
                 {.at = {middle, 24}});
    } else if (dragon.getCure()) {
        bed->add(Sprite::frame("language/heal_dragon_heal"), {.at = bed->getContentSize().middle()});
        countDown(
            bed->add(Label::create("", {.size = letters, .color = black}), {.at = {middle, 24}}),
            [end = cure::endOf(dragon)] { return end - Clock::seconds(); },
            [](int64_t left) { return Util::clockLeft(left).substr(1); },  // never ten hours
            Dragon::updateCured);
    } else {
        bed->add(Sprite::frame("fortune/heal_icon_Injury"), {.at = {26, 134}});
        MenuItem* heal = button(
            "cureStart", [this, tag = dragon.getTag()] { onClickCureBtn(tag); }, ButtonColor::Style5);
        heal->setContentSize({121, 38});
        bed->add(Menu::of(heal), {.at = {middle, 21}});
    }
    return bed;
}

void HealFtPopup::onClickCureBtn(int dragonTag) {
    if (UserStatus::getMoney() < cure::price) notice("notEnoughGold");
    else if (!cure::begin(dragonTag)) notice("systemError");
}
