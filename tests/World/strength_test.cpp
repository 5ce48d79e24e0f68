#include "Classes/Model/Dragon/Strength.h"

#include "Classes/Model/Fight/FightStep.h"
#include "Classes/Model/Item/Item.h"
#include "tests/support/sample_world.h"

namespace {

class Strength : public SampleWorld {
protected:
    static std::string sent(Dragon& dragon, StrengthForm form, const char* ending) {
        Params params;
        addStats(params, dragon, form, ending);
        std::string all;
        for (const Param& param : params) all += param.name + "=" + param.value + " ";
        return all;
    }
};

TEST_F(Strength, IsToldInTheFormOfTheFight) {
    Dragon* dragon = Dragon::getDragon(1);
    dragon->setLevel(30);
    dragon->setHp(300);
    dragon->setInitialHp(500);
    dragon->setAtt(90);
    dragon->setDef(70);
    dragon->setHpBuf(10);
    std::string element = dragon->getTypeStr();
    struct {
        StrengthForm form;
        const char* ending;
        std::string sent;
    } cases[] = {
        {StrengthForm::Alone, "",
         "dragon_no=1 level=30 hp=300 hp_add=0 att=90 att_add=0 def=70 def_add=0 criticalPlus=0 feePlus=0 "
         "capsule=0 skin=0 changeHp=0 changeAtt=0 changeDef=0 changeCritical=0 changeFee=0 "},
        {StrengthForm::InTeam, "",
         "dragon_no=1 level=30 hp=300 hp_add=0 att=90 att_add=0 def=70 def_add=0 criticalPlus=0 feePlus=0 "
         "capsule=0 type1=" +
             element + " skin=0 changeHp=0 changeAtt=0 changeDef=0 changeCritical=0 changeFee=0 "},
        {StrengthForm::InParty, "2",
         "dragon_no2=1 level2=30 hp2=300 hp_add2=0 att2=90 att_add2=0 def2=70 def_add2=0 criticalPlus2=0 "
         "feePlus2=0 capsule2=0 type2=" +
             element + " "},
        {StrengthForm::Totals, "3",
         "dragon_no3=1 level3=30 hp3=550 att3=90 def3=70 criticalPlus3=0 feePlus3=0 capsule3=0 type3=" +
             element + " "},
    };
    for (auto& [form, ending, expected] : cases) EXPECT_EQ(sent(*dragon, form, ending), expected);
}

TEST_F(Strength, OfAnOpponentIsReadWhateverComes) {
    Reply reply = Reply::parse(R"({"dragon_no":"3","name":"Rian","hp":540,"hp_add":"40","changeAtt":1,
                                   "dragon_no2":99999,"hp2":70,"dragon_no3":5})");
    Ref<Dragon> first = readFighter(reply), second = readFighter(reply, 1), third = readFighter(reply, 2),
                none = readFighter(Reply());
    EXPECT_EQ(first->getNo(), 3);
    EXPECT_EQ(first->getUserName(), "Rian");
    EXPECT_EQ(first->getInitialHp(), 500);
    EXPECT_EQ(first->getHp(), 540);
    EXPECT_TRUE(first->getChangeAtt());
    EXPECT_EQ(second->getNo(), 4);
    EXPECT_EQ(second->getUserName(), "Data Fail");
    EXPECT_EQ(second->getHp(), 70);
    EXPECT_EQ(third->getUserName(), "Rian");
    EXPECT_EQ(none->getHp(), 0);
}

// Its tag and accessory are numbers of a list and of the catalogue, not things of the player.
TEST_F(Strength, OfALentDragonIsItsOwn) {
    constexpr int charm = 57;
    ASSERT_TRUE(Item::updateUserItemByNo(charm, 1, ""));
    Item* mine = Item::getMyAccItem(Item::getLastAccItemTag());
    ASSERT_TRUE(mine);
    ASSERT_TRUE(Item::updateEnchantedItemInfo(mine->getTag(), Item::HitPoints, 10, 1));
    Reply member = Reply::parse(R"({"d_no":2,"f_no":31,"nick":"Rian","d_hp":500,"d_lv":30,"d_ac":)" +
                                std::to_string(mine->getTag()) + "}");
    Dragon* lent = readLent(member, Dragon::Owner::Friend, 1);
    ASSERT_TRUE(lent);
    EXPECT_EQ(lent->getFriendNo(), 31);
    EXPECT_EQ(lent->getBonusHp(), 0);
    lent->setAcc(0, charm);
    EXPECT_EQ(lent->getBonusCritical() + lent->getBonusDodge(), mine->getRate());
    EXPECT_FALSE(readLent(Reply(), Dragon::Owner::Bot, 1));
}

TEST_F(Strength, ElementsLendEachOther) {
    static const std::map<std::string, int> species = [] {
        std::map<std::string, int> found;
        for (int no = 1; no < 200; ++no)
            if (Dragon* dragon = Dragon::getDragon(no)) found.emplace(dragon->getTypeStr(), no);
        return found;
    }();
    constexpr const char* names[] = {"critical", "attack", "defence", "life", "dodge"};
    struct {
        std::array<const char*, 3> team;
        std::string expected;
    } cases[] = {
        {{"E", "W", "E"}, "defence 25 dodge 25, defence 50 dodge 50, defence 25 dodge 25, "},
        {{"F", "w", "F"}, "critical 50, critical 100, critical 50, "},
        {{"E", "F", "L"}, ", , , "},
        {{"w", "D", "W"}, ", , , "},
        {{"L", "w", "L"}, "life 50, life 100, life 50, "},
        {{"L", "W", "D"}, "life 50 attack 25, life 25 dodge 25, life 25 attack 25, "},
    };
    for (auto& [team, expected] : cases) {
        std::vector<Ref<Dragon>> dragons;
        for (const char* element : team) dragons.push_back(Dragon::getDragon(species.at(element)));
        std::string told;
        for (auto& bonuses : bonusesOf(dragons)) {
            for (auto [kind, percent] : bonuses)
                told += (told.empty() || told.ends_with(", ") ? "" : " ") + std::string(names[kind]) + " " +
                        std::to_string(percent);
            told += ", ";
        }
        EXPECT_EQ(told, expected);
    }
}

TEST_F(Strength, StepsAreReadFromThePlayersSide) {
    Reply process =
        Reply::parse(R"([{"att":"S","type":"CM","hp":"7","special":1},{"att":"C","type":null},{}])");
    struct {
        char side;
        std::string first, second;
    } cases[] = {{'s', "S", "C"}, {'c', "C", "S"}};
    for (auto& [side, first, second] : cases) {
        auto steps = readFightSteps(process, side);
        ASSERT_EQ(steps.size(), 3u);
        EXPECT_EQ(steps[0].att + steps[0].type, first + "CM");
        EXPECT_EQ(steps[0].hp[0], 7);
        EXPECT_EQ(steps[1].att + steps[1].type, second);
        EXPECT_EQ(steps[2].att, "");
    }
}

}  // namespace
