#include "Classes/Event/Event3thPopup.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Pay.h"
#include "Classes/Common/Screens.h"
#include "Classes/Event/Event3th.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Item/Deals.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/ScenarioManager.h"
#include "Classes/Model/Player/UserStatus.h"
#include "engine/base/text.h"

#include <algorithm>
#include <array>

static const Window window{"Event3thPopup", [] { return Event3thPopup::create(); }};

static constexpr int price = 10;

bool Event3thPopup::init() {
    if (!setUp(PopupType::None)) return false;
    machine = add(Skeleton::create("slot/slot_machine.json", "slot/slot_machine.atlas"), {.at = {400, 243}});
    exit = addExit("common/exit_4", {0, 0});
    exit->getParent()->setPosition({795 - exit->width() / 2, 475 - exit->height() / 2});

    freeButton = MenuItemCustom::create("slot/btn_go", [this] { onClickGo(false); });
    auto pay = [this] {
        if (UserStatus::getCash() < price) offerDiamonds({.tooPoor = "cardTradeErrorMsg1"});
        else onClickGo(true);
    };
    paidButton = MenuItemCustom::create("slot/btn_bg", pay);
    Point middle = paidButton->getContentSize().middle();
    paidButton->add(Sprite::frame("slot/text_go"), {.at = middle - Point{52, 0}, .z = 1});
    paidButton->add(Sprite::frame("slot/icon_dia"), {.at = middle + Point{4, 0}, .z = 1});
    paidButton->add(Label::create(std::to_string(price), {.size = 32, .bold = true}),
                    {.at = middle + Point{46, 0}, .z = 1});
    add(Menu::of(freeButton), {.at = {400, 100}, .z = 1});
    add(Menu::of(paidButton), {.at = {400, 100}, .z = 1});
    paidButton->setVisible(false);
    rest();
    return true;
}

void Event3thPopup::setLeavable(bool canLeave) {
    exit->setEnabled(canLeave);
    setBackKeyEnabled(canLeave);
}

void Event3thPopup::rest() {
    if (machine) machine->play(0, "wait", true);
    for (MenuItem* item : {freeButton, paidButton}) item->setEnabled(true);
    setLeavable(true);
}

// What the player has of the packages and the sky castle: the machine doesn't bring it again.
static std::string ownedPrizes() {
    constexpr int lastChapter = 21, lastOfSecond = 12;
    int package = ScenarioManager::getScenarioPackage();
    bool first = ScenarioManager::getMyScenarioStatus() > lastChapter || package > 0;
    bool second = package > 1 || ScenarioManager::getZezadScenarioStatus() == lastOfSecond;
    bool sky = Item::getMyEtcItem(deals::skyTicket) || ScenarioManager::getSkyCastleScenarioStatus() ||
               ScenarioManager::getScenarioParameter() > 1;
    return format("%d|%d|%d", first, second, sky);
}

// What is to be paid can't be spent elsewhere before the server has answered: the window stays so long.
void Event3thPopup::onClickGo(bool isPaid) {
    for (MenuItem* item : {freeButton, paidButton}) item->setEnabled(false);
    setLeavable(!isPaid);
    if (machine) machine->play(0, "roll", false);
    event3th(ownedPrizes(), isPaid, whileAlive(this, [this](const Reply& reply) { onAnswer(reply); }),
             whileAlive(this, [this] { rest(); }));
}

void Event3thPopup::onAnswer(const Reply& reply) {
    constexpr std::array amounts{33333, 333333, 3333333, 33333333};
    int result = reply.integer("result"), gold = reply.integer("gold");
    setLeavable(true);
    if (result != 1 && result != 2)
        return noticeText(reply.text("msg"), whileAlive(this, [this] { rest(); }));
    std::string amount = std::ranges::count(amounts, gold) ? Util::withCommas(gold) : "";
    double rolling = machine ? machine->duration("roll") : 0;
    double shown = machine && !amount.empty() ? machine->duration(std::to_string(gold)) : 0;
    once(rolling, [=, this] {
        if (machine && !amount.empty()) machine->play(0, std::to_string(gold), false);
    });
    once(rolling + shown + 0.01, [=, this, answer = Reply(reply)] { tellGold(amount, answer); });
}

static std::string prizeName(int prize) {
    constexpr int diamonds[] = {3, 33, 333}, items[] = {302, 363, 364, 365};
    if (prize == 2 || prize == 3) return text(format("scPackageName%d", prize - 1));
    if (prize == 4) return text("skyRealm");
    if (prize >= 5 && prize <= 7) return text("sleep_user_event_dia", diamonds[prize - 5]);
    const Item* item = prize >= 8 && prize <= 11 ? Item::getItemByNo(items[prize - 8]) : nullptr;
    return item ? item->getName() : "";
}

void Event3thPopup::tellGold(const std::string& amount, const Reply& reply) {
    int prize = reply["item"].integer("itemNo");
    bool isOfServer = prize == 12 || prize == 13;  // a thing that comes by post
    std::string extra = isOfServer ? reply.text("msg")
                      : prize == 1 ? text("event3thResult3")
                                   : text("event3thResult2", prizeName(prize));
    auto goOn = whileAlive(this, [this] {
        freeButton->setVisible(false);
        paidButton->setVisible(true);
        rest();
    });
    auto tellExtra = [=] {
        noticeText(extra, [=]() mutable { isOfServer ? notice("hoodItem", goOn) : goOn(); });
    };
    noticeText(text("event3thResult1", text("sleep_user_event_gold", amount)), tellExtra);
}
