#include "Classes/Model/World/Monster.h"

#include "Classes/Manager/Random.h"
#include "Classes/Model/World/Catalogue.h"
#include "engine/base/text.h"

#include <algorithm>

// --- the catalogue ----------------------------------------------------------------------------------

bool Monster::updateMonsterDataSet(const Reply& rows) {
    using Table = CatalogueTable;
    static const Table table("TB_MONSTERS_NEW", {
                                                    {"MONSTER_NO"},
                                                    {"MONSTER_NAME", Table::Text},
                                                    {"MONSTER_COMMENT", Table::Text, ""},  // not sent
                                                    {"MONSTER_HP"},
                                                    {"MONSTER_HP_WEIGHT"},
                                                    {"MONSTER_ATT"},
                                                    {"MONSTER_ATT_WEIGHT"},
                                                    {"MONSTER_DEF"},
                                                    {"MONSTER_DEF_WEIGHT"},
                                                    {"MONSTER_FIELD", Table::Text},
                                                    {"MONSTER_PHOTO_URL", Table::Text},
                                                    {"MONSTER_TALK_INTRO", Table::Text},
                                                    {"MONSTER_TALK_F_START", Table::Text},
                                                    {"MONSTER_TALK_ATT1", Table::Text},
                                                    {"MONSTER_TALK_ATT2", Table::Text},
                                                    {"MONSTER_TALK_ATT3", Table::Text},
                                                    {"MONSTER_TALK_DEF1", Table::Text},
                                                    {"MONSTER_TALK_DEF2", Table::Text},
                                                    {"MONSTER_TALK_FEE", Table::Text},
                                                    {"MONSTER_TALK_F_END", Table::Text},
                                                    {"MONSTER_TALK_RUN", Table::Text},
                                                    {"MONSTER_DROP_GOLD"},
                                                    {"MONSTER_EXP"},
                                                    {"MONSTER_DROP_ITEM", Table::Text},
                                                });
    return table.store("Monster::updateMonsterDataSet", rows);
}

bool Monster::updateWarMonsterDataSet(const Reply& rows) {
    constexpr auto number = CatalogueTable::Number;
    static const CatalogueTable table("TB_WAR_MONSTER", {{"MONSTER_NO"},
                                                         {"MONSTER_RAND_MIN", number, "rand_min"},
                                                         {"MONSTER_RAND_MAX", number, "rand_max"},
                                                         {"MONSTER_HP_RATIO", number, "hp_ratio"},
                                                         {"MONSTER_ATK_RATIO", number, "atk_ratio"},
                                                         {"MONSTER_DEF_RATIO", number, "def_ratio"},
                                                         {"MONSTER_GEM_ADD", number, "gem_add"}});
    return table.store("Monster::updateWarMonsterDataSet", rows);
}

Monster* Monster::createWithMonsterNo(int no) {
    Monster* monster = create();
    (void)db::each(
        "Monster::createWithMonsterNo",
        "SELECT MONSTER_NO, MONSTER_NAME, MONSTER_FIELD, MONSTER_PHOTO_URL, MONSTER_DROP_ITEM, MONSTER_HP, "
        "MONSTER_ATT, MONSTER_DEF, MONSTER_HP_WEIGHT, MONSTER_ATT_WEIGHT, MONSTER_DEF_WEIGHT, MONSTER_EXP, "
        "MONSTER_DROP_GOLD, MONSTER_TALK_INTRO, MONSTER_TALK_F_START, MONSTER_TALK_ATT1, MONSTER_TALK_ATT2, "
        "MONSTER_TALK_ATT3, MONSTER_TALK_DEF1, MONSTER_TALK_DEF2, MONSTER_TALK_FEE, MONSTER_TALK_F_END, "
        "MONSTER_TALK_RUN FROM TB_MONSTERS_NEW WHERE MONSTER_NO = ?",
        [&](const db::Row& row) {
            Monster& m = *monster;
            int next = row.read(0, m.no, m.name, m.field, m.photoUrl, m.dropItem, m.hp, m.att, m.def,
                                m.hpWeight, m.attWeight, m.defWeight, m.exp, m.dropGold);
            for (std::string& line : m.talk) line = row.text(next++);
            m.initialHp = m.hp;
        },
        no);
    return monster;
}

// --- chance -----------------------------------------------------------------------------------------

static std::vector<int> livingIn(std::string_view field) {
    return db::list(
        "Monster::createRandomMonster", "SELECT MONSTER_NO FROM TB_MONSTERS_NEW WHERE MONSTER_FIELD LIKE ?",
        [](const db::Row& row) { return row.integer(0); }, field);
}

static Monster* oneOf(const std::vector<int>& numbers) {
    return numbers.empty() ? Monster::create() : Monster::createWithMonsterNo(pick(numbers));
}

Monster* Monster::createRandomMonster(std::string_view field, int otherThan, int norThis) {
    std::vector<int> numbers = livingIn(field);
    if (otherThan > 0) std::erase_if(numbers, [&](int no) { return no == otherThan || no == norThis; });
    return oneOf(numbers);
}

std::vector<Ref<Monster>> Monster::createRandomMonsters(std::string_view field, int most) {
    std::vector<int> numbers = livingIn(field);
    std::vector<Ref<Monster>> monsters;
    while (!numbers.empty() && static_cast<int>(monsters.size()) < most) {
        monsters.push_back(oneOf(numbers));
        std::erase(numbers, monsters.back()->no);
    }
    return monsters;
}

Monster* Monster::createWarMonster(std::string_view field) {
    struct Scaled {
        int no;
        War war;
    };
    std::vector<Scaled> all = db::list(
        "Monster::createWarMonster",
        "SELECT MONSTER_NO, MONSTER_RAND_MIN, MONSTER_RAND_MAX, MONSTER_HP_RATIO, MONSTER_ATK_RATIO, "
        "MONSTER_DEF_RATIO, MONSTER_GEM_ADD FROM TB_MONSTERS_NEW JOIN TB_WAR_MONSTER USING (MONSTER_NO) "
        "WHERE MONSTER_FIELD LIKE ?",
        [](const db::Row& row) {
            Scaled one;
            row.read(0, one.no, one.war.randomLow, one.war.randomHigh, one.war.hpRatio, one.war.attRatio,
                     one.war.defRatio, one.war.gemBonus);
            return one;
        },
        field);
    if (all.empty()) return create();
    const Scaled& one = pick(all);
    Monster* monster = createWithMonsterNo(one.no);
    monster->war = one.war;
    return monster;
}

// --- what is heard of it ----------------------------------------------------------------------------

const std::string& Monster::getTalkAtt() const {
    return talk[static_cast<size_t>(randomInt(Attack1, Attack3))];
}

const std::string& Monster::getTalkDef() const {
    return talk[static_cast<size_t>(randomInt(Defence1, Defence2))];
}

// By monster number, from 0 on: which of the monsters' sounds it makes. 0: none.
constexpr int boss = -1;
constexpr int sounds[] = {
    0, 1,  2,  3,  2,  5,    6,  7,  8,  9,  2, 7,  12, 8,  14, 9,  12, 2,  5,  2,   // 0
    2, 0,  0,  0,  0,  2,    0,  0,  0,  9,  0, 0,  0,  0,  0,  0,  0,  0,  1,  14,  // 20
    0, 16, 18, 19, 20, 17,   17, 12, 16, 15, 9, 17, 17, 17, 1,  9,  1,  1,  9,  9,   // 40
    5, 2,  6,  8,  8,  6,    1,  9,  6,  3,  8, 7,  5,  4,  2,  1,  7,  12, 3,  18,  // 60
    2, 2,  14, 5,  2,  2,    2,  2,  2,  2,  2, 2,  2,  3,  2,  12, 18, 6,  18, 6,   // 80
    6, 2,  2,  6,  6,  6,    2,  2,  18, 6,  6, 18, 18, 12, 18, 18, 6,  7,  18, 6,   // 100
    6, 4,  7,  1,  10, 13,   9,  2,  5,  7,  1, 9,  5,  8,  4,  7,  1,  2,  11, 10,  // 120
    9, 5,  4,  0,  8,  boss, 1,  1,  1,  1,  1, 2,  2,  2,  2,  11, 11, 11, 11, 9,   // 140
};

void Monster::setMonsterSound() {
    int which = no > 0 && no < static_cast<int>(std::size(sounds)) ? sounds[no] : 0;
    if (which == boss) sound = "fx_boss.mp3";
    else if (which != 0) sound = format("mon%d.mp3", which);
}
