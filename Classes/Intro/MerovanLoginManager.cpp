#include "Classes/Intro/MerovanLoginManager.h"

#include "Classes/Common/Alert.h"
#include "Classes/Intro/GameAccount.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/Services.h"
#include "Classes/Model/Player/UserStatus.h"
#include "engine/java/device.h"

static void ask(const std::string& path, Params params, std::function<void(const Reply&)> onReply,
                std::function<void()> onFail = {}) {
    params.emplace_back("gi", MerovanLoginManager::gameId);
    NetworkManager::getInstance()->loadJson(services::address("member") + path, std::move(params),
                                            std::move(onReply), {.failed = std::move(onFail)});
}

void MerovanLoginManager::login(const std::string& id, const std::string& password) {
    (void)UserStatus::updatePrevId(id);
    ask("login/logging_process.hb", {{"id", id}, {"pw", password}, {"la", device::languageCode()}},
        [](const Reply& reply) {
            if (!reply.has("rs")) return notice("networkError");
            switch (reply.integer("rs")) {
            case 0: return GameAccount::accepted(reply);
            case 2: return notice("loginError2");
            case 3: return notice("loginError1");
            case 4: return notice("loginError4");
            default: notice("loginError3");
            }
        });
}

void MerovanLoginManager::signup(const std::string& id, const std::string& email, const std::string& password,
                                 std::function<void()> made) {
    (void)UserStatus::updatePrevId(id);
    ask("join/register.hb", {{"ji", id}, {"em", email}, {"jp", password}, {"la", device::languageCode()}},
        [made = std::move(made)](const Reply& reply) {
            int result = reply.integer("rs", -1);
            if (result != 0) return noticeText(GameAccount::refusal(result, reply));
            Params account = GameAccount::identity(reply);
            if (GameManager::getInstance()->getUserNo() > 0) return GameAccount::link(account, true);
            made();
            GameAccount::askNickname("account/signup_new.php", account);
        });
}

void MerovanLoginManager::sendPhoneNumber(const std::string& number,
                                          std::function<void(const Reply&)> onReply,
                                          std::function<void()> onFail) {
    ask("collect/tel.hb", {{"tel", number}}, std::move(onReply), std::move(onFail));
}
