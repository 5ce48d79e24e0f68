#include "Classes/Session/ItemCode.h"

#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/DBManager.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Manager/Scrambled.h"
#include "Classes/Manager/ScreenHooks.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Item/Inventory.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/MovementLog.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Session/LoginManager.h"
#include "Classes/Session/StateSender.h"

// An egg that becomes a code leaves the player's file with its price right before the state goes up. It
// stands in a table of its own, with the codes that there were before, until it is known what became of it.
static constexpr const char* codeList = "trade/item_code_list.php";

static int openCode() { return db::value("ItemCode::openCode", "SELECT ITEM_NO FROM TB_CODE_MAKING", 0); }

static std::string codesOf(const Reply& list, int egg) {
    for (Reply row : list["list"])
        if (row.integer("itemNo") == egg) return row.text("itemCode");
    return {};
}

static bool payCode(int egg, const std::string& codes) {
    db::Scope scope;
    return UserStatus::getCash() >= codePrice && Item::getMyItemEggCnt(egg) > 0 &&
           UserStatus::updateCash(-codePrice, "itemCode") && Item::updateUserItem(ItemType::Egg, egg, -1) &&
           db::exec("ItemCode::payCode", "INSERT INTO TB_CODE_MAKING (ITEM_NO, CODES) VALUES (?, ?)", egg,
                    codes) &&
           scope.commit();
}

// Gives back what wasn't taken after all. An egg that was there before is no new one for missions and honors.
static void closeCode(int diamonds, int eggs) {
    const db::Op op = "ItemCode::closeCode";
    db::Scope scope;
    int egg = openCode();
    if (!egg || !db::exec(op, "DELETE FROM TB_CODE_MAKING")) return;
    if (diamonds && !UserStatus::updateCash(diamonds, "itemCode")) return;
    if (eggs) {
        auto before = Inventory::eggs.change(op, egg, eggs);
        if (!before || !logMovement(op, {.type = "EGG",
                                         .no = egg,
                                         .count = eggs,
                                         .usage = "GET",
                                         .total = *before + eggs,
                                         .reason = "itemCode"}))
            return;
    }
    (void)scope.commit();
}

static void tellCode(int egg) {
    screenHooks.tell({text("codeCompleteMsg", Item::getEggByNo(egg)->getName())});
}

static void settleBy(const Reply& list) {
    int egg = openCode();
    if (!egg || list.integer("rs") != 1) return;
    std::string before = db::value("ItemCode::settleItemCode", "SELECT CODES FROM TB_CODE_MAKING", "");
    bool isMade = false;
    for (const std::string& code : Util::strSplit(codesOf(list, egg), "|"))
        isMade |= !code.empty() && before.find(code) == std::string::npos;
    closeCode(isMade ? 0 : codePrice, isMade ? 0 : 1);
    if (isMade) tellCode(egg);
}

void settleItemCode() {
    if (!openCode()) return;
    StateSender::send({.path = codeList,
                       .state = false,
                       .options = inBackground,
                       .before = [] { return openCode() != 0; },
                       .taken = settleBy});
}

void requestItemToCode(const std::string& scrambledItemNo, std::function<void()> then) {
    struct Plan {
        int egg;
        bool goesOn = false;
        std::string codes = {};
    };
    auto plan = std::make_shared<Plan>(Plan{decodeXOR(scrambledItemNo)});
    auto goesOn = [plan](bool does) {
        plan->goesOn = does;
        if (!does) screenHooks.notice("networkError2");
    };
    auto listed = [=](const Reply& list) {
        settleBy(list);
        plan->codes = codesOf(list, plan->egg);
        goesOn(list.integer("rs") == 1);
    };
    auto counted = [=](const Reply& reply) {
        goesOn(reply.integer("r") == 1);
        if (plan->goesOn) DBManager::setSaveCnt(int64_t{DBManager::getSaveCnt()} + 1);
    };
    auto pay = Reason::keep([=] {
        if (!plan->goesOn || payCode(plan->egg, plan->codes)) return plan->goesOn;
        screenHooks.notice("systemError");
        return false;
    });
    auto answered = [=](const Reply& reply) {
        if (reply.integer("r") != 1) {
            closeCode(codePrice, 1);
            return screenHooks.tell({reply.text("msg")});
        }
        closeCode(codePrice + reply.integer("dia", -codePrice), reply.has("itemNo") ? 0 : 1);
        tellCode(plan->egg);
        if (then) then();
    };
    auto lost = [] {
        if (openCode()) LoginManager::save({}, {.says = false});
    };
    StateSender::send({.path = codeList, .state = false, .taken = listed});
    StateSender::send({.path = "save_count.php",
                       .state = false,
                       .before = [plan] { return plan->goesOn; },
                       .taken = counted});
    StateSender::send({.path = "trade/item_to_code.php",
                       .fields = {{"itemNo", std::to_string(plan->egg)}},
                       .logSave = 1,
                       .options = {.failed = lost},
                       .ownAnswer = -3,
                       .before = pay,
                       .taken = answered});
}
