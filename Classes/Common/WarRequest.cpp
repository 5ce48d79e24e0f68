#include "Classes/Common/WarRequest.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Model/Player/Honor.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Model/World/WarManager.h"
#include "Classes/Model/World/WarRecord.h"
#include "engine/java/device.h"

static void toTitle() { Screens::open("Intro", fade(1)); }

void askWar(Node* owner, const std::string& path, Params params, std::function<void(const Reply&)> onReply,
            RequestOptions options) {
    options.says = false;
    if (!options.failed) options.failed = [] { notice("networkError", toTitle); };
    auto answered = [onReply = std::move(onReply)](const Reply& reply) {
        if (onReply) onReply(reply);
    };
    request(owner, path, std::move(params), answered, std::move(options));
}

// A war that is over needs to hear nothing.
static void withRecord(const char* path, Params params, Exchange::Rules::OnReply onOk,
                       RequestOptions options) {
    if (!WarManager::getMyWarStatus2()) return onOk(Reply::parse("{}"));
    for (Param& field : params) {
        if (field.name == "warPoint") field.value = std::to_string(WarManager::getWarPoint());
        if (field.name == "user_data") field.value = WarRecord::write();
    }
    options.loading = false;
    NetworkManager::getInstance()->loadJson(path, std::move(params), std::move(onOk), std::move(options));
}

Exchange::Rules warReport(const char* path, bool (*receive)(Exchange::End& end)) {
    Exchange::Rules rules{.path = path, .waiting = "", .carry = withRecord};
    if (receive) rules.receive = receive;
    return rules;
}

void tellWar(const Exchange& what, Node* owner, Exchange::Offer offer,
             std::function<void(const Reply&)> onReply, std::function<void()> failed) {
    if (!failed) failed = [] { notice("networkError", toTitle); };
    what.begin(owner, std::move(offer),
               [onReply = std::move(onReply), failed = std::move(failed)](const Exchange::End& end) {
                   if (end.answer != Exchange::Done) failed();
                   else if (onReply) onReply(end.reply);
               });
}

Param warRecord(const char* name) { return {name, WarRecord::write()}; }

void updateUserWarProgress(Node* owner, std::function<void()> then, std::function<void()> failed) {
    const WarManager* war = WarManager::getInstance();
    Params params{{"warPoint", std::to_string(WarManager::getWarPoint())},
                  {"side", std::to_string(war->warSide)},
                  {"warNo", std::to_string(war->warNo)},
                  {"amount", "0"},
                  warRecord()};
    auto answered = [then = std::move(then)](const Reply&) {
        if (then) then();
    };
    askWar(owner, "war/update_user_war_progress.php", std::move(params), answered,
           {.failed = std::move(failed), .loading = false, .wanted = Wanted::AnyReply});
}

void updateUserWarData(Node* owner, int joinedSide, std::function<void(const Reply&)> onReply) {
    const WarManager* war = WarManager::getInstance();
    auto answered = [onReply = std::move(onReply)](const Reply& reply) {
        if (reply.has("serverTime")) WarManager::getInstance()->setServerTime(reply.real("serverTime"));
        if (onReply) onReply(reply);
        if (reply.has("msg")) device::messageBox(reply.text("msg"), "");
    };
    askWar(owner, "war/update_user_war_data.php",
           {{"side", std::to_string(joinedSide ? joinedSide : war->warSide)},
            warRecord(),
            {"war_no", std::to_string(war->warNo)},
            {"point", std::to_string(UserStatus::getPoint())},
            {"nick", GameManager::getInstance()->getUserNick()},
            {"inWar", joinedSide ? "0" : "1"}},
           answered, {.loading = joinedSide != 0, .wanted = joinedSide ? Wanted::Json : Wanted::AnyReply});
}

void updateWarResult(Node* owner) {
    auto answered = [](const Reply& reply) {
        constexpr int victory = 7, defeat = 10;
        bool isWon = WarManager::getInstance()->isWon();
        if (reply.integer("r") != 1 || !WarManager::leave()) return notice("warFinishedError", toTitle);
        int honor = isWon ? victory : defeat;
        if (!Honor::updateMyHonor(honor)) return toTitle();
        Screens::openWindow({"AchievementCompletePopup", honor})->setOnClosed(toTitle);
    };
    askWar(owner, "war/update_war_result.php", {}, answered);
}
