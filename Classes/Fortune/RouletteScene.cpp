#include "Classes/Fortune/RouletteScene.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Pictures/ItemPictures.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Fortune/Reel.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/UserStatus.h"
#include "engine/base/text.h"
#include "engine/draw/clip.h"

#include <algorithm>
#include <utility>

static const Window window{"RouletteScene", [] { return RouletteScene::create(); }};

static constexpr Point machine{275, 210};

bool RouletteScene::init() {
    if (!setUp(6)) return false;
    add(goldBox(), {.at = {width() - 158, height() - 28}});
    addMachine();
    addBet();
    return true;
}

void RouletteScene::addMachine() {
    add(Sprite::frame("fortune/slot_2"), {.at = machine});
    Sprite* front = Sprite::frame("fortune/slot_1");
    ClipNode* view = add(ClipNode::create({front->width(), front->height() - 30}),
                         {.at = machine, .anchor = {0.5f, 0.5f}});
    for (size_t i = 0; i < reels.size(); ++i)
        reels[i] =
            view->add(Reel::create(slots::strip(static_cast<int>(i)), i != 1),
                      {.at = view->getContentSize().middle() + Point{150 * static_cast<float>(i) - 160, 8}});
    add(front, {.at = machine});
    lights = {add(Sprite::frame("fortune/slot_light1"), {.at = machine + Point{-13, 22}}),
              add(Sprite::frame("fortune/slot_light2"), {.at = machine + Point{-13, 22}})};
    levers = {
        add(Sprite::frame("fortune/slot_handle_up"), {.at = machine + Point{257, 53}, .anchor = {0.5f, 0}}),
        add(Sprite::frame("fortune/slot_handle_down"),
            {.at = machine + Point{261, -50}, .anchor = {0.5f, 1}})};
    lights[1]->setVisible(false);
    levers[1]->setVisible(false);
}

void RouletteScene::addBet() {
    Point middle = machine + Point{385, -20};
    add(Sprite::frame("fortune/slot_bet_bg"), {.at = middle});
    betLabel = add(Label::create("", {.size = 35, .bold = true}), {.at = middle + Point{0, 80}});
    priceLabel = add(Label::create("", {.size = 26, .bold = true}),
                     {.at = middle + Point{66, 18}, .anchor = {1, 0.5f}});
    Sprite* plus = Sprite::frame("fortune/bt_slot");
    plus->setFlip(true, false);
    Menu* menu = add(Menu::of(), {.at = {0, 0}});
    startButton = menu->add(MenuItemCustom::create("fortune/slot_bt_start"), {.at = middle - Point{0, 69}});
    less = menu->add(MenuItemCustom::create("fortune/bt_slot", [this] { changeBet(-1); }),
                     {.at = betLabel->getPosition() - Point{73, 0}});
    more = menu->add(MenuItemCustom::of(plus, [this] { changeBet(1); }),
                     {.at = betLabel->getPosition() + Point{73, 0}});
    startButton->setOnTap([this] { onClickStartMachine(); });
    menu->add(MenuItem::area({70, 150}, [this] { startButton->fire(); }), {.at = machine + Point{257, 122}});
    changeBet(0);
}

void RouletteScene::changeBet(int by) {
    bet = std::clamp(bet + by, 1, slots::highestBet);
    betLabel->setText(format("x %d", bet));
    priceLabel->setText(Util::withCommas(bet * slots::pricePerBet));
}

// --- the game ---------------------------------------------------------------------------------------------

void RouletteScene::setButton(const char* frame, void (RouletteScene::*onTap)()) {
    startButton->setPicture(Sprite::frame(frame));
    startButton->setOnTap([this, onTap] { (this->*onTap)(); });
    startButton->setEnabled(true);
    startButton->run(sequence(scaleTo(0.1, 1.1f), scaleTo(0.07, 0.95f), scaleTo(0.05, 1)));
}

void RouletteScene::onClickStartMachine() {
    if (UserStatus::getMoney() < bet * slots::pricePerBet) return notice("notEnoughGold");
    auto played = slots::play(bet);
    if (!played) return notice("systemError");
    result = *played;
    if (prize) std::exchange(prize, nullptr)->remove();
    for (MenuItem* button : {less, more, startButton, closeButton.get()}) button->setEnabled(false);
    pullLever();
    blinkLights(true);
    constexpr float speeds[] = {20, 13, 26};
    for (size_t i = 0; i < reels.size(); ++i) reels[i]->spin(speeds[i]);
    once(0.75, [this] { setButton("fortune/slot_bt_stop", &RouletteScene::onClickStopMachine); });
}

void RouletteScene::onClickStopMachine() {
    startButton->setEnabled(false);
    constexpr double seconds[] = {1.4, 1.6, 1.2};
    turning = static_cast<int>(reels.size());
    for (size_t i = 0; i < reels.size(); ++i)
        reels[i]->stop(seconds[i], result[i], [this] { onReelStopped(); });
}

void RouletteScene::onReelStopped() {
    if (--turning) return;
    blinkLights(false);
    once(0.4, [this] { showResult(); });
}

void RouletteScene::showResult() {
    setButton("fortune/slot_bt_start", &RouletteScene::onClickStartMachine);
    for (MenuItem* button : {less, more, closeButton.get()}) button->setEnabled(true);
    if (!slots::isWon(result)) return;
    const Item* item = Item::getItemByNo(result[0]);
    prize = add(Sprite::frame("fortune/slot_success_black"), {.at = machine + Point{-12, 5}});
    float middle = prize->height() / 2;
    prize->add(getItemSpriteMedium(*item), {.at = {64, middle}});
    prize->add(
        Label::create(text("contItemReceived", item->getName(), bet), {.bold = true, .align = Align::Left}),
        {.at = {135, middle}, .anchor = {0, 0.5f}});
}

// --- how it moves -----------------------------------------------------------------------------------------

void RouletteScene::pullLever() {
    levers[0]->run(sequence(::hide(), wait(0.5), ::show()));
    levers[1]->run(sequence(::show(), wait(0.5), ::hide()));
}

void RouletteScene::blinkLights(bool on) {
    for (Sprite* light : lights) light->stopActions();
    lights[0]->setVisible(true);
    lights[1]->setVisible(false);
    if (!on) return;
    lights[0]->run(forever(::hide(), wait(0.02), ::show(), wait(0.02)));
    lights[1]->run(forever(::show(), wait(0.02), ::hide(), wait(0.02)));
}
