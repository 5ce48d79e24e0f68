#include "server/fights.h"

#include "server/luck.h"

#include <algorithm>

namespace server {

// --- who fights -------------------------------------------------------------------------------------------

Fighter readFighter(const Request& request, const std::string& ending) {
    auto value = [&](const char* name) { return std::clamp(number(request[name + ending]), 0, 999999); };
    return {value("hp"),
            value("att") + value("att_add"),
            value("def") + value("def_add"),
            value("criticalPlus"),
            value("feePlus"),
            request["type" + (ending.empty() ? "1" : ending)]};
}

// Each spell takes a tenth of what a dragon can do.
Fighter readCursed(const Request& request, const std::string& ending) {
    Fighter dragon = readFighter(request, ending);
    for (const char* slot : {"m1", "m2"}) {
        const std::string& spell = request[slot + ending];
        if (spell.size() != 1 || spell == "N") continue;
        dragon.att -= dragon.att / 10;
        dragon.def -= dragon.def / 10;
    }
    return dragon;
}

Fighter fighterOf(const Person::Dragon& dragon) {
    const Person::Values &own = dragon.own, &worn = dragon.worn;
    return {own.hp + worn.hp, own.att + worn.att, own.def + worn.def,
            worn.critical,    worn.dodge,         dragon.element};
}

std::vector<Fighter> liftsOf(const Side& party) {
    constexpr std::string_view elements = "EWFwLD";
    constexpr int Fighter::*lifted[] = {&Fighter::def, &Fighter::dodge, &Fighter::critical,
                                        nullptr,       &Fighter::hp,    &Fighter::att};
    std::vector<Fighter> lifts(party.size());
    for (size_t i = 0; i < party.size(); ++i)
        for (size_t j = i + 1; j < party.size(); ++j) {
            size_t one = elements.find(party[i].element), other = elements.find(party[j].element);
            if (party[i].element.empty() || party[j].element.empty() || (one + other) % 2 == 0) continue;
            int percent = elements[one] == 'w' || elements[other] == 'w' ? 50 : 25;
            for (size_t element : {one, other})
                if (auto value = lifted[element]) lifts[i].*value += percent, lifts[j].*value += percent;
        }
    return lifts;
}

// --- a blow -----------------------------------------------------------------------------------------------

namespace {

enum Kind { Normal, Critical, Double, Mighty };
enum Guard { Hit, Blocked, Dodged };

struct Hurt {
    Guard guard = Hit;
    int damage = 0;
};

}  // namespace

static Kind drawKind(const Fighter& striker, int doubles) {
    constexpr int usual = 25;
    int luck = roll(100), criticals = usual + striker.critical;
    if (luck < criticals) return Critical;
    return luck < criticals + doubles ? Double : Normal;
}

// The longer a fight lasts, the harder they strike: so it ends.
static Hurt strike(const Fighter& striker, Fighter& struck, Kind kind, int blowsBefore) {
    constexpr int halves[] = {2, 3, 4, 6};
    int luck = roll(100), percent = 90 + roll(10) + blowsBefore;
    Hurt hurt{luck <= struck.dodge + 4 ? Dodged : luck < struck.dodge + 20 ? Blocked : Hit};
    if (hurt.guard == Dodged) return hurt;
    int against = struck.def * (hurt.guard == Blocked ? 3 : 1);
    hurt.damage = std::max(1, striker.att * percent / 100 * halves[kind] / 2 * 100 / (100 + against));
    struck.hp = std::max(0, struck.hp - hurt.damage);
    return hurt;
}

// Who has struck seldom strikes again at once.
static bool isNext(bool wasLast) { return roll(20) < (wasLast ? 3 : 17); }

// --- one against one --------------------------------------------------------------------------------------

static void addRound(Json& steps, Fighter& waiting, Fighter& coming, const Json& more = {}, int helped = 0) {
    static constexpr const char* codes[][3] = {{"N", "D", "M"}, {"C", "CD", "CM"}};
    bool isWaiting = roll(2) == 0;
    for (int blows = 0; waiting.stands() && coming.stands(); ++blows) {
        Fighter &striker = isWaiting ? waiting : coming, &struck = isWaiting ? coming : waiting;
        Kind kind = drawKind(striker, 0);
        Hurt hurt = strike(striker, struck, kind, blows);
        Json step{{"att", isWaiting ? "S" : "C"},
                  {"damage", hurt.damage},
                  {"hp", struck.hp},
                  {"type", codes[kind][hurt.guard]},
                  {"special", kind == Critical && roll(3) == 0 ? 1 : 0}};
        for (auto& [name, value] : more.members()) step[name] = value;
        if (!more.isNull()) step["dmgBuffed"] = isWaiting ? helped : -helped;
        steps.elements().push_back(std::move(step));
        isWaiting = isNext(isWaiting);
    }
}

Json duel(Fighter& waiting, Fighter& coming) {
    Json steps = Json::list();
    addRound(steps, waiting, coming);
    return steps;
}

namespace {

// One side of a tag match: who stands in front, and whether the stage lifts that one. The game reckons the
// same.
struct Team {
    Side& side;
    size_t front = 0;
    bool isLifted = false;

    bool stands() const { return front < side.size(); }
    void enter(std::string_view stage) {
        constexpr double lift = 1.15;
        Fighter& dragon = side[front];
        if (isLifted == (dragon.element == stage)) return;
        isLifted = !isLifted;
        for (auto value : {&Fighter::hp, &Fighter::att, &Fighter::def})
            dragon.*value = static_cast<int>(isLifted ? dragon.*value * lift : dragon.*value / lift);
    }
    void bringNext() {
        if (side[front].stands()) return;
        ++front;
        isLifted = false;
    }
};

}  // namespace

// Who has lost more dragons strikes harder.
Json tagMatch(Side& waiting, Side& coming) {
    static constexpr const char* stages[] = {"E", "W", "F", "w", "L", "D"};
    Json steps = Json::list();
    Team ours{waiting}, theirs{coming};
    for (int round = 1; ours.stands() && theirs.stands(); ++round) {
        int stage = roll(std::size(stages));
        if (round > 1) ours.enter(stages[stage]), theirs.enter(stages[stage]);
        int helped = ours.front > theirs.front ? 1 : ours.front < theirs.front ? -1 : 0;
        Fighter &first = waiting[ours.front], &second = coming[theirs.front];
        int att[] = {first.att, second.att};
        if (helped) (helped > 0 ? first : second).att += att[helped < 0] / 10;
        addRound(steps, first, second, Json{{"stage", stage + 1}}, helped);
        first.att = att[0], second.att = att[1];
        ours.bringNext();
        theirs.bringNext();
    }
    return steps;
}

// --- three against a giant --------------------------------------------------------------------------------

static int standing(const Side& side) {
    return static_cast<int>(std::count_if(side.begin(), side.end(), [](auto& one) { return one.stands(); }));
}

// The place of one that stands, from 0.
static size_t drawStanding(const Side& side) {
    int left = roll(standing(side));
    for (size_t i = 0;; ++i)
        if (side[i].stands() && left-- == 0) return i;
}

static std::string ending(size_t place) { return place == 0 ? "" : std::to_string(place + 1); }

static std::string codeOf(Kind kind, Guard guard) {
    static constexpr const char *kinds[] = {"", "C1", "D", "C2"}, *guards[] = {"", "B", "M"};
    std::string code = std::string(kinds[kind]) + guards[guard];
    return code.empty() ? "N" : code;
}

static Json dragonsBlow(const Side& party, Fighter& giant, int blows) {
    size_t place = drawStanding(party);
    Kind kind = drawKind(party[place], 4);
    if (kind == Critical && roll(5) == 0) kind = Mighty;
    Hurt hurt = strike(party[place], giant, kind, blows);
    return {{"att", "P"},
            {"attDragon", static_cast<int>(place) + 1},
            {"type", codeOf(kind, hurt.guard)},
            {"damage", hurt.damage},
            {"hp", giant.hp}};
}

static Json giantsBlow(Side& party, const Fighter& giant, int blows) {
    if (roll(5) > 0) {
        size_t place = drawStanding(party);
        Kind kind = drawKind(giant, 5);
        Hurt hurt = strike(giant, party[place], kind, blows);
        return {{"att", "D" + std::to_string(place + 1)},
                {"type", codeOf(kind, hurt.guard)},
                {"damage", hurt.damage},
                {"hp", party[place].hp}};
    }
    Json step{{"att", "D4"}};  // all of them
    std::string type = "C2";
    for (size_t i = 0; i < party.size(); ++i) {
        Hurt hurt;
        if (party[i].stands()) hurt = strike(giant, party[i], Normal, blows);
        if (hurt.guard != Hit) type += (hurt.guard == Blocked ? "B" : "M") + ending(i);
        step["damage" + ending(i)] = hurt.damage;
        step["hp" + ending(i)] = party[i].hp;
    }
    step["type"] = type;
    return step;
}

// The same blow as the other fights tell it: "hp" to "hp3" of the party, "hp4" of the giant.
static Json ofEverybody(const Json& blow, const Side& party, const Fighter& giant) {
    Json step{{"att", blow["att"]},
              {"type", blow["type"]},
              {"attDragon", blow["attDragon"].integer()},
              {"hp4", giant.hp}};
    for (size_t i = 0; i < party.size(); ++i) {
        step["hp" + ending(i)] = party[i].hp;
        step["dmg" + ending(i)] = blow["damage" + ending(i)].integer();
        step["rec" + std::to_string(i + 1)] = 0;
    }
    return step;
}

Json partyFight(Side& party, Fighter& giant, Steps form, int end) {
    Json steps = Json::list();
    for (int blows = 0; giant.hp >= end && standing(party); ++blows) {
        bool isGiant = roll(4) == 0;
        Json blow = isGiant ? giantsBlow(party, giant, blows) : dragonsBlow(party, giant, blows);
        if (form == Steps::OfEverybody) blow = ofEverybody(blow, party, giant);
        steps.elements().push_back(std::move(blow));
    }
    return steps;
}

// --- five or ten at once ----------------------------------------------------------------------------------

namespace {

// Who strikes together, by place: all, the left or right column, every other one.
struct Group {
    const char* code;
    bool (*has)(size_t place);
};
constexpr Group groups[] = {
    {"A", [](size_t) { return true; }},
    {"L", [](size_t place) { return place < 5; }},
    {"R", [](size_t place) { return place >= 5; }},
    {"E", [](size_t place) { return place % 2 == 0; }},
    {"O", [](size_t place) { return place % 2 == 1; }},
};

}  // namespace

Json squadFight(Side& squad, Fighter& giant, int blows) {
    Json steps = Json::list();
    for (int blow = 0; blow < blows && giant.stands() && standing(squad); ++blow) {
        bool isGiant = roll(3) == 0, isOne = roll(4) == 0;
        size_t one = drawStanding(squad);
        const Group& group = groups[squad.size() > 5 ? roll(std::size(groups)) : 0];
        Json step{{"att", isGiant ? "D" : "P"},
                  {"type", isOne || isGiant ? "I" : group.code},
                  {"idx", static_cast<int>(one) + 1}};
        int sum = 0;
        for (size_t i = 0; i < squad.size(); ++i) {
            std::string number = std::to_string(i + 1);
            int damage = 0;
            if (isGiant && squad[i].stands() && (i == one || roll(2)))
                damage = strike(giant, squad[i], drawKind(giant, 0), blow).damage;
            if (!isGiant && squad[i].stands() && (isOne ? i == one : group.has(i)))
                sum += strike(squad[i], giant, drawKind(squad[i], 0), blow).damage;
            step["rec" + number] = 0;
            step["dmg" + number] = damage;
            step["hp" + number] = squad[i].hp;
        }
        step["damage"] = sum;
        step["mHp"] = giant.hp;
        steps.elements().push_back(std::move(step));
    }
    return steps;
}

// --- a raid -----------------------------------------------------------------------------------------------

Json raidFight(Fighter& dragon, Fighter& boss, int blows) {
    static constexpr const char* codes[][3] = {{"N", "D", "M"}, {"C", "CD", "CM"}, {"N2", "N2D", "N2M"}};
    Json steps = Json::list();
    bool isDragon = true;
    for (int blow = 0; blow < blows && dragon.stands() && boss.stands(); ++blow) {
        Fighter &striker = isDragon ? dragon : boss, &struck = isDragon ? boss : dragon;
        Kind kind = drawKind(striker, isDragon ? 4 : 0);
        Hurt hurt = strike(striker, struck, kind, blow);
        if (hurt.guard == Dodged)
            hurt.damage = striker.att * 100 / (100 + struck.def);  // what it has escaped
        steps.elements().push_back(Json{{"att", isDragon ? "C" : "S"},
                                        {"type", codes[kind][hurt.guard]},
                                        {"damage", hurt.damage},
                                        {"hp", struck.hp}});
        isDragon = isNext(isDragon);
    }
    return steps;
}

}  // namespace server
