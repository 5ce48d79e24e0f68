#include "Classes/Intro/GameAccount.h"

#include "Classes/Common/Alert.h"
#include "Classes/Intro/NicknameRegisterPopup.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/Market.h"
#include "Classes/Manager/Util.h"
#include "engine/files/settings.h"
#include "engine/java/device.h"

#include <algorithm>

void GameAccount::post(const std::string& path, Params params, std::function<void(const Reply&)> onReply) {
    params.emplace_back("push", settings::get("PUSH", ""));
    NetworkManager::getInstance()->loadJson(path, std::move(params), std::move(onReply));
}

// Only windows with fields: what opened them stays.
static std::vector<Ref<FormPopup>> openForms() {
    std::vector<Ref<FormPopup>> forms;
    for (auto& child : windowHost()->children())
        if (auto form = dynamic_cast<FormPopup*>(child.get())) forms.emplace_back(form);
    return forms;
}

Params GameAccount::identity(const Reply& service) {
    return {{"an", service.text("an")}, {"at", service.text("at")}, {"sig", service.text("sig")}};
}

bool GameAccount::isSignupBlocked() {
    std::string language = device::languageCode();
    bool blocked = (language == "cn" || language == "tw") && !Market::current().isSmall;
    if (blocked) notice("signupBlockMsg");
    return blocked;
}

void GameAccount::accepted(const Reply& service, const Params& partner) {
    Params account = partner, proof = identity(service);
    account.insert(account.end(), proof.begin(), proof.end());
    Params known = account;
    if (service.has("oan")) known.emplace_back("oan", service.text("oan"));
    if (GameManager::getInstance()->getUserNo() > 0) return link(std::move(known));
    enter("account/login_new.php", std::move(known), [=](const Reply& game) {
        Params who = account;  // by the number that the game's server has for it, if it tells one
        if (game.has("an")) std::ranges::find(who, "an", &Param::name)->value = game.text("an");
        if (partner.empty() || !isSignupBlocked()) askNickname("account/signup_new.php", std::move(who));
    });
}

void GameAccount::enter(const std::string& path, Params who, std::function<void(const Reply&)> newPlayer) {
    post(path, std::move(who), [=](const Reply& reply) {
        if (reply.integer("result") == 2) return newPlayer(reply);
        if (reply.integer("result") == 1) setLinked();
        LoginManager::onCompleteLogin(reply);
    });
}

void GameAccount::askNickname(const std::string& path, Params who,
                              std::function<void(const Reply&)> onReply) {
    static WeakRef<NicknameRegisterPopup> asking;  // the server may ask again
    if (asking) asking->hide();
    auto popup = NicknameRegisterPopup::create();
    asking = popup;
    popup->setCallback([=](const std::string& nickname) {
        Params params = who;
        params.emplace_back("nick", nickname);
        post(path, std::move(params), onReply);
    });
    // The one that led here comes back when the player cancels.
    auto before = openForms();
    for (auto& form : before) form->setVisible(false);
    popup->setOnClosed([before] {
        for (auto& form : before) form->setVisible(true);
    });
    popup->show(windowHost());
}

std::string GameAccount::refusal(int code, const Reply& reply) {
    switch (code) {
    case 5: return text("signupError3");
    case 6: return text("signupError5");
    case 9: return text("signupError2");
    case 10: return text("signupError6");
    default: return reply.text("msg", text("signupError"));
    }
}

static std::string outcome(const Reply& reply, bool newAccount) {
    if (!reply.has("result")) return text("loginMent8");
    int result = reply.integer("result");
    if (result == 1) return text("loginMent5");
    if (newAccount) return text("loginMent7");
    if (result == 0) return reply.text("msg", text("loginMent8"));
    if (result != 2) return text("loginMent8");
    return reply.text("id").empty() ? text("loginMent13") : text("loginMent9", reply.text("id"));
}

void GameAccount::link(Params who, bool newAccount) {
    post("account/link.php", std::move(who), [=](const Reply& reply) {
        noticeText(outcome(reply, newAccount));
        if (reply.integer("result") != 1) return;
        setLinked();
        for (auto& form : openForms()) form->hide();
    });
}

void GameAccount::setLinked() {
    settings::set("accountLinked", 1);
    settings::flush();
}

std::string GameAccount::loginDigest(const std::string& id) { return Util::md5(LOGIN_SALT + id); }
std::string GameAccount::digest(const std::string& id) { return Util::sha1(DIGEST_PREFIX + id); }
