#include "Classes/Session/ItemCode.h"

#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/DBManager.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Manager/Scrambled.h"
#include "Classes/Manager/ScreenHooks.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Session/Exchange.h"
#include "Classes/Session/StateSender.h"
#include "engine/scene/scene.h"

// The server may ask for less than the price, and leave the egg.
static bool returnRest(Exchange::End& end) {
    int egg = end.asked.integer("itemNo"), diamonds = codePrice + end.reply.integer("dia", -codePrice);
    return (!diamonds || UserStatus::updateCash(diamonds)) &&
           (end.reply.has("itemNo") || Reward{Reward::Egg, egg}.payBack());
}

static std::string complete(const Exchange::End& end) {
    return text("codeCompleteMsg", Item::getEggByNo(end.asked.integer("itemNo"))->getName());
}

static const Exchange making{"egg's code",
                             {.path = "trade/item_to_code.php",
                              .judge = [](const Reply& reply) { return Exchange::yesOrNo(reply, "r"); },
                              .receive = returnRest,
                              .words = complete,
                              .carriesState = true}};

void requestItemToCode(const std::string& scrambledItemNo, std::function<void()> then) {
    auto made = [=](const Exchange::End& end) {
        std::string refusal = end.reply.text("msg");
        if (end.answer == Exchange::Refused && !refusal.empty()) screenHooks.tell({refusal});
        if (end.answer != Exchange::Done) return;
        screenHooks.tell({complete(end)});
        if (then) then();
    };
    auto counted = [=, egg = decodeXOR(scrambledItemNo)](const Reply& reply) {
        if (reply.integer("r") != 1) return screenHooks.notice("networkError2");
        DBManager::setSaveCnt(int64_t{DBManager::getSaveCnt()} + 1);
        Reason reason("itemCode");
        making.begin(Director::get().running(),
                     {.price = {{Reward::Egg, egg}, {Reward::Diamonds, 0, codePrice}},
                      .form = {{"itemNo", std::to_string(egg)}}},
                     made);
    };
    StateSender::send({.path = "save_count.php", .state = false, .taken = counted});
}
