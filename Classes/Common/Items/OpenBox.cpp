#include "Classes/Common/Items/OpenBox.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Items/TreasureBoxPopup.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Item/Deals.h"
#include "Classes/Model/Item/ItemNo.h"
#include "Classes/Session/LoginManager.h"
#include "Classes/Session/Request.h"

#include <algorithm>

namespace {

struct Call {
    Ref<Item> box;
    std::function<void()> then;
};

void show(Popup* window, const Call& call) {
    if (!window) return;
    window->setOnClosed(call.then);
    window->show(windowHost());
    LoginManager::save({}, inBackground);
}

void unlock(const Call& call) {
    int no = call.box->getNo();
    if (!TreasureBox::hasKey(no)) return notice(no == ItemNo::darkBox ? "noKey2" : "noKey");
    show(TreasureBoxPopup::create(no == ItemNo::darkBox ? TreasureBox::Dark : TreasureBox::Secret,
                                  TreasureBox::unlock(no)),
         call);
}

void drawCapsule(const Call& call) {
    Ref<Item> capsule = deals::openCapsuleBox(*call.box);
    if (!capsule) return notice("systemError");
    showPrizes({{Reward::Item, capsule->getNo()}}, text("eggReceiveMsg", capsule->getName()), call.then);
    LoginManager::save({}, inBackground);
}

void drawCards(const Call& call) {
    Popup* window = nullptr;
    auto open = [&] {
        window = Screens::createWindow({"CardPackAnimation", call.box->getRate()});
        return window != nullptr;
    };
    if (deals::spend(*call.box, open)) show(window, call);
    else notice("systemError");
}

// --- presents -----------------------------------------------------------------------------------------

void unpack(const Call& call, const std::vector<Reward>& prizes, const std::string& code) {
    int no = call.box->getNo();
    show(GetPresentPopup::create(no, deals::openPresent(no, prizes, code), code), call);
}

// A code comes from the server. Until it is there, the present stays as it is.
void openPresent(const Call& call) {
    std::vector<Reward> prizes = PresentChoiceManager::choiecePresent(call.box->getNo());
    auto code = std::ranges::find(prizes, Reward::Code, &Reward::kind);
    if (code == prizes.end()) return unpack(call, prizes, "");
    request(windowHost(), "updateCardCode_V2.php", {{"dragonNo", std::to_string(code->no)}},
            [=](const Reply& reply) {
                std::string letters = reply.text("cardCode");
                if (letters.size() != 16) return notice("networkError2");
                for (size_t at : {12, 8, 4}) letters.insert(at, "-");
                unpack(call, prizes, letters);
            });
}

// Takes the main dragon to another game, where the player needs an account too.
void travel(const Call& call, Node* over) {
    constexpr int strongEnough = 20;
    Dragon* dragon = Dragon::getVisibleDragon();
    if (!dragon || dragon->getLevel() < strongEnough) return notice("transDragonMsg1");
    request(over, "account/check_linked.php", {}, [=](const Reply& reply) {
        if (!reply.has("result")) return notice("networkError2");
        if (reply.integer("result") != 1)
            return (void)ask(text("loginMent6"), [] { Screens::openWindow({"MerovanLoginPopup", 1}); });
        afterSave(over, [=, account = reply.integer("an")] {
            Popup* window = Screens::openWindow({"TransDragonPopup", account});
            if (window) window->setOnClosed(call.then);
        });
    });
}

}  // namespace

void openBox(Item* box, Node* over, std::function<void()> then) {
    int no = box->getNo();
    Call call{box, std::move(then)};
    if (no == 361) return travel(call, over);
    auto open = box->getStatus() == "CARD_PACK" ? drawCards
              : no == 92 || no == 173           ? unlock
              : no == 404                       ? drawCapsule
                                                : openPresent;
    afterSave(over, Reason::keep([open, call] { open(call); }));
}
