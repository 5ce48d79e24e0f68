#include "Classes/Intro/PublishingLoginManager.h"

#include "Classes/Common/Alert.h"
#include "Classes/Intro/GameAccount.h"
#include "Classes/Model/Player/UserStatus.h"

using GameAccount::askNickname;
static constexpr const char* signupPath = "account/signup_chn.php";

static Params credentials(const std::string& id, const std::string& password) {
    std::string digest = GameAccount::loginDigest(id);
    return {{"id", id}, {"pw", password}, {"CHNID", digest}, {"enc", GameAccount::digest(digest)}};
}

void PublishingLoginManager::login(const std::string& id, const std::string& password) {
    (void)UserStatus::updatePrevId(id);
    GameAccount::post("account/login_chn.php", credentials(id, password), [](const Reply& reply) {
        if (reply.integer("result") == 2) return askNickname(signupPath, {});
        if (reply.integer("result") == -1) {
            if (reply.has("msg")) noticeText(reply.text("msg"));
            return;
        }
        if (reply.has("result")) GameAccount::setLinked();
        LoginManager::onCompleteLogin(reply);
    });
}

// A new account needs a nickname too: the server then wants to hear again what it has answered. That stays in
// memory, since it tells the password.
static void onSignedUp(const Reply& reply) {
    int result = reply.integer("result");
    if (result == 1) return LoginManager::onCompleteSignup(reply);
    if (result != 2) return noticeText(GameAccount::refusal(result, reply));
    Params account;
    for (const char* field : {"id", "pw", "email", "CHNID", "enc"})
        account.emplace_back(field, reply.text(field));
    askNickname(signupPath, std::move(account), onSignedUp);
}

void PublishingLoginManager::signup(const std::string& id, const std::string& email,
                                    const std::string& password) {
    (void)UserStatus::updatePrevId(id);
    Params account = credentials(id, password);
    account.emplace_back("email", email);
    GameAccount::post(signupPath, std::move(account), onSignedUp);
}
