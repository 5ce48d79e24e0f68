#include "Classes/Common/Pay.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Request.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Session/LoginManager.h"

#include <memory>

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

// --- deals ------------------------------------------------------------------------------------------------

static void askServer(Node* owner, std::shared_ptr<Deal> deal) {
    auto giveBack = [deal] {
        if (!deal->giveBack()) return notice("systemError");
        LoginManager::save();
    };
    auto answered = [=](const Reply& reply) {
        if (!deal->accept(reply)) giveBack();
    };
    auto again = whileAlive(owner, [=] { askServer(owner, deal); });
    auto failed = [=] { ask(text("networkError"), again, giveBack); };
    request(owner, deal->path, deal->params, answered, {.failed = failed, .says = false});
}

void deal(Node* owner, Deal what) {
    auto deal = std::make_shared<Deal>(std::move(what));
    afterSave(owner, [=] {
        if (!deal->take()) return notice("systemError");
        auto giveBack = [deal] { (void)deal->giveBack(); };
        afterSave(owner, [=] { askServer(owner, deal); }, {.failed = giveBack});
    });
}
