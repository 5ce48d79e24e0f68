#include "Classes/Model/Dragon/Strength.h"

#include "Classes/Model/Item/Item.h"

#include <algorithm>

void addStats(Params& params, Dragon& dragon, StrengthForm form, const std::string& ending) {
    auto add = [&](const char* name, int value) {
        params.emplace_back(name + ending, std::to_string(value));
    };
    bool isLeft = form == StrengthForm::Left, isTotal = isLeft || form == StrengthForm::Totals;
    bool isArena = form == StrengthForm::Alone || form == StrengthForm::InTeam;
    add("dragon_no", dragon.getNo());
    add("level", dragon.getLevel());
    if (isTotal) {
        add("hp", isLeft ? dragon.getHp() : dragon.getTotalHp());
        add("att", dragon.getTotalAtt());
        add("def", dragon.getTotalDef());
    } else {
        add("hp", dragon.getHp());
        add("hp_add", dragon.getBonusHp());
        add("att", dragon.getAtt());
        add("att_add", dragon.getBonusAtt());
        add("def", dragon.getDef());
        add("def_add", dragon.getBonusDef());
    }
    add("criticalPlus", isTotal ? dragon.getTotalCri() : dragon.getBonusCritical());
    add("feePlus", isTotal ? dragon.getTotalDodge() : dragon.getBonusDodge());
    add("capsule", dragon.getCapsule());
    if (form != StrengthForm::Alone)
        params.emplace_back("type" + (ending.empty() ? "1" : ending), dragon.getTypeStr());
    if (!isArena) return;
    add("skin", dragon.getSkin());
    // Known since the bonuses above were asked for.
    add("changeHp", dragon.getChangeHp());
    add("changeAtt", dragon.getChangeAtt());
    add("changeDef", dragon.getChangeDef());
    add("changeCritical", dragon.getChangeCritical());
    add("changeFee", dragon.getChangeDodge());
}

Ref<Dragon> readFighter(const Reply& reply, size_t place) {
    constexpr std::array inItsPlace{1, 4, 5};
    std::string ending = place ? std::to_string(place + 1) : "";
    auto number = [&](const char* name) { return believable(reply.integer((name + ending).c_str())); };
    Ref<Dragon> dragon = Dragon::getDragon(number("dragon_no"));
    std::string name = dragon ? reply.text("name") : "Data Fail";
    if (!dragon) dragon = Dragon::getDragon(inItsPlace.at(place));
    if (!dragon) dragon = Dragon::create();
    dragon->setUserName(name.empty() ? " " : name);
    dragon->setLevel(number("level"));
    dragon->setHp(number("hp"));
    dragon->setAddHp(number("hp_add"));
    dragon->setInitialHp(dragon->getHp() - dragon->getAddHp());
    dragon->setAtt(number("att"));
    dragon->setAddAtt(number("att_add"));
    dragon->setDef(number("def"));
    dragon->setAddDef(number("def_add"));
    dragon->setCriticalPlus(number("criticalPlus"));
    dragon->setFeePlus(number("feePlus"));
    dragon->setPoint(reply.integer("point"));
    dragon->setRank(reply.integer("rank"));
    dragon->setWinCnt(believable(reply.integer("win_cnt")));
    dragon->setCapsule(number("capsule"));
    dragon->setSkin(number("skin"));
    dragon->setChanges({.hp = number("changeHp") != 0,
                        .att = number("changeAtt") != 0,
                        .def = number("changeDef") != 0,
                        .critical = number("changeCritical") != 0,
                        .dodge = number("changeFee") != 0});
    return dragon;
}

Dragon* readLent(const Reply& member, Dragon::Owner owner, int tag) {
    static constexpr const char* gems[] = {"d_g1", "d_g2", "d_g3", "d_g4", "d_g5"};
    auto number = [&](const char* name) { return believable(member.integer(name)); };
    Dragon* dragon = Dragon::getDragon(number("d_no"));
    if (!dragon) return nullptr;
    dragon->setOwner(owner);
    dragon->setTag(tag);
    dragon->setFriendNo(member.integer(owner == Dragon::Owner::Bot ? "botNo" : "f_no"));
    dragon->setFriendNick(member.text("nick"));
    dragon->setNotChosen(number("not_chosen"));
    dragon->setHp(number("d_hp"));
    dragon->setInitialHp(dragon->getHp());
    dragon->setAtt(number("d_att"));
    dragon->setDef(number("d_def"));
    for (int slot = 0; const char* gem : gems) dragon->setGem(slot++, number(gem));
    dragon->setLevel(number("d_lv"));
    dragon->setAcc(0, number("d_ac"));
    dragon->setCapsule(number("d_cs"));
    dragon->setElementNo(Item::elementNo[static_cast<size_t>(dragon->getType()) - 1]);
    return dragon;
}

std::vector<std::vector<TeamBonus>> bonusesOf(const std::vector<Ref<Dragon>>& team) {
    static constexpr std::string_view elements = "EWFwLD";
    static constexpr std::optional<TeamBonus::Kind> lent[] = {TeamBonus::Defence,   TeamBonus::Dodge,
                                                              TeamBonus::Critical,  {},
                                                              TeamBonus::HitPoints, TeamBonus::Attack};
    constexpr size_t most = 2;
    std::vector<std::array<int, 5>> percents(team.size());
    for (size_t i = 0; i < team.size(); ++i)
        for (size_t j = i + 1; j < team.size(); ++j) {
            size_t one = elements.find(team[i]->getTypeStr()), other = elements.find(team[j]->getTypeStr());
            if (one == elements.npos || other == elements.npos || (one + other) % 2 == 0) continue;
            int percent = elements[one] == 'w' || elements[other] == 'w' ? 50 : 25;
            for (size_t element : {one, other})
                if (lent[element])
                    percents[i][*lent[element]] += percent, percents[j][*lent[element]] += percent;
        }
    std::vector<std::vector<TeamBonus>> bonuses(team.size());
    for (size_t i = 0; i < team.size(); ++i)
        for (TeamBonus::Kind kind : {TeamBonus::HitPoints, TeamBonus::Attack, TeamBonus::Defence,
                                     TeamBonus::Critical, TeamBonus::Dodge})
            if (percents[i][kind] > 0 && bonuses[i].size() < most)
                bonuses[i].push_back({kind, percents[i][kind]});
    return bonuses;
}

void apply(const std::vector<TeamBonus>& bonuses, Dragon& dragon) {
    std::array<int, 5> percents{};
    for (auto [kind, percent] : bonuses) percents[kind] = percent;
    dragon.setHpBuf(percents[TeamBonus::HitPoints]);
    dragon.setAttBuf(percents[TeamBonus::Attack]);
    dragon.setDefBuf(percents[TeamBonus::Defence]);
    dragon.setCriticalBuf(percents[TeamBonus::Critical]);
    dragon.setDodgeBuf(percents[TeamBonus::Dodge]);
}
