#include "Classes/Common/Pay.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Model/Player/UserStatus.h"

void offerDiamonds(PayOptions options) {
    ask(text(options.tooPoor) + "\n" + text("moveToChargeCash"),
        [seconds = options.fade] { Screens::push("Cash", fade(seconds)); });
}

void askForGemShop(std::string_view question) {
    ask(question, [] { Screens::push("Cash"); });
}

void confirmPay(std::string_view question, int diamonds, std::function<void()> then, PayOptions options) {
    ask(question, [=, then = std::move(then)] {
        if (UserStatus::getCash() < diamonds) offerDiamonds(options);
        else then();
    });
}
