#include "Classes/War/WarCurePopup.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Countdown.h"
#include "Classes/Common/Pay.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/WarRequest.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Model/World/WarManager.h"
#include "Classes/Session/LoginManager.h"

static const Window window{"WarCurePopup", [] { return WarCurePopup::create(Dragon::getVisibleDragon()); }};

bool WarCurePopup::init(Ref<Dragon> toCure) {
    if (!toCure || !setUp(PopupType::Plain, {520, 230})) return false;
    dragon = std::move(toCure);
    const WarManager* war = WarManager::getInstance();
    Label* clock = Label::create("", {.size = 40, .color = black});
    Label* price = Label::create("", {.size = 30, .color = red});
    constexpr Point topMiddle{0.5f, 1};
    add(fitted(text("cureNow"), {.color = black}, 480),
        {.at = {width() / 2, height() - 30}, .anchor = topMiddle});
    add(clock, {.at = {width() / 2, height() - 65}, .anchor = topMiddle});
    add(price, {.at = {width() / 2, height() - 120}, .anchor = topMiddle});
    auto write = [=, this](int64_t left) {
        price->setText(text("cureNowDiamondCost", war->priceOfCure(*dragon)));
        return Util::clockLeft(left);
    };
    countDown(
        clock, [=, this] { return war->secondsToCure(*dragon); }, write, [this] { hide(); });
    addButtons(button("ok", [this] { cure(); }), cancelButton(this));
    return true;
}

void WarCurePopup::cure() {
    int price = WarManager::getInstance()->priceOfCure(*dragon);
    if (UserStatus::getCash() < price) return offerDiamonds();
    if (!WarManager::cureDragon(dragon->getTag(), price)) return notice("systemError");
    updateUserWarProgress(windowHost());
    LoginManager::save({}, inBackground);
    hide();
}
