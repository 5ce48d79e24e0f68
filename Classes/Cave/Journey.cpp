#include "Classes/Cave/Journey.h"

#include "Classes/Manager/AESManager.h"
#include "Classes/Manager/Services.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/UserStatus.h"
#include "engine/base/text.h"

namespace journey {

static constexpr int ticket = 361;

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

std::string addressOf(int world) {
    return services::address(format("sequel%d", world)) + "game_fortune/push_wh1_to_wh2_dragon.hb";
}

static bool change(int tickets) { return Item::updateUserItemByNo(ticket, tickets, "동굴"); }
bool pay() { return Item::getItemInfo(ticket) > 0 && change(-1); }
bool refund() { return change(1); }

}  // namespace journey
