#include "server/fights.h"
#include "server/luck.h"
#include "server/route.h"
#include "server/world.h"

#include <algorithm>

// Three dragons against a giant: who lends dragons for it, and the fights with Zureziz, Darov and R-Uzevi.
namespace server {

static Fighter monsterAt(int level, int monster) {
    for (const Json& row : world::rows("monsters")) {
        auto grown = [&](const std::string& value) {
            return number(row[value]) + level * number(row[value + "_WEIGHT"]);
        };
        if (number(row["MONSTER_NO"]) == monster)
            return {grown("MONSTER_HP"), grown("MONSTER_ATT"), grown("MONSTER_DEF")};
    }
    return {1, 1, 1};
}

Fighter monsterOf(int monster) { return monsterAt(0, monster); }

Fighter giantOf(int monster) {
    for (const Json& row : world::rows("giants"))
        if (number(row["MONSTER_NO"]) == monster)
            return {number(row["hp"]), number(row["att"]), number(row["def"])};
    return monsterAt(40, monster);
}

// --- partners ---------------------------------------------------------------------------------------------

static constexpr int strongEnough = 20;  // the level from which a dragon is lent

// What friends lend, and the giant: the one that the request names, or else the fight's own.
static Reply listFriends(const Request& request, int giant) {
    Json friends = Json::list();
    for (const Person& person : friendsOf(request["user_no"]))
        if (person.dragons.front().level >= strongEnough)
            friends.elements().push_back(rowFor(person, Form::Partner));
    Fighter boss = giantOf(request.has("monsterNo") ? number(request["monsterNo"]) : giant);
    return Json{{"friends", friends},     {"zurezizhp", boss.hp}, {"zurezizatt", boss.att},
                {"zurezizdef", boss.def}, {"zurezizlv", 40},      {"showMode", 1}};
}

// Eight dragons that chance offers, of different people. Friends lend theirs themselves.
static Reply listBots(const Request& request) {
    constexpr size_t offered = 8;
    Json bots = Json::list();
    std::vector<Person> all = people(), friends = friendsOf(request["user_no"]);
    std::erase_if(all, [&](const Person& person) {
        return person.dragons.front().level < strongEnough ||
               std::ranges::count(friends, person.no, &Person::no);
    });
    for (; !all.empty() && bots.elements().size() < offered;) {
        auto drawn = all.begin() + roll(static_cast<int>(all.size()));
        bots.elements().push_back(rowFor(*drawn, Form::Bot));
        all.erase(drawn);
    }
    return Json{{"randDragon", bots}, {"refreshCnt", 1}};
}

// --- the fight --------------------------------------------------------------------------------------------

Json drawPrize(const std::string& fight, int mode, int butNot) {
    std::vector<Json> prizes;
    int weights = 0;
    for (const Json& row : world::rows("giant-prizes"))
        if (row["fight"].string() == fight && number(row["mode"]) == mode && number(row["number"]) != butNot)
            prizes.push_back(row), weights += number(row["weight"]);
    int luck = roll(weights);
    for (const Json& prize : prizes)
        if ((luck -= number(prize["weight"])) < 0) return prize;
    return {};
}

void addPrize(Json& reply, const Json& prize, const std::string& ending) {
    reply["rewardType" + ending] = prize["kind"];
    reply["rewardNo" + ending] = number(prize["number"]);
    reply["rewardAmount" + ending] = number(prize["amount"]);
}

// In two halves: the first ends when the giant is below 30 percent, or for some at it, so that the player can
// heal. Requests of the first half have the bonus apart from the hit points; those of the second have all in
// one.
static Reply fight(const Request& request, const std::string& name, bool pausesAtThirty) {
    static constexpr int harder[] = {130, 100, 170};  // percent, of hard, normal and hell
    constexpr int darkBox = 173;                      // who has one gets the second prize
    int mode = std::clamp(number(request["fight_mode"]), 0, 2);
    bool isFirstHalf = request["fight_state"] != "1", isLifted = false;
    Json reply;
    Side party;
    for (const char* place : {"1", "2", "3"}) {
        party.push_back(readFighter(request, place));
        if (isFirstHalf) party.back().hp += std::max(0, number(request[std::string("hp_add") + place]));
    }
    std::vector<Fighter> lifts = liftsOf(party);
    for (size_t i = 0; i < party.size(); ++i) {
        Fighter &dragon = party[i], &lift = lifts[i];
        int hp = isFirstHalf ? dragon.hp * lift.hp / 100 : 0;
        int att = dragon.att * lift.att / 100, def = dragon.def * lift.def / 100;
        isLifted = isLifted || lift.hp + lift.att + lift.def + lift.critical + lift.dodge > 0;
        dragon.hp += hp, dragon.att += att, dragon.def += def;
        dragon.critical += lift.critical / 5, dragon.dodge += lift.dodge / 5;
        std::string place = std::to_string(i + 1);
        reply["dragonHp" + place] = hp;
        reply["dragonAtt" + place] = att;
        reply["dragonDef" + place] = def;
    }
    auto value = [&](const char* name) { return std::clamp(number(request[name]), 1, 99999); };
    Fighter giant{value("zureZizHp"), value("zureZizAtt") * harder[mode] / 100,
                  value("zureZizDef") * harder[mode] / 100};
    int pause = giant.hp * 3 / 10 + (pausesAtThirty || giant.hp * 3 % 10 ? 1 : 0);
    reply["process"] = partyFight(party, giant, Steps::OfWhoWasHit, isFirstHalf ? pause : 1);
    reply["bufSuccess"] = isLifted ? 1 : 0;
    Json prize = drawPrize(name, giant.stands() ? -1 : mode);
    if (!prize.isNull()) addPrize(reply, prize);
    if (number(prize["number"]) == darkBox) addPrize(reply, drawPrize(name, mode, darkBox), "2");
    return reply;
}

static Handler friendsAgainst(int giant) {
    return [=](const Request& request) { return listFriends(request, giant); };
}
static Handler fightOf(const char* name, bool pausesAtThirty) {
    return [=](const Request& request) { return fight(request, name, pausesAtThirty); };
}

static const Route routes[] = {
    {"zureziz/friend_list_party.php", friendsAgainst(67)},
    {"zureziz/friend_list_party_random.php", listBots},
    {"zureziz/join_zureziz.php", fightOf("zureziz", false)},
    {"darov/friend_list_darov_party.php", friendsAgainst(0)},
    {"darov/friend_list_darov_party_random.php", listBots},
    {"darov/join_darov.php", fightOf("darov", true)},
    {"darov/friend_list_ruzevi2_party.php", friendsAgainst(98)},
    {"darov/friend_list_ruzevi2_party_random.php", listBots},
    {"darov/join_ruzevi2.php", fightOf("ruzevi", true)},
    {"sky/friend_list_sky_party.php", friendsAgainst(0)},
    {"sky/sky_unlimited_dungeon.php", friendsAgainst(0)},
    {"sky/friend_list_sky_party_random.php", listBots},
};

}  // namespace server
