#include "Classes/Common/Items/AscendDragonPopup.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Pictures/DragonPictures.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Model/Dragon/Ascension.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Dragon/Spirit.h"
#include "Classes/Model/Player/Honor.h"
#include "engine/base/text.h"

static const Window window{"AscendDragonPopup", [] {
                               AscendDragonPopup* question = AscendDragonPopup::create();
                               question->initWithDragon(windowHost(), [] {});
                               return question;
                           }};

bool AscendDragonPopup::init() { return setUp(PopupType::Plain, {500, 350}); }

void AscendDragonPopup::initWithDragon(Node* over, std::function<void()> then) {
    Dragon* dragon = Dragon::getVisibleDragon();
    add(getThumbnailSprite(*dragon), {.at = {250, 290}});
    add(fitted(text("ascendDragon", dragon->getName(), dragon->getLevel()),
               {.size = 23, .bold = true, .color = black}, 470),
        {.at = {250, 220}});

    struct Value {
        const char* name;
        Color color;
        int amount;
    };
    float x = 70;
    for (const Value& value : {Value{"hp", {205, 45, 45}, dragon->getHp()},
                               {"atk", {0, 120, 0}, dragon->getAtt()},
                               {"def", {0, 0, 255}, dragon->getDef()}}) {
        add(Sprite::frame(format("common/lv_%s", value.name)), {.at = {x, 175}});
        add(Label::create(std::to_string(value.amount), {.size = 20, .bold = true, .color = value.color}),
            {.at = {x + 76, 175}});
        x += 160;
    }
    add(Label::create(text("agreeDragonPut", Ascension::diamondsFor(dragon->getLevel())),
                      {.size = 20, .color = black, .box = {470, 0}}),
        {.at = {250, 135}});
    bool hasSpirit = Spirit::getSpiritAtTaggedDragon(dragon->getTag()).has_value();
    add(Label::create(text(hasSpirit ? "dragonPutWarningSpirit" : "dragonPutWarning"),
                      {.size = 20, .color = red, .box = {470, 0}}),
        {.at = {250, 95}});

    auto accept = whileAlive(over, [this, over, then = std::move(then)] {
        hide();
        AscendDragonPopup* reward = create();
        if (reward->initReward(over, then)) reward->show(over);
        else notice("systemError");
    });
    addButtons(button("ok", accept), cancelButton(this));
}

bool AscendDragonPopup::initReward(Node* over, std::function<void()> then) {
    constexpr int honor = 25;
    auto ascension = Ascension::carryOut();
    if (!ascension) return false;
    setContentSize({470, 300});
    add(Label::create(text("cashName6"), {.size = 22, .bold = true, .color = black}), {.at = {235, 270}});
    Sprite* diamond = add(Sprite::frame("shop/icon_dia3"), {.at = {235, 210}});
    diamond->run(
        sequence(moveBy(0.2, {0, -15}), moveBy(0.2, {0, 15}), moveBy(0.15, {0, -10}), moveBy(0.15, {0, 10})));
    diamond->add(
        Label::create(format("x%d", ascension->diamonds), {.size = 20, .bold = true, .color = black}),
        {.at = {diamond->width() / 2 + 50, 30}});
    add(Label::create(text("dragonAscendRewardMsg", ascension->diamonds, ascension->name),
                      {.size = 21, .color = black, .box = {440, 0}}),
        {.at = {235, 110}});
    auto close = [this, then = whileAlive(over, std::move(then))]() mutable {
        hide();
        then();
        Honor::earn(honor);
    };
    addButtons(button("ok", close));
    return true;
}
