#include "Classes/Tower/TowerFightRestartPopup.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Follow.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Session/LoginManager.h"
#include "Classes/Tower/TowerManager.h"

static const Window window{"TowerFightRestartPopup",
                           [] { return TowerFightRestartPopup::create([] {}, [] {}); }};

static constexpr int price = 3;
static constexpr auto reason = "탑 전투 재시작";

bool TowerFightRestartPopup::init(std::function<void()> toRestart, std::function<void()> end) {
    if (!setUp(PopupType::Plain, {480, 250})) return false;
    restart = std::move(toRestart);
    Sprite* box = add(Sprite::frame("shop/dia_box"), {.at = {width() - 16, height() - 16}, .anchor = {1, 1}});
    PictureLabel* diamonds =
        box->add(PictureLabel::create("0", "fonts/shop_money.fnt"),
                 {.at = {box->width() - 15, box->height() / 2}, .anchor = {1, 0.5f}, .scale = 0.8f});
    Label* words =
        add(Label::create("", {.size = 20, .color = black}), {.at = {width() / 2, height() / 2 + 5}});
    follow(this, [=] {
        int left = UserStatus::getCash();
        diamonds->setText(Util::withCommas(left));
        words->setText(text(left < price ? "restartFightNoDia" : "restartFight"));
    });
    addButtons(button("ok", [this] { onClickOk(); }), button(
                                                          "cancel",
                                                          [this, end = std::move(end)] {
                                                              hide();
                                                              end();
                                                          },
                                                          ButtonColor::Cancel));
    return true;
}

// Until the diamonds are paid the offer stays open.
void TowerFightRestartPopup::onClickOk() {
    if (UserStatus::getCash() < price) return Screens::push("Cash");
    afterSave(this, [this] {
        if (!UserStatus::updateCash(-price, reason)) return notice("systemError");
        TowerManager::getInstance()->hasRestarted = true;
        LoginManager::save();
        hide();
        restart();
    });
}

void TowerFightRestartPopup::payBack() {
    if (!UserStatus::updateCash(price, reason)) return notice("systemError");
    TowerManager::getInstance()->hasRestarted = false;
    LoginManager::save();
}
