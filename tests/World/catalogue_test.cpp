#include "Classes/Common/Pictures/DragonPictures.h"
#include "Classes/Manager/Database.h"
#include "Classes/Manager/Random.h"
#include "Classes/Manager/ScreenHooks.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Dragon/Exp.h"
#include "Classes/Model/Item/Card.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/Quest.h"
#include "Classes/Model/World/Monster.h"
#include "Classes/Model/World/Raid.h"
#include "engine/base/text.h"
#include "engine/draw/label.h"
#include "engine/draw/texture.h"
#include "engine/files/files.h"
#include "tests/support/sample_world.h"

#include <algorithm>
#include <set>

namespace {

// Numbers that the rules of the game name: for recipes, prizes, stories, capsules and so on.
struct Range {
    int first, last;
};
constexpr Range dragons[] = {
    {1, 108},   {115, 154}, {167, 178}, {183, 184}, {187, 188}, {191, 192}, {198, 199}, {205, 208},
    {211, 214}, {217, 282}, {284, 284}, {287, 289}, {291, 298}, {308, 308}, {311, 315},
};
constexpr Range items[] = {
    {-6, 18},   {34, 42},   {46, 94},   {147, 174}, {176, 180}, {187, 204}, {206, 221},
    {250, 255}, {277, 278}, {301, 320}, {322, 325}, {330, 359}, {361, 365}, {383, 387},
    {390, 393}, {395, 399}, {401, 429}, {445, 446}, {450, 450},
};
constexpr Range monsters[] = {
    {1, 2},   {8, 8},   {10, 10}, {13, 13}, {25, 25}, {27, 27}, {29, 29}, {34, 34},   {38, 39},   {41, 46},
    {51, 51}, {56, 56}, {58, 59}, {66, 67}, {69, 77}, {79, 80}, {98, 98}, {114, 119}, {120, 164},
};

template<size_t n, class F> void forEach(const Range (&ranges)[n], F&& check) {
    for (const Range& range : ranges)
        for (int no = range.first; no <= range.last; ++no) check(no);
}

class Catalogue : public SampleWorld {
protected:
    // What the rows of a section have for a member; of several numbers in one text, each.
    std::set<int> numbers(const char* section, const char* member) {
        std::set<int> all;
        for (Reply row : world[section])
            for (const std::string& part : Util::strSplit(row.text(member), "|"))
                if (int number = std::atoi(part.c_str())) all.insert(number);
        return all;
    }
    std::set<int> without(std::set<int> these, const std::set<int>& those) {
        for (int one : those) these.erase(one);
        return these;
    }
};
using None = std::set<int>;

TEST_F(Catalogue, HasEverythingThatTheRulesName) {
    forEach(dragons, [](int no) { EXPECT_TRUE(Dragon::getDragon(no)) << no; });
    forEach(items, [](int no) { EXPECT_TRUE(Item::getItemByNo(no)) << no; });
    forEach(monsters, [](int no) { EXPECT_EQ(Monster::createWithMonsterNo(no)->getNo(), no); });
}

TEST_F(Catalogue, NamesOnlyWhatExists) {
    std::set<int> allItems = numbers("Items", "ITEM_NO"), allDragons = numbers("Dragons", "D_NO");
    for (const char* section : {"wonderSellerInfo", "guildItemInfo", "guildStorageList"})
        EXPECT_EQ(without(numbers(section, "ITEM_NO"), allItems), None()) << section;
    EXPECT_EQ(without(numbers("war_monsters", "MONSTER_NO"), numbers("Monsters", "MONSTER_NO")), None());
    EXPECT_EQ(without(numbers("Card", "D_NO"), allDragons), None());

    std::map<int, int> cards;  // by the dragon whose capsule they make
    for (Reply card : world["Card"])
        for (const std::string& dragon : Util::strSplit(card.text("D_NOS"), "|")) ++cards[std::stoi(dragon)];
    for (auto [dragon, count] : cards) {
        if (dragon == 0) continue;  // the joker's
        EXPECT_GE(count, 3) << dragon;
        Item* capsule = Item::getItemByDRATE(dragon);
        ASSERT_TRUE(capsule) << dragon;
        EXPECT_EQ(Item::getCapsuleItemNo(dragon), capsule->getNo());
        EXPECT_EQ(Dragon::getDragon(dragon)->getSpecies().capsuleSteps, 2) << dragon;
    }

    for (Reply item : world["Items"]) {
        SCOPED_TRACE(item.text("ITEM_NAME"));
        int rate = item.integer("D_RATE"), paid = std::atoi(item.text("MONEY_TYPE").c_str());
        std::string status = item.text("D_STATUS");
        if (status == "EGG" || status == "AE" || status == "SKIN")
            EXPECT_TRUE(rate <= 0 || Dragon::getDragon(rate));
        if (status == "BUNDLE") {  // unpacked when it is bought, and never in a bag
            EXPECT_TRUE(Item::getItemByNo(item.integer("F_RATE")));
            EXPECT_FALSE(item.text("SELLER_TYPE").empty());
        }
        if (paid != 0) EXPECT_TRUE(Item::getItemByNo(paid));
        if (!item.text("SELLER_TYPE").empty()) EXPECT_GT(item.integer("PRICE"), 0);
    }

    std::set<std::string> tables;
    for (Reply chance : world["Random"]) tables.insert(chance.text("RAND_KEY"));
    for (Reply chance : world["Random"]) {
        std::string value = chance.text("VAL"), table = chance.text("RAND_KEY");
        int number = std::atoi(value.c_str());
        if (number > 1 && !table.ends_with("ADV"))
            EXPECT_TRUE(Item::getItemByNo(number)) << table << " " << value;
        if (number == 0) EXPECT_TRUE(tables.count(value)) << table << " " << value;
    }
}

TEST_F(Catalogue, KeepsToTheRanges) {
    struct {
        const char* section;
        const char* member;
        int least, most;
    } ranges[] = {
        {"Dragons", "D_HP", 100, 250},
        {"Dragons", "D_HP_WEIGHT", 10, 13},
        {"Dragons", "D_ATT", 15, 35},
        {"Dragons", "D_ATT_WEIGHT", 2, 5},
        {"Dragons", "D_DEF", 8, 25},
        {"Dragons", "D_DEF_WEIGHT", 2, 5},
        {"Dragons", "D_CAPSULE_TYPE", 1, 6},
        {"Dragons", "D_CAPSULE_STEP", 1, 2},
        {"Dragons", "D_MUSIC", 0, 30},
        {"Dragons", "D_SPECIAL", 0, 2},
        {"Dragons", "D_ELEMENT_BLOCK", 0, 1},
        {"Dragons", "D_ADVENTURE_BLOCK", 0, 1},
        {"Monsters", "MONSTER_HP", 20, 99999},
        {"Monsters", "MONSTER_ATT", 5, 999},
        {"Monsters", "MONSTER_EXP", 1, 9999},
        {"Monsters", "MONSTER_DROP_GOLD", 1, 99999},
        {"Items", "PRICE", 0, 1000000},
        {"Random", "WEIGHT", 1, 100},
        {"EXP", "LEVEL", 1, 40},
        {"guildBufInfo", "BUF_LEVEL", 1, 6},
        {"WarMission", "total", 1, 999},
        {"Spirits", "S_DEGREE", 1, 4},
        {"Spirits", "S_ELENO", 0, 5},
        {"SpiritExp", "degree", 1, 4},
    };
    for (auto& [section, member, least, most] : ranges)
        for (Reply row : world[section]) {
            int value = row.integer(member, -1);
            EXPECT_TRUE(value >= least && value <= most)
                << section << " " << row[size_t{0}].asText() << " " << member << " " << value;
        }
    for (Reply dragon : world["Dragons"])
        EXPECT_NE(std::string("EWFwLD").find(dragon.text("D_TYPE", "?")), std::string::npos)
            << dragon.text("D_NAME");
    for (int level = 1; level < 40; ++level)
        EXPECT_LT(Exp::getLevelExp(level), Exp::getLevelExp(level + 1)) << level;
}

// A text that lacks its line in the other languages stays English.
TEST_F(Catalogue, SpeaksThePlayersLanguage) {
    const std::pair<const char*, std::vector<const char*>> texts[] = {
        {"Dragons", {"D_NAME", "D_COMMENT"}},
        {"Monsters",
         {"MONSTER_NAME", "MONSTER_TALK_INTRO", "MONSTER_TALK_F_START", "MONSTER_TALK_ATT1",
          "MONSTER_TALK_ATT2", "MONSTER_TALK_ATT3", "MONSTER_TALK_DEF1", "MONSTER_TALK_DEF2",
          "MONSTER_TALK_FEE", "MONSTER_TALK_F_END", "MONSTER_TALK_RUN"}},
        {"Items", {"ITEM_NAME", "ITEM_COMMENT"}},
        {"guildItemInfo", {"ITEM_NAME"}},
        {"guildBufInfo", {"BUF_NAME"}},
        {"Spirits", {"S_NAME", "COMMENT"}},
    };
    for (const char* language : {"en", "jp"}) {
        learn(language);
        for (auto& [section, members] : texts)
            for (Reply row : world[section])
                for (const char* member : members) {
                    std::string text = row.text(member);
                    bool isForeign = std::ranges::any_of(text, [](char c) { return (c & 0x80) != 0; });
                    EXPECT_FALSE(text.empty()) << section << " " << row[size_t{0}].asText() << " " << member;
                    EXPECT_EQ(isForeign, language != std::string("en")) << text;
                }
    }
    learn("ko");
    EXPECT_EQ(Dragon::getDragon(3)->getName(), "불솜이");
    EXPECT_EQ(Dragon::getDragon(1003)->getName(), "빛의 불솜이") << "named after the one that it is like";
}

TEST_F(Catalogue, NamesItemsThatTheirBoxesHold) {
    constexpr float width = 90, twoLines = 42;
    TextStyle line{.size = 15, .bold = true}, box = line;
    box.box = {width, 0};
    for (const char* language : {"en", "ko", "jp", "tw", "pol"}) {
        learn(language);
        for (int no : numbers("Items", "ITEM_NO")) {
            std::string name = Item::getItemByNo(no)->getName();
            EXPECT_LE(Label::create(name, box)->height(), twoLines) << name;
            bool hasSpaces = language != std::string("jp") && language != std::string("tw");
            for (const std::string& word : hasSpaces ? Util::strSplit(name, " ") : std::vector<std::string>())
                EXPECT_LE(Label::create(word, line)->width(), width) << name;
        }
    }
}

TEST_F(Catalogue, PeoplesEveryField) {
    for (std::string field :
         {"F", "S", "M", "T", "T2", "R", "DD", "TD", "ND", "SC", "R1", "R2", "R3", "S1", "S2", "S3"}) {
        EXPECT_GT(Monster::createRandomMonster(field)->getNo(), 0) << field;
        const char* boss = field == "TD" ? "D2B" : field == "SC" ? "DSB" : nullptr;
        EXPECT_GT(Monster::createRandomMonster(boss ? boss : field + "B")->getNo(), 0) << field;
    }
    for (const char* field : {"UD", "D1B", "S4"})
        EXPECT_GT(Monster::createRandomMonster(field)->getNo(), 0) << field;
    for (std::string field : {"F", "S", "M", "T", "T2", "R"})  // the war's
        for (const char* kind : {"", "B"})
            EXPECT_GT(Monster::createWarMonster(field + kind)->getWar().hpRatio, 0) << field << kind;
    for (const char* field :
         {"F", "M", "R", "S", "T", "T2", "ND", "TD", "UD", "DD"})  // the temple asks for three
        EXPECT_EQ(Monster::createRandomMonsters(field, 3).size(), 3u) << field;

    constexpr auto adventure = Item::EggDraw::Adventure;
    struct {
        const char* element;
        int special;
    } eggs[] = {{"E", 0}, {"E", 1},  {"W", 0},  {"W", 1}, {"F", 0}, {"F", 1}, {"w", 0},
                {"w", 1}, {"w", -1}, {"L", -1}, {"D", 0}, {"D", 1}, {"D", -1}};
    for (auto [element, special] : eggs)
        EXPECT_TRUE(Item::getRandomEgg(adventure, element, special)) << element << special;
    for (const char* element : {"E", "W", "F", "w", "L", "D"})
        EXPECT_TRUE(Item::getRandomEgg(Item::EggDraw::Element, element, 0)) << element;
}

// Draws from all that the rules give away. An item that the catalogue lacks would be complained of.
TEST_F(Catalogue, KnowsEveryPrize) {
    screenHooks.tell = [](const ScreenHooks::Message& message) { ADD_FAILURE() << message.text; };
    for (const char* field : {"F", "S", "FM", "WT", "ST", "R", "GD", "TD", "AD", "A1N1", "A2N1", "A3N1",
                              "A4N1", "A5N1", "A6N1", "D1N1", "D2N1", "D3N1"})
        for (int i = 0; i < 200; ++i)
            EXPECT_TRUE(Item::getItemByNo(Item::getAdventureRandomItemNo(field))) << field;
    bool raisedHonor = false;
    for (int boss : {69, 70, 71, 72, 73, 79, 114, 115, 116, 117, 118, 119, 163, 164})
        for (const Reward& bonus : Raid::getRaidBonusItem(boss, 40, true, raisedHonor))
            if (bonus.kind == Reward::Egg) EXPECT_TRUE(Dragon::getDragon(bonus.no)) << boss;
    for (bool better : {false, true}) EXPECT_TRUE(Item::getRandomCashItem(better));
    EXPECT_GT(Item::getRandomCapsule(), 0);
    for (int sort = 1; sort <= 5; ++sort)
        for (int grade = 5; grade <= 9; ++grade)
            EXPECT_EQ(Item::getItemByNo(Item::getDrinkNo(sort, grade))->getStatus(), "Temp");
    ASSERT_TRUE(Quest::updateQuestDataSet());
    for (auto& quest : Quest::getQuestList()) EXPECT_NE(quest->getRewardItemName(), "");
}

TEST_F(Catalogue, IsPainted) {
    auto frame = [](const std::string& name) { EXPECT_TRUE(sheets::find(name)) << name; };
    auto figure = [](const std::string& name) {
        for (const char* kind : {".json", ".atlas"}) EXPECT_TRUE(files::exists(name + kind)) << name;
    };
    std::set<int> looks;
    for (int no : numbers("Dragons", "D_NO")) looks.insert(getSpriteNo(*Dragon::getDragon(no)));
    for (int look : looks) {
        for (int stage = 1; stage <= 6; ++stage) frame(format("dragon/%d/profile/%d", look, stage));
        for (const char* stage : {"child1", "child2", "adult", "capsule", "capsule2"})
            figure(format("dragon/%d/%s", look, stage));
    }
    for (Reply monster : world["Monsters"]) {
        int look = monster.integer("MONSTER_PHOTO_URL");
        std::string picture = format("monster/%d", look);
        if (look >= 99) figure(picture);  // the older ones have no bones
        frame(picture + "/1");
    }
    for (Reply item : world["Items"]) {
        std::string picture = item.text("PHOTO_URL");
        for (const char* sheet : {"item/medium/", "item/small/"}) frame(sheet + picture);
        if (item.text("TYPE") == "I") frame("equip/" + picture);
    }
    for (int card : numbers("Card", "CARD_NO"))
        EXPECT_TRUE(files::exists(format("card/%d.jpg", card))) << card;
}

}  // namespace
