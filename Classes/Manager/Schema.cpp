#include "Classes/Manager/Schema.h"

namespace schema {

static constexpr bool always = false, spirits = true;
static constexpr const char *kept = nullptr, *emptied = "";

// In this order a new file gets them. A column that an older file lacks is added at its next opening: so a
// new column needs a default, and nothing else.
static const Table all[] = {
    // The monster catalogue, keyed by monster number.
    {"TB_MONSTERS_NEW", always, kept, R"(
MONSTER_NO integer NOT NULL primary key,
MONSTER_NAME varchar(255) NOT NULL,
MONSTER_COMMENT text NOT NULL,
MONSTER_HP integer NOT NULL,
MONSTER_HP_WEIGHT integer NOT NULL,
MONSTER_ATT integer NOT NULL,
MONSTER_ATT_WEIGHT integer NOT NULL,
MONSTER_DEF integer NOT NULL,
MONSTER_DEF_WEIGHT integer NOT NULL,
MONSTER_FIELD varchar(5) NOT NULL,
MONSTER_PHOTO_URL varchar(255) NULL,
MONSTER_TALK_INTRO text NOT NULL,
MONSTER_TALK_F_START text NOT NULL,
MONSTER_TALK_ATT1 text NULL,
MONSTER_TALK_ATT2 text NULL,
MONSTER_TALK_ATT3 text NULL,
MONSTER_TALK_DEF1 text NULL,
MONSTER_TALK_DEF2 text NULL,
MONSTER_TALK_FEE text NULL,
MONSTER_TALK_F_END text NULL,
MONSTER_TALK_RUN text NULL,
MONSTER_DROP_GOLD integer NOT NULL,
MONSTER_EXP integer NOT NULL,
MONSTER_DROP_ITEM varchar(5) NULL)"},
    // The dragon catalogue, keyed by species number D_NO.
    {"TB_DRAGONS_NEW", always, kept, R"(
D_NO integer NOT NULL primary key,
D_NAME varchar(255) NOT NULL,
D_COMMENT text NOT NULL,
D_HP varchar(100) NOT NULL,
D_HP_WEIGHT varchar(100) NOT NULL,
D_ATT varchar(100) NOT NULL,
D_ATT_WEIGHT varchar(100) NOT NULL,
D_DEF varchar(100) NOT NULL,
D_DEF_WEIGHT varchar(100) NOT NULL,
D_TYPE varchar(10) NOT NULL,
D_CAPSULE_TYPE integer NOT NULL DEFAULT 0,
D_CAPSULE_STEP integer NOT NULL DEFAULT 0,
D_IMAGE varchar(255) NOT NULL,
D_CHILD1_PADDING_X integer NOT NULL DEFAULT 0,
D_CHILD1_PADDING_Y integer NOT NULL DEFAULT 0,
D_CHILD1_TEAM_PADDING_X integer NOT NULL DEFAULT 0,
D_CHILD1_TEAM_PADDING_Y integer NOT NULL DEFAULT 0,
D_CHILD2_PADDING_X integer NOT NULL DEFAULT 0,
D_CHILD2_PADDING_Y integer NOT NULL DEFAULT 0,
D_CHILD2_TEAM_PADDING_X integer NOT NULL DEFAULT 0,
D_CHILD2_TEAM_PADDING_Y integer NOT NULL DEFAULT 0,
D_ADULT_PADDING_X integer NOT NULL DEFAULT 0,
D_ADULT_PADDING_Y integer NOT NULL DEFAULT 0,
D_ADULT_TEAM_PADDING_X integer NOT NULL DEFAULT 0,
D_ADULT_TEAM_PADDING_Y integer NOT NULL DEFAULT 0,
D_CAPSULE_PADDING_X integer NOT NULL DEFAULT 0,
D_CAPSULE_PADDING_Y integer NOT NULL DEFAULT 0,
D_CAPSULE_TEAM_PADDING_X integer NOT NULL DEFAULT 0,
D_CAPSULE_TEAM_PADDING_Y integer NOT NULL DEFAULT 0,
D_CAPSULE2_PADDING_X integer NOT NULL DEFAULT 0,
D_CAPSULE2_PADDING_Y integer NOT NULL DEFAULT 0,
D_CAPSULE2_TEAM_PADDING_X integer NOT NULL DEFAULT 0,
D_CAPSULE2_TEAM_PADDING_Y integer NOT NULL DEFAULT 0,
D_COLO_PADDING_X integer NOT NULL DEFAULT 0,
D_COLO_PADDING_Y integer NOT NULL DEFAULT 0,
D_COLO_CAPSULE_PADDING_X integer NOT NULL DEFAULT 0,
D_COLO_CAPSULE_PADDING_Y integer NOT NULL DEFAULT 0,
D_COLO_CAPSULE2_PADDING_X integer NOT NULL DEFAULT 0,
D_COLO_CAPSULE2_PADDING_Y integer NOT NULL DEFAULT 0,
D_SPECIAL integer NOT NULL DEFAULT 0,
D_MUSIC integer NOT NULL DEFAULT 0,
D_ADULT_EFFECT_X1 integer NOT NULL DEFAULT 0,
D_ADULT_EFFECT_X2 integer NOT NULL DEFAULT 0,
D_ADULT_EFFECT_Y1 integer NOT NULL DEFAULT 0,
D_ADULT_EFFECT_Y2 integer NOT NULL DEFAULT 0,
D_CAPSULE2_EFFECT_X1 integer NOT NULL DEFAULT 0,
D_CAPSULE2_EFFECT_X2 integer NOT NULL DEFAULT 0,
D_CAPSULE2_EFFECT_Y1 integer NOT NULL DEFAULT 0,
D_CAPSULE2_EFFECT_Y2 integer NOT NULL DEFAULT 0,
D_USE_LV integer NOT NULL DEFAULT 0,
D_BOOK_SPECIAL integer NOT NULL DEFAULT 1,
D_ELEMENT_BLOCK integer NOT NULL DEFAULT 1,
D_BREED_BLOCK integer NOT NULL DEFAULT 1,
D_ADVENTURE_BLOCK integer NOT NULL DEFAULT 1,
D_REGG_BLOCK integer NOT NULL DEFAULT 1,
D_EGGCOMB_BLOCK integer NOT NULL DEFAULT 1,
D_CBREED integer NOT NULL DEFAULT 0,
D_CAPSULE_POS varchar(5) NOT NULL DEFAULT '0',
D_CAPSULE_WAR_EFFECT integer NOT NULL DEFAULT 0,
D_CAPSULE2_WAR_EFFECT integer NOT NULL DEFAULT 0,
D_CAPSULE_START_POS integer NOT NULL DEFAULT 0)"},
    // The item catalogue, keyed by item number.
    {"TB_ITEMS_NEW", always, kept, R"(
ITEM_NO integer NOT NULL primary key,
ITEM_NAME varchar(255) NOT NULL,
ITEM_COMMENT text NULL,
TYPE varchar(10) NOT NULL,
D_STATUS varchar(10) NOT NULL,
D_RATE varchar(10) NOT NULL,
PRICE integer NOT NULL,
MONEY_TYPE varchar(255) NOT NULL,
PHOTO_URL varchar(255) NULL,
SELLER_TYPE varchar(10) NOT NULL DEFAULT '',
SHOP_LIST_ORDER integer NOT NULL DEFAULT 0,
F_RATE integer NOT NULL DEFAULT 0)"},
    // The weighted random tables, one row per value of a table key.
    {"TB_RANDOM", always, kept, R"(
RAND_KEY varchar(255) NOT NULL,
VAL integer NOT NULL,
WEIGHT integer NOT NULL,
PRIMARY KEY (RAND_KEY, VAL))"},
    // One row per owned dragon.
    {"TB_MYDRAGONS", always, emptied, R"(
D_NO integer NOT NULL,
D_FOOD varchar(11) NOT NULL DEFAULT '0',
D_VISIBLE integer NOT NULL DEFAULT 0,
D_EXP integer NULL,
D_HP integer NULL,
D_ATT integer NULL,
D_DEF integer NULL,
D_Stun integer NULL DEFAULT 0,
D_GEM1 integer NOT NULL DEFAULT 0,
D_GEM2 integer NOT NULL DEFAULT 0,
D_GEM3 integer NOT NULL DEFAULT 0,
D_GEM4 integer NOT NULL DEFAULT 0,
D_GEM5 integer NOT NULL DEFAULT 0,
D_LEVEL integer NOT NULL DEFAULT 1,
D_CLEAR_BOSS1 integer NOT NULL DEFAULT 0,
D_CLEAR_BOSS2 integer NOT NULL DEFAULT 0,
D_CLEAR_BOSS3 integer NOT NULL DEFAULT 0,
D_CLEAR_BOSS4 integer NOT NULL DEFAULT 0,
D_CLEAR_BOSS5 integer NOT NULL DEFAULT 0,
D_CLEAR_BOSS6 integer NOT NULL DEFAULT 0,
D_ACC1 integer NOT NULL DEFAULT 0,
D_ACC2 integer NOT NULL DEFAULT 0,
D_ACC3 integer NOT NULL DEFAULT 0,
D_HP_PREV integer NOT NULL DEFAULT 0,
D_ATT_PREV integer NOT NULL DEFAULT 0,
D_DEF_PREV integer NOT NULL DEFAULT 0,
D_TAG integer NOT NULL primary key,
D_SKIN integer NOT NULL DEFAULT 0,
D_INJURED integer NOT NULL DEFAULT 0,
D_TRAPPED integer NOT NULL DEFAULT 0,
D_CURE_TIME integer NOT NULL DEFAULT 0,
D_CAPSULE integer NOT NULL DEFAULT 0,
D_CURE integer NOT NULL DEFAULT 0,
D_MAGIC1 varchar(10) NOT NULL DEFAULT 'N',
D_MAGIC2 varchar(10) NOT NULL DEFAULT 'N',
D_CRAZY integer NOT NULL DEFAULT 0)"},
    // Food items held, by item number.
    {"TB_USED_ITEMS", always, emptied, R"(
ITEM_NO integer NOT NULL primary key,
ITEM_CNT integer NOT NULL)"},
    // The food sale of the day.
    {"TB_FOOD_SALE", always, kept, R"(
SALE_ITEM_NO integer NOT NULL,
SALE_AMOUNT integer NOT NULL,
DATE integer NOT NULL)"},
    // Eggs held, by species number.
    {"TB_GET_EGGS", always, emptied, R"(
D_NO integer NOT NULL primary key,
D_CNT integer NOT NULL)"},
    // Gems held, by item number.
    {"TB_USED_GEMS", always, emptied, R"(
ITEM_NO integer NOT NULL primary key,
ITEM_CNT integer NOT NULL)"},
    // Miscellaneous items held, by item number.
    {"TB_ETCS", always, emptied, R"(
ITEM_NO integer NOT NULL primary key,
ITEM_CNT integer NOT NULL)"},
    // The realm-war bag, rewritten from the server's war data and cleared when the war data is reset.
    {"TB_WAR_ITEMS", always, kept, R"(
ITEM_NO integer NOT NULL primary key,
ITEM_CNT integer NOT NULL)"},
    // Dungeon items held, by item number.
    {"TB_DUNGEON_ITEMS", always, emptied, R"(
ITEM_NO integer NOT NULL primary key,
ITEM_CNT integer NOT NULL)"},
    // Quests and missions with the player's progress (Q_CURRENT, Q_CLEAR).
    {"TB_QUESTS", always, "Q_CURRENT = 0, Q_CLEAR = 0", R"(
Q_NO integer NOT NULL primary key,
Q_TITLE varchar(100) NOT NULL,
Q_COMMENT varchar(100) NOT NULL,
Q_TOTAL integer NOT NULL,
Q_CURRENT integer NOT NULL DEFAULT 0,
Q_CLEAR integer NOT NULL DEFAULT 0,
Q_GET_ITEM_NO integer NOT NULL,
Q_GET_ITEM_NO_CNT integer NOT NULL,
Q_ORDER_NO integer NOT NULL)"},
    // Experience needed per dragon level.
    {"TB_EXP", always, kept, R"(
LEVEL integer NOT NULL primary key,
EXP integer NOT NULL)"},
    // Accessories held, one row per accessory tag.
    {"TB_ACCESSORIES", always, emptied, R"(
ITEM_TAG integer NOT NULL primary key,
ITEM_NO integer NOT NULL,
ITEM_CNT integer NOT NULL DEFAULT 0,
ITEM_RATE integer NOT NULL)"},
    // The card catalogue (D_NOS holds dragon numbers separated by "|").
    {"TB_CARD", always, kept, R"(
CARD_NO integer NOT NULL primary key,
CARD_CNT integer NOT NULL DEFAULT 0,
PHOTO_URL varchar(255) NULL,
D_NO integer NOT NULL DEFAULT 0,
D_NOS varchar(255) NOT NULL DEFAULT '')"},
    // The main story status.
    {"TB_SCENARIO", always, emptied, R"(
SCENARIO_STATUS integer NOT NULL DEFAULT -2 primary key)"},
    // The status of each story chapter.
    {"TB_SCENARIOS", always, emptied, R"(
SCENARIO_NO integer NOT NULL DEFAULT 1 primary key,
SCENARIO_STATUS integer NOT NULL DEFAULT -2)"},
    // Whether the portal is open.
    {"TB_PORTAL", always, emptied, R"(
PORTAL_OPEN integer NOT NULL DEFAULT 0)"},
    // The player's tournament number.
    {"TB_TOURNAMENT_DATA", always, emptied, R"(
T_NO integer NOT NULL DEFAULT 0)"},
    // Whether the player owes an entry to the capsule war.
    {"TB_CAPSULE_WAR", always, emptied, R"(
OWING integer NOT NULL DEFAULT 0)"},
    // The player's friendship level and points with the wandering merchant.
    {"TB_MY_FRIENDLY_RATE", always, emptied, R"(
LEVEL integer NOT NULL DEFAULT 1,
FRIENDLY_RATE integer NOT NULL DEFAULT 0)"},
    // Friendship points needed per friendship level.
    {"TB_FRIENDLY_RATE", always, kept, R"(
LEVEL integer NOT NULL DEFAULT 1 primary key,
FRIENDLY_RATE integer NOT NULL DEFAULT 0)"},
    // The account row (one row).
    {"TB_USER", always, emptied, R"(
USER_NO varchar(11) NOT NULL,
USER_ID varchar(100) NOT NULL,
FIRST_EGG integer NOT NULL DEFAULT 0,
FIRST_DRAGON integer NOT NULL DEFAULT 1,
OPEN_DUNGEON integer NOT NULL DEFAULT 0,
FIRST_STUN integer NOT NULL DEFAULT 1,
OPEN_BOX integer NOT NULL DEFAULT 0,
OPEN_BOX_DATE integer NOT NULL DEFAULT 0,
CASH integer NOT NULL DEFAULT 0,
MONEY integer NOT NULL DEFAULT 0,
HEALTH integer NOT NULL DEFAULT 10,
RANK_POINT integer NOT NULL DEFAULT 0,
TOTAL_RANK_POINT integer NOT NULL DEFAULT 0,
RANK integer NOT NULL DEFAULT 0,
WAR_MONEY integer NOT NULL DEFAULT 0,
WAR_POINT integer NOT NULL DEFAULT 0,
USER_NO2 varchar(11) NOT NULL DEFAULT '',
FIRST_ELEMENT integer NOT NULL DEFAULT 0,
USER_SERVER varchar(20) NOT NULL DEFAULT '',
TRANS_COUNT integer NOT NULL DEFAULT 0,
USER_NO3 varchar(11) NOT NULL DEFAULT '',
USER_NO4 varchar(11) NOT NULL DEFAULT '',
CASH_CHAR varchar(255) NOT NULL DEFAULT '0',
MONEY_CHAR varchar(255) NOT NULL DEFAULT '0',
UP_CNT integer NOT NULL DEFAULT 0,
DOWN_CNT integer NOT NULL DEFAULT 0,
B_MISSION integer NOT NULL DEFAULT 0)"},
    // Card codes the player owns for trading.
    {"TB_CARD_TRADE", always, emptied, R"(
CARD_CODE varchar(40))"},
    // The running breeding: the two parents' tags, the start time and the special flag.
    {"TB_DRAGON_BREED", always, emptied, R"(
DRAGON_TAG1 integer NOT NULL,
DRAGON_TAG2 integer NOT NULL,
BREED_TIME integer NOT NULL,
SPECIAL integer NOT NULL DEFAULT 0)"},
    // The realm-war monster table.
    {"TB_WAR_MONSTER", always, kept, R"(
MONSTER_NO integer NOT NULL primary key,
MONSTER_RAND_MIN integer NOT NULL,
MONSTER_RAND_MAX integer NOT NULL,
MONSTER_HP_RATIO integer NOT NULL,
MONSTER_ATK_RATIO integer NOT NULL,
MONSTER_DEF_RATIO integer NOT NULL,
MONSTER_GEM_ADD integer NOT NULL)"},
    // The player's realm-war status per war.
    {"TB_WAR_STATUS", always, emptied, R"(
WAR_NO integer NOT NULL primary key,
IN_WAR integer NOT NULL)"},
    // Raid points and damage per raid.
    {"TB_RAID_INFO", always, emptied, R"(
RAID_NO integer NOT NULL,
RAID_POINT integer NOT NULL DEFAULT 0,
RAID_DAMAGE integer NOT NULL DEFAULT 0)"},
    // The collection book, one row per catalogue dragon (rows are added by Dragon::updateDragonDataSet).
    {"TB_DRAGON_BOOK", always, "D_EGG_GET = 0, D_CHILD1_GET = 0, D_CHILD2_GET = 0, D_AUDLT_GET = 0", R"(
D_NO integer NOT NULL primary key,
D_EGG_GET integer NOT NULL DEFAULT 0,
D_CHILD1_GET integer NOT NULL DEFAULT 0,
D_CHILD2_GET integer NOT NULL DEFAULT 0,
D_AUDLT_GET integer NOT NULL DEFAULT 0)"},
    // Owned card counts.
    {"TB_MYCARD", always, "CARD_CNT = 0", R"(
CARD_NO integer NOT NULL primary key,
CARD_CNT integer NOT NULL DEFAULT 0)"},
    // Event items held.
    {"TB_EVENT_ITEMS", always, emptied, R"(
ITEM_NO integer NOT NULL primary key,
ITEM_CNT integer NOT NULL)"},
    // Honors with five goal counts and the player's count and level.
    {"TB_HONOR", always, "HONOR_CNT = 0, HONOR_LEVEL = 0", R"(
HONOR_NO integer NOT NULL primary key,
HONOR_CNT integer NOT NULL DEFAULT 0,
HONOR_GOAL1 integer NOT NULL DEFAULT 0,
HONOR_GOAL2 integer NOT NULL DEFAULT 0,
HONOR_GOAL3 integer NOT NULL DEFAULT 0,
HONOR_GOAL4 integer NOT NULL DEFAULT 0,
HONOR_GOAL5 integer NOT NULL DEFAULT 0,
HONOR_LEVEL integer NOT NULL DEFAULT 0)"},
    // The server times at which the friend-cave-visit and friend-gift honors were last counted.
    {"TB_HONOR_DATE", always, kept, R"(
HONOR_CAVE_DATE integer NOT NULL DEFAULT 0,
HONOR_GIFT_DATE integer NOT NULL DEFAULT 0)"},
    // Titles unlocked by honor levels (no key column).
    {"TB_TITLE", always, "TITLE_GET = 0, TITLE_CHECK = 0", R"(
TITLE_NO integer NOT NULL DEFAULT 0,
TITLE_GET integer NOT NULL DEFAULT 0,
TITLE_CHECK integer NOT NULL DEFAULT 0,
HONOR_NO integer NOT NULL DEFAULT 0,
HONOR_LEVEL integer NOT NULL DEFAULT 0)"},
    // The snapshot of the dragon taken into the under-castle dungeon.
    {"TB_DUNGEON_DRAGON", always, emptied, R"(
D_NO integer NOT NULL,
D_FOOD integer NOT NULL DEFAULT 100,
D_EXP integer NULL,
D_HP_REMAIN integer NULL,
D_HP integer NULL,
D_ATT integer NULL,
D_DEF integer NULL,
D_GEM1 integer NOT NULL DEFAULT 0,
D_GEM2 integer NOT NULL DEFAULT 0,
D_GEM3 integer NOT NULL DEFAULT 0,
D_GEM4 integer NOT NULL DEFAULT 0,
D_GEM5 integer NOT NULL DEFAULT 0,
D_LEVEL integer NOT NULL DEFAULT 1,
D_ACC1 integer NOT NULL DEFAULT 0,
D_ACC2 integer NOT NULL DEFAULT 0,
D_ACC3 integer NOT NULL DEFAULT 0,
D_CAPSULE integer NOT NULL DEFAULT 0,
D_TAG integer NOT NULL primary key)"},
    // The under-castle run's stage, backgrounds, rewards and best level.
    {"TB_DUNGEON_INFO", always, emptied, R"(
STAGE integer NOT NULL DEFAULT 0,
FIGHT_RESULT integer NOT NULL DEFAULT 0,
STAGE_BG1 integer NOT NULL DEFAULT 0,
STAGE_BG2 integer NOT NULL DEFAULT 0,
STAGE_BG3 integer NOT NULL DEFAULT 0,
STAGE_BG4 integer NOT NULL DEFAULT 0,
REWARD_ITEM1 integer NOT NULL DEFAULT 0,
REWARD_ITEM2 integer NOT NULL DEFAULT 0,
REWARD_ITEM3 integer NOT NULL DEFAULT 0,
REWARD_ITEM4 integer NOT NULL DEFAULT 0,
CONTINUE integer NOT NULL DEFAULT 0,
BEST_LEVEL integer NOT NULL DEFAULT 0)"},
    // The dungeon buffs in force and their remaining turns.
    {"TB_DUNGEON_BUF", always, emptied, R"(
ATK_BUF_AMOUNT integer NOT NULL DEFAULT 0,
DEF_BUF_AMOUNT integer NOT NULL DEFAULT 0,
GOLD_BUF_AMOUNT integer NOT NULL DEFAULT 0,
BUF_TURN integer NOT NULL DEFAULT 0)"},
    // Stored card codes.
    {"TB_CARD_CODE", always, emptied, R"(
NO integer NOT NULL primary key,
CARD_CODE varchar(100) NOT NULL)"},
    // Collected pieces of the temple eggs (no key column).
    {"TB_EGG_PIECE", always, "PIECE_1 = 0, PIECE_2 = 0, PIECE_3 = 0, PIECE_4 = 0, PIECE_5 = 0", R"(
EGG_NO integer NOT NULL DEFAULT 0,
PIECE_1 integer NOT NULL DEFAULT 0,
PIECE_2 integer NOT NULL DEFAULT 0,
PIECE_3 integer NOT NULL DEFAULT 0,
PIECE_4 integer NOT NULL DEFAULT 0,
PIECE_5 integer NOT NULL DEFAULT 0)"},
    // The previous user id.
    {"TB_PREV_ID", always, kept, R"(
ID varchar(100) NOT NULL)"},
    // Stored egg-piece codes.
    {"TB_EGGPIECE_CODE", always, emptied, R"(
CODE_TAG integer NOT NULL primary key,
EGG_NO integer NOT NULL DEFAULT 0,
PIECE_NO integer NOT NULL DEFAULT 0,
CODE_TEXT varchar(100) NOT NULL)"},
    // The enchantment of an accessory, by accessory tag.
    {"TB_ENCHANT_ITEM", always, emptied, R"(
ITEM_TAG integer NOT NULL primary key,
ADD_ABILITY integer NOT NULL DEFAULT 0,
CUR_VALUE doub NOT NULL,
GRADE integer NOT NULL DEFAULT 0)"},
    // Minigame items held.
    {"TB_MINIGAME_ITEM", always, emptied, R"(
ITEM_NO integer NOT NULL primary key,
ITEM_CNT integer NOT NULL DEFAULT 0)"},
    // The Zezad chapter's progress.
    {"TB_ZEZAD_SCENARIO", always, emptied, R"(
STATUS integer NOT NULL DEFAULT 0,
FIGHT integer NOT NULL DEFAULT 0,
PIECE2 integer NOT NULL DEFAULT 0,
PIECE3 integer NOT NULL DEFAULT 0,
WIN integer NOT NULL DEFAULT 0)"},
    // The tutorial's progress.
    {"TB_NEW_TUTORIAL", always, emptied, R"(
TUTORIAL_NUM integer NOT NULL DEFAULT 0,
TUTORIAL_BEGIN integer NOT NULL DEFAULT 1,
CARD_GET integer NOT NULL DEFAULT 0,
CARD_CLEAR integer NOT NULL DEFAULT 0)"},
    // The wandering merchant's offers.
    {"TB_WONDER_SELLER_INFO", always, kept, R"(
ITEM_NO integer NOT NULL primary key,
STATUS varchar(100) NOT NULL,
BUY_COUNT integer NOT NULL DEFAULT 0,
SELL_COUNT integer NOT NULL DEFAULT 0,
SELL_PRICE integer NOT NULL DEFAULT 0,
FRIENDLY_RATE integer NOT NULL DEFAULT 0)"},
    // Enchanting records by accessory tag (retry count, previous value, whether the result was confirmed).
    {"TB_ITEM_ENCHANT_INFO", always, emptied, R"(
ITEM_TAG integer NOT NULL primary key,
ITEM_NO integer NOT NULL DEFAULT 0,
RETRY_COUNT integer NOT NULL DEFAULT 0,
PREV_VALUE doub NOT NULL,
OK_CLICKED integer NOT NULL DEFAULT 0)"},
    // The guild shop's goods.
    {"TB_GUILD_SHOP", always, kept, R"(
ITEM_NO integer NOT NULL primary key,
ITEM_NAME varchar(100) NOT NULL DEFAULT '0',
BUY_COUNT integer NOT NULL DEFAULT 0,
GUILD_LEVEL integer NOT NULL DEFAULT 0,
PRICE integer NOT NULL)"},
    // The movement log.
    {"TB_USE_LOG2", always, emptied, R"(
r_no integer NOT NULL primary key,
ITEM_NO integer NOT NULL DEFAULT 0,
ITEM_TYPE varchar(100) NOT NULL,
COUNT integer NOT NULL DEFAULT 0,
USAGE varchar(100) NOT NULL,
TOTAL integer NOT NULL DEFAULT 0,
REG_DATE varchar(100) NOT NULL,
LOG varchar(255) NOT NULL)"},
    // The dragon level-up log.
    {"TB_LV_LOG", always, emptied, R"(
r_no integer NOT NULL primary key,
D_NAME varchar(100) NOT NULL,
D_TAG integer NOT NULL DEFAULT 0,
D_LEVEL varchar(100) NOT NULL,
D_STAT_PREV varchar(100) NOT NULL,
D_STAT varchar(100) NOT NULL,
REG_DATE varchar(100) NOT NULL,
LOG varchar(255) NOT NULL)"},
    // The realm-war missions.
    {"TB_WAR_MISSION", always, kept, R"(
mission_no integer NOT NULL primary key,
total integer NOT NULL DEFAULT 0,
type integer NOT NULL DEFAULT 0,
item_no integer NOT NULL DEFAULT 0,
item_cnt integer NOT NULL DEFAULT 0)"},
    // The player's progress on the realm-war missions of TB_WAR_MISSION.
    {"TB_WAR_USER_MISSION", always, emptied, R"(
mission_no integer NOT NULL primary key,
current integer NOT NULL DEFAULT 0,
clear integer NOT NULL DEFAULT 0)"},
    // Guild buffs per guild level.
    {"TB_GUILD_BUF", always, kept, R"(
ID integer NOT NULL primary key,
BUF_NO integer NOT NULL DEFAULT 0,
BUF_NAME varchar(255) NOT NULL,
BUF_LEVEL integer NOT NULL DEFAULT 0,
BUF_AMOUNT integer NOT NULL DEFAULT 0,
GUILD_LEVEL integer NOT NULL DEFAULT 0)"},
    // The guild's buff levels.
    {"TB_GUILD_BUF_STATE", always, emptied, R"(
BUF_NO integer NOT NULL primary key,
BUF_LEVEL integer NOT NULL DEFAULT 0)"},
    // Guild experience per guild level.
    {"TB_GUILD_EXP", always, kept, R"(
LEVEL integer NOT NULL primary key,
EXP integer NOT NULL DEFAULT 0)"},
    // The guild's missions as the server last sent them, with local progress.
    {"TB_GUILD_MISSION", always, emptied, R"(
r_no integer NOT NULL primary key,
MISSION_TYPE char(1) NOT NULL,
TYPE_NO integer NOT NULL DEFAULT 0,
CUR_CNT integer NOT NULL DEFAULT 0,
TOTAL_CNT integer NOT NULL DEFAULT 0,
CLEAR integer NOT NULL DEFAULT 0,
ABANDON integer NOT NULL DEFAULT 0,
TIME integer NOT NULL DEFAULT 0,
LEVEL integer NOT NULL DEFAULT 0,
REWARD integer NOT NULL DEFAULT 0,
RUBY integer NOT NULL DEFAULT 0)"},
    // The guild's number of completed missions.
    {"TB_GUILD_MISSION_COUNT", always, kept, R"(
r_no integer NOT NULL primary key,
MISSION_COUNT integer NOT NULL)"},
    // Item numbers that may go into the guild warehouse.
    {"TB_GUILD_STORAGE_LIST", always, kept, R"(
ITEM_NO integer NOT NULL primary key)"},
    // Owned spirits.
    {"TB_MYSPIRITS", spirits, emptied, R"(
spirit_keyno integer NOT NULL primary key,
spirit_no integer NOT NULL DEFAULT 1,
level integer NOT NULL DEFAULT 0,
exp integer NOT NULL DEFAULT 0,
degree integer NOT NULL DEFAULT 0,
element integer NOT NULL DEFAULT 0,
turncount integer NOT NULL DEFAULT 0,
health integer NOT NULL DEFAULT 0,
damage integer NOT NULL DEFAULT 0,
skilltype integer NOT NULL DEFAULT 0,
cost integer NOT NULL DEFAULT 0,
enchance integer NOT NULL DEFAULT 0,
enchance_val integer NOT NULL DEFAULT 0,
dragon_tag integer NOT NULL DEFAULT 0,
is_dragon_tag integer NOT NULL DEFAULT 0)"},
    // Passive skills of owned spirits.
    {"TB_SPIRITS_PASSIVE", spirits, emptied, R"(
spirit_key_no integer NOT NULL DEFAULT 0,
passive_type integer NOT NULL DEFAULT 0,
passive_level integer NOT NULL DEFAULT 0)"},
    // The spirit catalogue.
    {"TB_MYSPIRITS_BOOK", spirits, kept, R"(
spirit_no integer NOT NULL primary key,
spirit_name varchar(100) NOT NULL,
comment text NOT NULL,
degree integer NOT NULL DEFAULT 0,
damage integer NOT NULL DEFAULT 0,
add_e_dmg integer NOT NULL DEFAULT 0,
add_lv_dmg integer NOT NULL DEFAULT 0,
element integer NOT NULL DEFAULT 0)"},
    // Spirit experience per grade and level.
    {"TB_SPIRIT_EXPINFO", spirits, kept, R"(
exp_index integer NOT NULL primary key,
exp_degree integer NOT NULL DEFAULT 0,
exp_lv integer NOT NULL DEFAULT 0,
max_exp integer NOT NULL DEFAULT 0)"},
    // The inventory count kept by UserStatus::getInvenCount and UserStatus::updateInvenCount.
    {"TB_SKY_RETAIN", spirits, emptied, R"(
avail_inven integer NOT NULL DEFAULT 0)"},
    // Tower items held.
    {"TB_TOWER_ITEMS", spirits, emptied, R"(
ITEM_NO integer NOT NULL primary key,
ITEM_CNT integer NOT NULL DEFAULT 0)"},
    // The scenario parameter kept by ScenarioManager::updateScenarioParameter.
    {"TB_SKY_SCENARIO", spirits, emptied, R"(
PARAM integer NOT NULL DEFAULT 0)"},
    // The scenario-package parameter.
    {"TB_SCENARIO_PACKAGE", always, emptied, R"(
PARAM integer NOT NULL DEFAULT 0)",
     true},
    // Event gift points.
    {"TB_GIFT_POINT", always, emptied, R"(
POINT integer NOT NULL DEFAULT 0)"},
    // The maple event's count and its twelve check marks.
    {"TB_MAPLE_EVENT", always, emptied, R"(
MAPLE_COUNT integer NOT NULL DEFAULT 0,
CHECK_1 integer NOT NULL DEFAULT 0,
CHECK_2 integer NOT NULL DEFAULT 0,
CHECK_3 integer NOT NULL DEFAULT 0,
CHECK_4 integer NOT NULL DEFAULT 0,
CHECK_5 integer NOT NULL DEFAULT 0,
CHECK_6 integer NOT NULL DEFAULT 0,
CHECK_7 integer NOT NULL DEFAULT 0,
CHECK_8 integer NOT NULL DEFAULT 0,
CHECK_9 integer NOT NULL DEFAULT 0,
CHECK_10 integer NOT NULL DEFAULT 0,
CHECK_11 integer NOT NULL DEFAULT 0,
CHECK_12 integer NOT NULL DEFAULT 0)"},
    // The free-diamond offers received, kept by UserStatus::claimOffer.
    {"TB_DIA_FREE", always, emptied, R"(
G_NO integer NOT NULL DEFAULT 0)"},
    // Sky-maze items held.
    {"TB_SKYMAZE_ITEM", always, emptied, R"(
ITEM_NO integer NOT NULL primary key,
ITEM_CNT integer NOT NULL DEFAULT 0)"},
    // Story egg pieces obtained, one row per part number.
    {"TB_SCENARIO_EGG_PIECE", always, emptied, R"(
PART_NO integer NOT NULL primary key)"},
    // The system row.
    {"TB_SYSTEM_INFO", always, "SAVE_CNT = 0", R"(
GAME_VERSION integer NOT NULL,
DB_MOD_TIME integer NOT NULL,
macro_count integer NOT NULL DEFAULT 0,
macro_fail_time integer NOT NULL DEFAULT 0,
macro_fail_count integer NOT NULL DEFAULT 0,
SAVE_CNT integer NOT NULL DEFAULT 0,
MASTER_DATE varchar(20) NOT NULL DEFAULT '')"},
    // What the player has given the server for something that hasn't arrived yet, each under the key by which
    // the server knows a repeat.
    {"TB_EXCHANGES", always, emptied, R"(
KEY text NOT NULL primary key,
NAME text NOT NULL,
FORM text NOT NULL,
PRICE text NOT NULL,
REASON text NOT NULL)"},
    // What came unasked and is credited, until the server no longer offers it.
    {"TB_RECEIPTS", always, emptied, R"(
KEY text NOT NULL primary key)"},
    // The receipts in the states that this device has sent, from the last one that it knows to be taken on: a
    // server that doesn't keep them gives one of these back without.
    {"TB_SENT_STATES", always, kept, R"(
USER_NO integer NOT NULL,
KEY text NOT NULL,
STATE text NOT NULL,
PRIMARY KEY (KEY, STATE))"},
    // Purchases for real money, and presents that the server sends only once, as long as no state that it has
    // taken tells of them. Whoever is signed in now: see InAppPurchase.
    {"TB_PURCHASES", always, kept, R"(
NO integer NOT NULL primary key autoincrement,
USER_NO integer NOT NULL,
KIND integer NOT NULL DEFAULT 0,
FRIEND_NO integer NOT NULL DEFAULT 0,
IS_DOUBLE integer NOT NULL DEFAULT 0,
EVENT_ITEM integer NOT NULL DEFAULT 0,
BONUS integer NOT NULL DEFAULT 0,
STEP integer NOT NULL DEFAULT 0,
RESULT integer NOT NULL DEFAULT 0,
RECEIPT text NOT NULL DEFAULT '')"},
    // What is paid through MyCard, with the transaction once it is known. A row whose payment is done
    // stays, since the same transaction may be reported again.
    {"TB_PAYMENTS", always, kept, R"(
NO integer NOT NULL primary key autoincrement,
USER_NO integer NOT NULL,
FRIEND_NO integer NOT NULL DEFAULT 0,
IS_EVENT integer NOT NULL DEFAULT 0,
TX varchar(100) NOT NULL DEFAULT '',
IS_DONE integer NOT NULL DEFAULT 0,
PRICE integer NOT NULL DEFAULT 0)"},
};

std::span<const Table> tables() { return all; }

}  // namespace schema
