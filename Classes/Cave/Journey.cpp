#include "Classes/Cave/Journey.h"

#include "Classes/Manager/AESManager.h"
#include "Classes/Manager/Services.h"
#include "Classes/Model/Player/UserStatus.h"
#include "engine/base/text.h"

#include <algorithm>

namespace journey {

bool canGo(const Dragon& dragon) { return dragon.getNo() < 125 || dragon.getNo() > 148; }

std::optional<std::string> letterFor(Dragon& dragon, int account) {
    std::string letter = format(
        R"({"no":%d,"exp":%d,"hp":%d,"att":%d,"def":%d,"level":0,"hp_p":%d,"att_p":%d,"def_p":%d,"trans_count":%d,"an":%d})",
        dragon.getNo(), dragon.getExp(), dragon.getHp(), dragon.getAtt(), dragon.getDef(), dragon.getHpPrev(),
        dragon.getAttPrev(), dragon.getDefPrev(), UserStatus::getTransCount() + 1, account);
    constexpr auto unwritten = "test";
    std::string sealed = AESManager::AES256EncryptWithKey(letter, SEQUEL_KEY);
    return sealed == unwritten ? std::nullopt : std::optional(sealed);
}

// The form's "world", 1 or 2, tells which of the other game's servers is asked.
static void carry(const char* path, Params params, Exchange::Rules::OnReply onOk, RequestOptions options) {
    auto world = std::ranges::find(params, "world", &Param::name);
    std::string address = services::address("sequel" + world->value) + path;
    params.erase(world);
    NetworkManager::getInstance()->loadJson(address, std::move(params), std::move(onOk), std::move(options));
}

const Exchange going{"journey",
                     {.path = "game_fortune/push_wh1_to_wh2_dragon.hb",
                      .judge =
                          [](const Reply& reply) {
                              if (!reply.has("rs")) return Exchange::Waits;
                              return reply.integer("rs") == 0 ? Exchange::Done : Exchange::Refused;
                          },
                      .receive = [](Exchange::End&) { return UserStatus::increaseTransCount(); },
                      .waiting = "",
                      .waitsForScreen = true,
                      .carry = carry}};

}  // namespace journey
