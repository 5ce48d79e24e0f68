#include "Classes/Manager/StateDocument.h"

#include <algorithm>
#include <cctype>

namespace state {

using enum Shape;
static constexpr auto insert = Write::Insert, update = Write::Update;
static constexpr bool required = true, optional = false;

static std::vector<Section> table() {
    return {
        {"USER", 1, 15, Row, "TB_USER",
         "FIRST_EGG FIRST_DRAGON OPEN_DUNGEON FIRST_STUN OPEN_BOX OPEN_BOX_DATE CASH_CHAR MONEY_CHAR HEALTH "
         "RANK_POINT TOTAL_RANK_POINT RANK FIRST_ELEMENT TRANS_COUNT B_MISSION",
         Write::UpdateAll, required, Legacy::Required},
        {"BOOK", 2, 1, Rows, "TB_DRAGON_BOOK", "D_NO D_EGG_GET D_CHILD1_GET D_CHILD2_GET D_AUDLT_GET", insert,
         required, Legacy::Optional},
        {"DRAGONS", 3, 2, Rows, "TB_MYDRAGONS",
         "D_NO D_FOOD=100 D_VISIBLE D_EXP D_HP D_ATT D_DEF D_Stun D_GEM1 D_GEM2 D_GEM3 D_GEM4 D_GEM5 "
         "D_LEVEL=1 "
         "D_CLEAR_BOSS1 D_CLEAR_BOSS2 D_CLEAR_BOSS3 D_CLEAR_BOSS4 D_CLEAR_BOSS5 D_ACC1 D_ACC2 D_ACC3 "
         "D_HP_PREV "
         "D_ATT_PREV D_DEF_PREV D_TAG D_CLEAR_BOSS6 D_CAPSULE D_CURE D_SKIN D_MAGIC1:text D_MAGIC2:text "
         "D_CRAZY",
         insert, required, Legacy::Required},
        {"ITEM", 4, 3, Rows, "TB_USED_ITEMS", "ITEM_NO ITEM_CNT", insert, required, Legacy::Required},
        {"ITEM_EGGS", 5, 4, Rows, "TB_GET_EGGS", "D_NO D_CNT", insert, required, Legacy::Required},
        {"ITEM_GEMS", 6, 5, Rows, "TB_USED_GEMS", "ITEM_NO ITEM_CNT", insert, required, Legacy::Required},
        {"ITEM_ETCS", 7, 6, Rows, "TB_ETCS", "ITEM_NO ITEM_CNT", insert, required, Legacy::Required},
        {"QUESTS", 8, 8, Rows, "TB_QUESTS", "Q_NO Q_CURRENT Q_CLEAR", update, required, Legacy::Required},
        {"ACCESSORIES", 9, 7, Rows, "TB_ACCESSORIES", "ITEM_TAG ITEM_NO ITEM_CNT ITEM_RATE", insert, required,
         Legacy::Required},
        {"SCENARIO", 10, 10, Number, "TB_SCENARIO", "SCENARIO_STATUS", insert, optional, Legacy::Optional,
         -2},
        {"SCENARIO_V2", 11, 11, Rows, "TB_SCENARIOS", "SCENARIO_NO SCENARIO_STATUS", insert, optional,
         Legacy::Optional},
        {"PORTAL", 12, 12, Number, "TB_PORTAL", "PORTAL_OPEN"},
        {"FRIENDLY_RATE", 13, 13, Flat, "TB_MY_FRIENDLY_RATE", "LEVEL FRIENDLY_RATE"},
        {"CARD", 14, 9, Rows, "TB_MYCARD", "CARD_NO CARD_CNT", insert, optional, Legacy::Required},
        {"TOURNAMENT", 15, 14, Number, "TB_TOURNAMENT_DATA", "T_NO"},
        {"CARDTRADE", 16, 16, Flat, "TB_CARD_TRADE", "CARD_CODE:text"},
        {"BREED", 17, 17, Row, "TB_DRAGON_BREED", "DRAGON_TAG1 DRAGON_TAG2 BREED_TIME:time SPECIAL"},
        {"WAR_STATUS", 18, 18, Rows, "TB_WAR_STATUS", "WAR_NO IN_WAR"},
        {"RAID", 19, 19, Rows, "TB_RAID_INFO", "RAID_NO RAID_POINT RAID_DAMAGE"},
        {"ITEM_EVENT", 20, 20, Rows, "TB_EVENT_ITEMS", "ITEM_NO ITEM_CNT"},
        {"DUNGEON_DRAGON", 21, 21, Row, "TB_DUNGEON_DRAGON",
         "D_NO D_FOOD=100 D_EXP D_HP_REMAIN D_HP D_ATT D_DEF D_GEM1 D_GEM2 D_GEM3 D_GEM4 D_GEM5 D_LEVEL=1 "
         "D_ACC1 "
         "D_ACC2 D_ACC3 D_TAG D_CAPSULE"},
        {"DUNGEON_INFO", 22, 22, Row, "TB_DUNGEON_INFO",
         "STAGE FIGHT_RESULT STAGE_BG1 STAGE_BG2 STAGE_BG3 STAGE_BG4 REWARD_ITEM1 REWARD_ITEM2 REWARD_ITEM3 "
         "REWARD_ITEM4 CONTINUE BEST_LEVEL"},
        {"DUNGEON_BUF_INFO", 23, 23, Row, "TB_DUNGEON_BUF",
         "ATK_BUF_AMOUNT DEF_BUF_AMOUNT GOLD_BUF_AMOUNT BUF_TURN"},
        {"DUNGEON_ITEMS", 24, 24, Rows, "TB_DUNGEON_ITEMS", "ITEM_NO ITEM_CNT"},
        {"HONOR", 25, 25, Rows, "TB_HONOR", "HONOR_NO HONOR_CNT HONOR_LEVEL", update},
        {"TITLE", 26, 26, Rows, "TB_TITLE", "TITLE_NO TITLE_GET TITLE_CHECK", update},
        {"CARD_CODE", 27, 27, Rows, "TB_CARD_CODE", "CARD_CODE:text"},
        {"EGG_PIECE", 28, 29, Rows, "TB_EGG_PIECE", "EGG_NO PIECE_1 PIECE_2 PIECE_3 PIECE_4 PIECE_5", update},
        {"ENCHANT_ITEM", 30, 31, Rows, "TB_ENCHANT_ITEM", "ITEM_TAG ADD_ABILITY CUR_VALUE:real GRADE"},
        {"EGG_PIECE_CODE", 31, 30, Rows, "TB_EGGPIECE_CODE", "CODE_TAG EGG_NO PIECE_NO CODE_TEXT:text"},
        {"MINIGAME_ITEM", 32, 32, Rows, "TB_MINIGAME_ITEM", "ITEM_NO ITEM_CNT"},
        {"ZEZAD_SCENARIO", 33, 33, Rows, "TB_ZEZAD_SCENARIO", "STATUS FIGHT WIN PIECE2 PIECE3"},
        {"USE_LVDOWN", 34, 34, Rows, "TB_USER", "DOWN_CNT UP_CNT", Write::UpdateAll},
        {"BASIC_TUTORIAL", 35, 35, Rows, "TB_NEW_TUTORIAL",
         "TUTORIAL_NUM TUTORIAL_BEGIN CARD_GET CARD_CLEAR"},
        {"ITEM_ENCHANT_INFO", 36, 36, Rows, "TB_ITEM_ENCHANT_INFO",
         "ITEM_TAG ITEM_NO RETRY_COUNT PREV_VALUE:real OK_CLICKED"},
        {"GUILD_BUF", 37, 37, Rows, "TB_GUILD_BUF_STATE", "BUF_NO BUF_LEVEL"},
        {"GUILD_MISSION", 38, 38, Rows, "TB_GUILD_MISSION",
         "r_no MISSION_TYPE:text TYPE_NO CUR_CNT TOTAL_CNT"},
        {"EXCHANGES", 0, 0, Rows, "TB_EXCHANGES", "KEY:text NAME:text FORM:text PRICE:text REASON:text"},
        {"RECEIPTS", 0, 0, Rows, "TB_RECEIPTS", "KEY:text"},
        {"SPIRITS", 39, 40, Rows, "TB_MYSPIRITS",
         "spirit_keyno=1 spirit_no=1 level=1 exp degree=1 element turncount=7 health=50 damage=25 "
         "skilltype=1 "
         "cost=60 enchance=1 enchance_val *passives dragon_tag is_dragon_tag"},
        {"SKY_RETAIN", 41, 41, Row, "TB_SKY_RETAIN", "avail_inven"},
        {"TOWER_ITEM", 42, 42, Rows, "TB_TOWER_ITEMS", "ITEM_NO ITEM_CNT"},
        {"SKY_SCENARIO", 43, 42, Number, "TB_SKY_SCENARIO", "PARAM"},
        {"SCENARIO_PKG", 44, 43, Number, "TB_SCENARIO_PACKAGE", "PARAM"},
        {"GIFT_POINT", 45, 44, Number, "TB_GIFT_POINT", "POINT"},
        {"MAPLE_EVENT", 46, 45, Rows, "TB_MAPLE_EVENT",
         "MAPLE_COUNT CHECK_1 CHECK_2 CHECK_3 CHECK_4 CHECK_5 CHECK_6 CHECK_7 CHECK_8 CHECK_9 CHECK_10 "
         "CHECK_11 "
         "CHECK_12"},
        {"DIA", 47, 46, Rows, "TB_DIA_FREE", "G_NO"},
        {"SKY_MAZE_ITEM", 48, 47, Rows, "TB_SKYMAZE_ITEM", "ITEM_NO ITEM_CNT"},
        {"SCENARIO_EGG", 49, 48, Rows, "TB_SCENARIO_EGG_PIECE", "PART_NO"},
    };
}

static std::string legacyName(const std::string& column) {
    if (column == "D_AUDLT_GET") return "d_adult_get";
    if (column == "CASH_CHAR") return "cash";
    if (column == "MONEY_CHAR") return "money";
    std::string name = column;
    std::transform(name.begin(), name.end(), name.begin(), [](unsigned char c) { return std::tolower(c); });
    return name;
}

static Column parseColumn(std::string_view text) {
    if (text == "*passives") return {Column::Passives};
    size_t end = std::min(text.find_first_of("=:"), text.size());
    Column column{Column::Integer, std::string(text.substr(0, end))};
    column.legacyName = legacyName(column.name);
    if (text.substr(end) == ":text") column.type = Column::Text;
    else if (text.substr(end) == ":time") column.type = Column::Time;
    else if (text.substr(end) == ":real") column.type = Column::Real;
    else if (text.substr(end) == ":digits") column.type = Column::Digits;
    else if (end < text.size()) column.none = std::stoi(std::string(text.substr(end + 1)));
    return column;
}

static std::string writeStatement(const Section& section, const std::vector<std::string>& names) {
    std::string into, values, set;
    for (size_t i = 0; i < names.size(); ++i) {
        std::string number = "?" + std::to_string(i + 1);
        into += (i ? ", " : "") + names[i];
        values += (i ? ", " : "") + number;
        if (i || section.how == Write::UpdateAll)
            set += (set.empty() ? "" : ", ") + names[i] + " = " + number;
    }
    std::string target = section.table;
    switch (section.how) {
    case Write::Insert:  // a row that stands there twice must not keep the player out
        return "INSERT OR REPLACE INTO " + target + " (" + into + ") VALUES (" + values + ")";
    case Write::Update: return "UPDATE " + target + " SET " + set + " WHERE " + names[0] + " = ?1";
    case Write::UpdateAll: return "UPDATE " + target + " SET " + set;
    }
    return {};
}

static Section prepare(Section section, const char* exportOperation = "DBManager::getUserDataJson") {
    std::vector<std::string> names;
    for (std::string_view rest = section.columnText; !rest.empty();) {
        std::string_view word = rest.substr(0, rest.find(' '));
        rest.remove_prefix(std::min(rest.size(), word.size() + 1));
        section.columns.push_back(parseColumn(word));
        if (section.columns.back().type != Column::Passives) names.push_back(section.columns.back().name);
    }
    section.select = "SELECT ";
    for (size_t i = 0; i < names.size(); ++i) section.select += (i ? ", " : "") + names[i];
    section.select += " FROM " + std::string(section.table);
    section.count = "SELECT count(*) FROM " + std::string(section.table);
    section.write = writeStatement(section, names);
    section.exportTag = exportOperation + std::to_string(section.exportNumber);
    section.restoreTag = "_" + std::to_string(section.restoreNumber);
    return section;
}

const std::vector<Section>& sections() {
    static const auto& all = *new std::vector<Section>([] {
        auto list = table();
        for (auto& section : list) section = prepare(std::move(section));
        return list;
    }());
    return all;
}

const Section& movementLog() {
    static const auto& log =
        *new Section(prepare({"LOGS2", 1, 0, Rows, "TB_USE_LOG2",
                              "ITEM_TYPE:text ITEM_NO COUNT USAGE:text TOTAL:digits LOG:text REG_DATE:text"},
                             "DBManager::getUserLog2"));
    return log;
}

const Section& levelLog() {
    static const auto& log = *new Section(
        prepare({"LOGS3", 1, 0, Rows, "TB_LV_LOG",
                 "D_NAME:text D_TAG D_LEVEL:text D_STAT_PREV:text D_STAT:text LOG:text REG_DATE:text"},
                "DBManager::getLevelUpLog"));
    return log;
}

const Section& diamondLog() {
    static const auto& log = *new Section(
        prepare({"LOGS", 2, 0, Rows, "TB_DIA_USE_LOG", "LOG:text REG_DATE:text"}, "DBManager::getUserLog"));
    return log;
}

bool isSpiritSection(const Section& section) { return section.exportNumber >= 39; }
bool isForKeys(const Section& section) { return section.exportNumber == 0; }

}  // namespace state
