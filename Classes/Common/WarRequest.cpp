#include "Classes/Common/WarRequest.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Model/Player/Honor.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Model/World/WarManager.h"
#include "Classes/Model/World/WarRecord.h"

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

Param warRecord(const char* name) { return {name, WarRecord::write()}; }

void updateUserWarProgress(Node* owner, std::function<void()> then, std::function<void()> failed,
                           int crystals) {
    const WarManager* war = WarManager::getInstance();
    Params params{{"warPoint", std::to_string(WarManager::getWarPoint())},
                  {"side", std::to_string(war->warSide)},
                  {"warNo", std::to_string(war->warNo)},
                  {"amount", std::to_string(crystals)},
                  warRecord()};
    auto answered = [then = std::move(then)](const Reply&) {
        if (then) then();
    };
    askWar(owner, "war/update_user_war_progress.php", std::move(params), answered,
           {.failed = std::move(failed), .loading = false});
}

void updateUserWarData(Node* owner, int joinedSide, std::function<void(const Reply&)> onReply) {
    const WarManager* war = WarManager::getInstance();
    askWar(owner, "war/update_user_war_data.php",
           {{"side", std::to_string(joinedSide ? joinedSide : war->warSide)},
            warRecord(),
            {"war_no", std::to_string(war->warNo)},
            {"point", std::to_string(UserStatus::getPoint())},
            {"nick", GameManager::getInstance()->getUserNick()},
            {"inWar", joinedSide ? "0" : "1"}},
           std::move(onReply), {.loading = joinedSide != 0});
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
