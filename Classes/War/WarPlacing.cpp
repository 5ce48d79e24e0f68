#include "Classes/War/WarPlacing.h"

#include "Classes/Common/WarRequest.h"
#include "Classes/Model/Item/ItemNo.h"
#include "Classes/Model/Player/Honor.h"
#include "Classes/Model/World/WarManager.h"
#include "Classes/War/WarItems.h"
#include "Classes/War/WarNews.h"
#include "engine/base/events.h"
#include "engine/base/random.h"

static std::string asText(int number) { return std::to_string(number); }
static WarManager& war() { return *WarManager::getInstance(); }

// --- bombs and traps, for the player's own fields ---------------------------------------------------------

enum Weapon { Bomb = 1, Trap };

static const Exchange confirmed{"war weapon in place",
                                warReport("war/update_bomb_trap.php", [](Exchange::End&) {
                                    constexpr int honor = 8;
                                    Honor::earn(honor);
                                    return true;
                                })};

static void lay(int weapon, int place, int item) {
    if (place >= 0 && place < WarManager::fields)
        (weapon == Bomb ? war().bombs : war().traps)[static_cast<size_t>(place)] = item;
}

static bool isSetUp(Exchange::End& end) {
    int weapon = end.asked.integer("bombOrTrap"), item = end.asked.integer("bombTrapNo");
    lay(weapon, end.asked.integer("setupLocation"), item);
    events::tell("war_map");
    return confirmed.promise({{"warPoint", ""},
                              {"location", end.asked.text("setupLocation")},
                              {"item", asText(weapon)},
                              {"itemNo", asText(item)},
                              {"side", asText(war().warSide)},
                              {"warNo", asText(war().warNo)}});
}

static const Exchange weapons{"war weapon", warReport("war/update_user_war_progress.php", isSetUp)};

// The field is taken at once, however long the server needs: another one would be lost there.
static void setUpWeapon(HubMap* map, const Item& item, int field, const std::function<bool()>& spend) {
    int weapon = WarItems::kindOf(item) == WarItems::Kind::Bomb ? Bomb : Trap;
    Params form{{"warPoint", ""},
                {"bombOrTrap", asText(weapon)},
                {"setupLocation", asText(field - 1)},
                {"bombTrapNo", asText(item.getNo())},
                {"user_data", ""}};
    auto setUp = [&] {
        if (!spend()) return false;
        lay(weapon, field - 1, item.getNo());
        return true;
    };
    tellWar(weapons, map, {.form = form, .also = setUp});
}

// --- flags ------------------------------------------------------------------------------------------------

static const Exchange flags{"war flag", warReport("war/update_flag_data.php", [](Exchange::End& end) {
                                WarManager::Realm& own = war().realm(war().warSide);
                                bool isOfWar = end.asked.integer("flagNo") == ItemNo::warFlag;
                                (isOfWar ? own.flag : own.bufFlag) = end.asked.integer("location");
                                events::tell("war_map");
                                return true;
                            })};

static void setUpFlag(HubMap* map, const Item& item, int place, const std::function<bool()>& spend) {
    Params form{{"warPoint", ""},
                {"flagNo", asText(item.getNo())},
                {"location", asText(place)},
                {"side", asText(war().warSide)},
                {"ranking", asText(war().ranking + 1)},
                {"warNo", asText(war().warNo)},
                {"user_data", ""}};
    tellWar(flags, map, {.form = form, .also = spend});
}

// --- dummies, which set off what lies in a field ----------------------------------------------------------

static WarDummyResult resultIn(const Reply& reply) {
    return {reply.integer("bombCount"), reply.integer("trapCount")};
}

static const Exchange dummies{"war dummy", warReport("war/use_dummy_dragon.php", [](Exchange::End& end) {
                                  return WarManager::updateWarPoint(resultIn(end.reply).points());
                              })};

static int strengthOf(const Item& dummy) {
    static constexpr struct {
        int item, least, most;
    } strengths[] = {{253, 1, 3}, {254, 5, 10}, {255, 15, 30}};
    for (auto [no, least, most] : strengths)
        if (no == dummy.getNo()) return randomInt(least, most);
    return 0;
}

static void sendDummy(HubMap* map, const Item& item, int field, const std::function<bool()>& spend) {
    Params form{{"warPoint", ""},
                {"item_no", asText(item.getNo())},
                {"field", asText(field)},
                {"side", asText(war().warSide)},
                {"destroyAmount", asText(strengthOf(item))},
                {"war_no", asText(war().warNo)},
                {"user_data", ""}};
    tellWar(dummies, map, {.form = form, .also = spend},
            [map](const Reply& reply) { WarDummyResultPopup::create(resultIn(reply))->show(map); });
}

void placeWarItem(HubMap* map, const Item& item, int field, bool isAtHome) {
    auto spend = [&] { return WarItems::spend(item); };
    switch (WarItems::kindOf(item)) {
    case WarItems::Kind::Flag: return setUpFlag(map, item, WarItems::flagPlace(item, field, isAtHome), spend);
    case WarItems::Kind::Dummy: return sendDummy(map, item, field, spend);
    default: return setUpWeapon(map, item, field, spend);
    }
}
