#include "Classes/Event/Event3thPopup.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Pay.h"
#include "Classes/Common/Screens.h"
#include "Classes/Event/Event3th.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Player/UserStatus.h"

#include <algorithm>
#include <array>

static const Window window{"Event3thPopup", [] { return Event3thPopup::create(); }};

// Side by side in the middle of a button.
static void addInRow(MenuItem* button, std::initializer_list<Node*> parts) {
    constexpr float gap = 2;
    float width = -gap;
    for (Node* part : parts) width += part->width() + gap;
    Point at = button->getContentSize().middle() - Point{width / 2, 0};
    for (Node* part : parts) {
        button->add(part, {.at = at, .anchor = {0, 0.5f}, .z = 1});
        at.x += part->width() + gap;
    }
}

bool Event3thPopup::init() {
    if (!setUp(PopupType::None)) return false;
    machine = add(Skeleton::create("slot/slot_machine.json", "slot/slot_machine.atlas"), {.at = {400, 243}});
    exit = addExit("common/exit_4", {0, 0});
    exit->getParent()->setPosition({795 - exit->width() / 2, 475 - exit->height() / 2});

    freeButton = MenuItemCustom::create("slot/btn_go", [this] { onClickGo(false); });
    auto pay = [this] {
        if (UserStatus::getCash() < anniversary::price) offerDiamonds({.tooPoor = "cardTradeErrorMsg1"});
        else onClickGo(true);
    };
    paidButton = MenuItemCustom::create("slot/btn_bg", pay);
    addInRow(paidButton, {Sprite::frame("slot/text_go"), Sprite::frame("slot/icon_dia"),
                          Label::create(std::to_string(anniversary::price), {.size = 32, .bold = true})});
    add(Menu::of(freeButton), {.at = {400, 140}, .z = 1});
    add(Menu::of(paidButton), {.at = {400, 140}, .z = 1});
    paidButton->setVisible(false);
    rest();
    return true;
}

void Event3thPopup::setLeavable(bool canLeave) {
    exit->setEnabled(canLeave);
    setBackKeyEnabled(canLeave);
}

void Event3thPopup::rest() {
    setLeavable(true);
    if (machine) machine->play(0, "wait", true);
    for (MenuItem* item : {freeButton, paidButton}) item->setEnabled(true);
}

// A spin that still waits for its answer comes first.
void Event3thPopup::onClickGo(bool isPaid) {
    for (MenuItem* item : {freeButton, paidButton}) item->setEnabled(false);
    if (machine) machine->play(0, "roll", false);
    auto answered = [this](const Exchange::End& end) {
        if (end.answer == Exchange::Done) onAnswer(end.reply);
        else if (end.answer == Exchange::Refused)
            noticeText(end.reply.text("msg", text("networkError4")), whileAlive(this, [this] { rest(); }));
        else rest();
    };
    Reason reason("event_3th");
    if (!anniversary::spin.resume(this, answered))
        anniversary::spin.begin(this, anniversary::offer(isPaid), answered);
}

void Event3thPopup::onAnswer(const Reply& reply) {
    constexpr std::array amounts{33333, 333333, 3333333, 33333333};
    int gold = reply.integer("gold");
    setLeavable(!anniversary::isOfServer(reply));  // nobody tells that again
    std::string amount = std::ranges::count(amounts, gold) ? Util::withCommas(UserStatus::gainOf(gold)) : "";
    double rolling = machine ? machine->duration("roll") : 0;
    double shown = machine && !amount.empty() ? machine->duration(std::to_string(gold)) : 0;
    once(rolling, [=, this] {
        if (machine && !amount.empty()) machine->play(0, std::to_string(gold), false);
    });
    once(rolling + shown + 0.01, [=, this, answer = Reply(reply)] { tellGold(amount, answer); });
}

void Event3thPopup::tellGold(const std::string& amount, const Reply& reply) {
    noticeText(text("event3thResult1", text("sleep_user_event_gold", amount)),
               whileAlive(this, [this, answer = Reply(reply)] { tellExtra(answer); }));
}

void Event3thPopup::tellExtra(const Reply& reply) {
    auto goOn = whileAlive(this, [this] {
        freeButton->setVisible(false);
        paidButton->setVisible(true);
        rest();
    });
    if (!anniversary::isOfServer(reply)) return noticeText(anniversary::extra(reply), goOn);
    Alert* message = Alert::create("", anniversary::extra(reply));
    auto close = [=]() mutable {
        message->hide();
        goOn();
    };
    message->setMenuItems(button("ok", [=] { ask(text("hoodItem"), close); }));
    message->show(windowHost());
}
