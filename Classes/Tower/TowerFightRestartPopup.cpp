#include "Classes/Tower/TowerFightRestartPopup.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Follow.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Session/Exchange.h"

static const Window window{"TowerFightRestartPopup", [] {
                               return TowerFightRestartPopup::create(
                                   {}, [](const Reply&) {}, [] {});
                           }};

static constexpr int price = 3;

static const Exchange fight{"tower restart",
                            {.path = "tower/join_floor.php",
                             .judge =
                                 [](const Reply& reply) {
                                     bool isFought = reply.integer("rs") == 1 && reply["process"].size() > 0;
                                     return isFought ? Exchange::Done : Exchange::Refused;
                                 },
                             .isEntrance = true}};

bool TowerFightRestartPopup::init(Params toSend, OnFight toRestart, std::function<void()> end) {
    if (!setUp(PopupType::Plain, {480, 230})) return false;
    request = std::move(toSend);
    restart = std::move(toRestart);
    Sprite* box = add(Sprite::frame("shop/dia_box"), {.at = {width() - 10, height() - 10}, .anchor = {1, 1}});
    PictureLabel* diamonds =
        box->add(PictureLabel::create("0", "fonts/shop_money.fnt"),
                 {.at = {box->width() - 15, box->height() / 2}, .anchor = {1, 0.5f}, .scale = 0.8f});
    Label* words = add(Label::create("", {.size = 20, .color = black}), {.at = getContentSize().middle()});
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

void TowerFightRestartPopup::onClickOk() {
    if (UserStatus::getCash() < price) return Screens::push("Cash");
    Reason reason("탑 전투 재시작");
    fight.begin(this, {.price = {{Reward::Diamonds, 0, price}}, .form = request},
                [this](const Exchange::End& end) {
                    if (end.answer == Exchange::Refused)
                        return notice(end.reply.isReadable() ? "networkError2" : "networkError");
                    if (end.answer != Exchange::Done) return;
                    hide();
                    restart(end.reply);
                });
}
