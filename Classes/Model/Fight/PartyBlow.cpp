/*
 * Rebuilds a party's fight with a giant from the steps a server tells. Each step is read on top of
 * the blow before it, because a step may leave out those it didn't touch, and damage may have to
 * be worked out from what was left before. The compact type code gives the kind of blow and the
 * guards; the form decides which hp and damage fields are read.
 */
#include "Classes/Model/Fight/PartyBlow.h"

#include <algorithm>
#include <string>

namespace {

// What "C2BM3" says: how it was struck, and how each took it. Only the first mark has no number.
struct Code {
    PartyBlow::Kind kind = Blow::Normal;
    std::array<Blow::Guard, 3> guards{};
    bool hasKind = false;
};

}  // namespace

// "C2BM3" begins with "C2", so the kind is AllOut and "BM3" remains. The "B" blocks for place 0,
// place 1 finds no mark of its own, and "M3" dodges for place 2.
static Code readCode(std::string_view code) {
    static constexpr struct {
        std::string_view begins;
        PartyBlow::Kind kind;
    } kinds[] = {{"C1", Blow::Critical}, {"C2", PartyBlow::AllOut}, {"D", Blow::Double}};
    Code read;
    for (auto& [begins, kind] : kinds)
        if (code.starts_with(begins)) {
            read.kind = kind, read.hasKind = true;
            code.remove_prefix(begins.size());
            break;
        }
    // Marks must come in the order of the places: one that doesn't fit the present place waits for
    // a later one.
    for (size_t place = 0; place < read.guards.size() && !code.empty(); ++place) {
        bool hasNumber = code.size() > 1 && code[1] >= '0' && code[1] <= '9';
        if ((code[0] != 'M' && code[0] != 'B') || hasNumber != (place > 0)) continue;
        if (hasNumber && code[1] != static_cast<char>('1' + place)) continue;
        read.guards[place] = code[0] == 'M' ? Blow::Dodged : Blow::Blocked;
        code.remove_prefix(hasNumber ? 2 : 1);
    }
    // Anything left over means the code wasn't understood, so all of it is dropped and the blow
    // counts as a normal hit.
    return code.empty() ? read : Code();
}

static std::string numbered(const char* name, size_t place) {
    return place == 0 ? name : name + std::to_string(place + 1);
}

// Whom the giant strikes: "D2" one, "D4" all.
static bool isAimedAt(std::string_view att, size_t place) {
    // "D2" fits place 1 only. Without a digit from 1 to 3, everyone is aimed at.
    return att.size() != 2 || att[1] < '1' || att[1] > '3' || att[1] == static_cast<char>('1' + place);
}

static PartyBlow readBlow(const Reply& step, PartySteps form, const PartyBlow& before) {
    PartyBlow blow;
    std::string att = step.text("att");
    Code code = readCode(step.text("type"));
    // The clamp keeps a dragon's blow from getting 0, which stands for the giant.
    blow.by = att == "P" ? std::clamp(step.integer("attDragon"), 1, 3) : 0;
    blow.kind = code.kind;
    blow.giant.hp = before.giant.hp;
    blow.giant.isStruck = !blow.isByGiant();
    if (!blow.isByGiant()) blow.giant.guard = code.guards[0];
    int aims = static_cast<int>(isAimedAt(att, 0)) + isAimedAt(att, 1) + isAimedAt(att, 2);
    for (size_t i = 0; i < blow.party.size(); ++i) {
        PartyBlow::Side& dragon = blow.party[i];
        dragon.hp = before.party[i].hp;
        dragon.isStruck = blow.isByGiant() && isAimedAt(att, i) && dragon.hp > 0;
        // A mark without a number is that of the only one struck, or, without a kind of blow, of all.
        bool isFirst = aims == 1 || !code.hasKind;
        if (dragon.isStruck) dragon.guard = code.guards[isFirst ? 0 : i];
    }
    auto lower = [](PartyBlow::Side& side, int hp, int damage) { side.damage = damage, side.hp = hp; };
    if (form == PartySteps::OfWhoWasHit) {
        if (!blow.isByGiant()) lower(blow.giant, step.integer("hp"), step.integer("damage"));
        for (size_t i = 0; i < blow.party.size(); ++i) {
            size_t place = aims == 1 ? 0 : i;
            if (blow.party[i].isStruck)
                lower(blow.party[i], step.integer(numbered("hp", place).c_str()),
                      step.integer(numbered("damage", place).c_str()));
        }
        return blow;
    }
    // The damage is the loss since the blow before: from 100 to 70 it is 30, and from 70 to 100 it
    // is 0, not negative.
    auto leave = [&](PartyBlow::Side& side, int hp) { lower(side, hp, std::max(0, side.hp - hp)); };
    leave(blow.giant, step.integer("hp4"));
    for (size_t i = 0; i < blow.party.size(); ++i) {
        leave(blow.party[i], step.integer(numbered("hp", i).c_str()));
        // Where nobody is named, who has lost nothing was left alone.
        blow.party[i].isStruck &= blow.party[i].damage > 0 || blow.party[i].guard != Blow::Hit;
        // Here even the first place has its number, "rec1", while its hp is plain "hp".
        blow.party[i].healed = step.integer(("rec" + std::to_string(i + 1)).c_str());
    }
    return blow;
}

std::deque<PartyBlow> readPartyBlows(const Reply& process, PartySteps form, std::array<int, 3> party,
                                     int giant) {
    std::deque<PartyBlow> blows;
    PartyBlow last;
    for (size_t i = 0; i < party.size(); ++i) last.party[i].hp = party[i];
    last.giant.hp = giant;
    for (Reply step : process) blows.push_back(last = readBlow(step, form, last));
    return blows;
}
