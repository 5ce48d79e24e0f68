#include "Classes/Intro/SnsLoginManager.h"

#include "Classes/Common/Alert.h"
#include "Classes/Intro/GameAccount.h"
#include "Classes/Intro/MerovanLoginManager.h"
#include "Classes/Manager/Market.h"
#include "Classes/Manager/Services.h"
#include "engine/base/text.h"
#include "engine/java/java.h"

namespace {

struct Traits {
    const char* name;                // in the names of the Java side's methods
    const char* id;                  // the field for the player's id there
    const char* secondId = nullptr;  // and for the second one
    const char* type = nullptr;      // the account service's letter for it
    // Partners that publish the game themselves: their players sign in with the game's server at once.
    const char* loginPath = nullptr;
    const char* signupPath = nullptr;
};
constexpr Traits partners[] = {
    {.name = "Facebook", .id = "FBID", .type = "F"},
    {.name = "GooglePlus", .id = "GOOGLEID", .secondId = "oldGOOGLEID", .type = "G"},
    {.name = "Amazon", .id = "AMAZONID", .type = "A"},
    {.name = "Pellwick",
     .id = "PKID",
     .secondId = "loginId",
     .loginPath = "account/login_pk.php",
     .signupPath = "account/signup_pk.php"},
    {.name = "Tovrastel",
     .id = "TOVRASID",
     .loginPath = "account/login_pol.php",
     .signupPath = "account/signup_pol.php"},
};
const Traits& traits(Partner partner) { return partners[static_cast<size_t>(partner)]; }

// How the partner's own servers and the game's know the player.
Params ids(const Traits& partner, const std::string& id, const std::string& second) {
    Params fields{{partner.id, id}};
    if (partner.secondId) fields.emplace_back(partner.secondId, second);
    fields.emplace_back("enc", GameAccount::digest(id));
    return fields;
}

// How the account service does, and in its place the Taiwan editions' server.
Params serviceIds(const Traits& partner, const std::string& id, const std::string& second) {
    std::string digest = GameAccount::loginDigest(id);
    Params fields{{"user", id}};
    if (partner.secondId) fields.emplace_back("oldUser", second);
    fields.emplace_back("type", partner.type);
    fields.emplace_back("gi", MerovanLoginManager::gameId);
    fields.emplace_back("auth", digest);
    if (Market::current().isSmall)
        fields.insert(fields.end(),
                      {{"id", id}, {"pw", id}, {"CHNID", digest}, {"enc", GameAccount::digest(digest)}});
    return fields;
}

void enter(const std::string& path, const Params& who, const std::string& signupPath) {
    GameAccount::setLinked();  // in these editions there is nothing else to link with
    GameAccount::enter(path, who, [=](const Reply&) {
        if (!GameAccount::isSignupBlocked()) GameAccount::askNickname(signupPath, who);
    });
}

}  // namespace

void SnsLoginManager::login(Partner partner) {
    java::call(java::activity, format("loginWith%s", traits(partner).name).c_str());
}

void SnsLoginManager::onLoginDone(Partner which, const std::string& id, const std::string& second) {
    if (id.empty()) return;
    const Traits& partner = traits(which);
    if (partner.loginPath) return enter(partner.loginPath, ids(partner, id, second), partner.signupPath);
    if (Market::current().isSmall)
        return enter("account/login_chn.php", serviceIds(partner, id, second), "account/signup_chn.php");
    GameAccount::post(services::address("member") + "login/logging_process_etc.hb",
                      serviceIds(partner, id, second), [=](const Reply& reply) {
                          int result = reply.integer("rs", -1);
                          if (result == 0) GameAccount::accepted(reply, ids(partner, id, second));
                          else notice(result == -2 ? "signupError5" : "loginError3");
                      });
}
