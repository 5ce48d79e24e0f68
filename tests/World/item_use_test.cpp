#include "Classes/Model/Dragon/Breed.h"
#include "Classes/Model/Dragon/DragonBook.h"
#include "Classes/Model/Item/ItemUse.h"

#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Model/Dragon/Ascension.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Dragon/Hatching.h"
#include "Classes/Model/Dragon/Spirit.h"
#include "Classes/Model/Item/TreasureBox.h"
#include "Classes/Model/Player/Quest.h"
#include "Classes/Model/Player/UserStatus.h"
#include "engine/base/clock.h"
#include "engine/base/events.h"
#include "engine/base/text.h"
#include "engine/files/settings.h"
#include "tests/support/sample_world.h"

#include <set>

namespace {

using enum ItemUse::Next;
constexpr int earthDragon = 5, fireDragon = 3;

// A player with one earth dragon of level 10.
class ItemUses : public SampleWorld {
protected:
    void SetUp() override {
        SampleWorld::SetUp();
        own(earthDragon, "D_LEVEL = 10");
        ASSERT_TRUE(db::exec("test", "UPDATE TB_MYDRAGONS SET D_VISIBLE = 1"));
    }

    Reason reason{"test"};

    // Puts such values into the row of a new dragon.
    int own(int species, const std::string& values = "") {
        EXPECT_TRUE(Dragon::rewardedDragon(species, {100, 30, 20}, 0));
        int tag = db::value("test", "SELECT max(D_TAG) FROM TB_MYDRAGONS", 0);
        if (!values.empty()) set(values + format(" WHERE D_TAG = %d", tag));
        return tag;
    }
    static void set(const std::string& values) {
        ASSERT_TRUE(db::script("UPDATE TB_MYDRAGONS SET " + values)) << values;
    }
    static int stored(const std::string& column, int tag = 1) {
        static std::set<std::string> queries;  // which the database knows by their place in memory
        auto query = queries.insert("SELECT " + column + " FROM TB_MYDRAGONS WHERE D_TAG = ?").first;
        return db::value("test", db::Sql::built(*query), -1, tag);
    }
    static void hold(int item, int count) { ASSERT_TRUE(Item::updateUserItemByNo(item, count, "test")); }
    static int held(int item) {
        Item* kind = Item::getItemByNo(item);
        for (const Ref<Item>& one : Item::getUserItem(kind->getItemType()))
            if (one->getNo() == item) return one->getCount();
        return 0;
    }
    static ItemUse use(int item, int accessory = 0) {
        Ref<Item> kind = Item::getItemByNo(item);
        return ItemUse::begin(*kind, accessory);
    }
};

TEST_F(ItemUses, ChangeTheMainDragonOrSayWhyNot) {
    struct Case {
        int item;
        const char* before;  // of the dragon
        ItemUse::Next next;
        std::string message;
        const char* column = nullptr;
        int after = 0;
    };
    auto drunk = [](int from) { return text("eyePieceUseComment", from, from + 10); };
    auto disliked = [](int food) {
        return text("notCorrectFoodComment", Item::getItemByNo(food)->getName());
    };
    const Case cases[] = {
        {16, "D_STUN = 1", Done, text("cured"), "D_STUN", 0},
        {16, "D_STUN = 0", Refused, text("dragonNotStunned")},
        {49, "D_FOOD = 30", Done, text("dragonNotHungry"), "D_FOOD", 80},
        {49, "D_FOOD = 60", Done, text("dragonNotHungry"), "D_FOOD", 100},
        {1, "D_FOOD = 99", Done, text("dragonNotHungry"), "D_FOOD", 100},
        {53, "D_FOOD = 0", Done, text("dragonNotHungry"), "D_FOOD", 100},
        {56, "D_FOOD = 0", Done, text("dragonNotHungry"), "D_FOOD", 100},
        {1, "D_FOOD = 100", Refused, text("notHungry")},
        {2, "D_FOOD = 0", Refused, disliked(2)},
        {54, "D_FOOD = 0", Refused, disliked(54)},
        {5, "D_GEM1 = 8, D_GEM2 = 8, D_GEM3 = 0, D_GEM4 = 8, D_GEM5 = 8", Done, "", "D_GEM3", 5},
        {5, "D_GEM3 = 8", Refused, text("noGemSlot")},
        {41, "D_GEM1 = 0, D_GEM2 = 0, D_GEM3 = 0, D_GEM4 = 0", Done, text("gemSlotReset"), "D_GEM5", 0},
        {41, "D_GEM5 = 0", Refused, text("gemSlotEmpty")},
        {190, "D_ACC2 = 6, D_ACC3 = 189", Done, drunk(89), "D_ACC3", 199},
        {190, "D_ACC2 = 6, D_ACC3 = 190", Refused, text("cannotCumulateDrinkRate")},
        {191, "D_ACC2 = 6, D_ACC3 = 105", SwapDrink, "", "D_ACC3", 105},
        {191, "D_ACC2 = 6, D_ACC3 = 100", Done, drunk(0), "D_ACC3", 210},
        {199, "D_ACC3 = 0, D_CAPSULE = 1", Done, drunk(0)},
        {200, "D_ACC3 = 0, D_CAPSULE = 1", Refused, text("cannotUseEyePiece")},
        {190, "D_CAPSULE = 2", Refused, text("cannotUseEyePiece")},
        {212, "D_CAPSULE = 0", Refused, text("wrongDragon")},
        {95, "D_LEVEL = 40", Refused, text("cave_bag_etc_capsule_error1")},
        {98, "D_LEVEL = 34", Refused, text("cave_bag_etc_capsule_error2")},
        {98, "D_LEVEL = 35", ChangeCapsule, ""},
        {98, "D_CAPSULE = 1", Refused, text("cave_bag_etc_capsule_error3")},
        {40, "D_LEVEL = 1", Refused, text("cannotUseAtLevel1")},
        {40, "D_LEVEL = 5, D_HP_PREV = 0", Refused, text("cannotUseAgain")},
        {40, "D_HP_PREV = 90", ChangeLevel, ""},
        {403, "D_LEVEL = 39", ChangeLevel, ""},
        {403, "D_LEVEL = 40", Refused, text("fullGrown")},
        {426, "D_CAPSULE = 1", Refused, text("fullGrown")},
        {426, "D_CAPSULE = 1, D_LEVEL = 39", ChangeLevel, ""},
        {426, "D_CAPSULE = 0", Refused, text("cave_item_levelup_comment1")},
        {17, "D_CAPSULE = 0", ChangeLevel, ""},
        {17, "D_CAPSULE = 1", Refused, text("cave_item_levelup_comment1")},
        {18, "D_CAPSULE = 0", Refused, text("onlyOneDragon")},
        {390, "D_CAPSULE = 0", Nothing, ""},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(format("%d with %s", one.item, one.before));
        set(one.before);
        hold(one.item, 1);
        ItemUse result = use(one.item);
        EXPECT_EQ(result.next, one.next);
        EXPECT_EQ(result.message, one.message);
        EXPECT_EQ(held(one.item), one.next == Done ? 0 : 1);
        if (one.column) EXPECT_EQ(stored(one.column), one.after);
        if (held(one.item)) hold(one.item, -1);
    }
}

TEST_F(ItemUses, SkinsAreForGrownDragonsOfTheirKind) {
    set("D_NO = 3");
    for (auto [before, refusal] : {std::pair{"D_LEVEL = 19", "canUseFromLevel20"},
                                   {"D_CAPSULE = 2", "cannotBeCapsule"},
                                   {"D_CAPSULE = 1, D_LEVEL = 5", ""},
                                   {"D_CAPSULE = 1", "wrongDragon"}}) {
        set(before);
        hold(212, 1);
        ItemUse result = use(212);
        EXPECT_EQ(result.message, *refusal ? text(refusal) : text("skinAdded")) << before;
    }
}

TEST_F(ItemUses, NeedADragonWhereTheyActOnOne) {
    ASSERT_TRUE(db::exec("test", "DELETE FROM TB_MYDRAGONS"));
    hold(91, 1);
    UserStatus::getInstance()->setHealth(-UserStatus::getHealth());
    for (int item : {1, 5, 16, 17, 18, 40, 41, 190, 212, 403}) EXPECT_EQ(use(item).next, Nothing) << item;
    EXPECT_EQ(use(91).message, text("fatigueReset"));
    EXPECT_EQ(UserStatus::getHealth(), 10);
    EXPECT_EQ(use(91).message, text("fatigueFull"));
}

TEST_F(ItemUses, NeedNoDrinkForEnergyThatHasComeBack) {
    hold(91, 1);
    UserStatus::getInstance()->setHealth(-UserStatus::getHealth());
    settings::set("HealthTime", Clock::seconds() - 86400);
    EXPECT_EQ(use(91).message, text("fatigueFull"));
    EXPECT_EQ(held(91), 1);
    EXPECT_EQ(UserStatus::getHealth(), 10);
}

TEST_F(ItemUses, LevelItemsAreCounted) {
    auto count = [](ItemUse use) {
        if (use.afterwards) use.afterwards();
        return std::pair(Item::loadLvUpCnt(), Item::loadLvDownCnt());
    };
    set("D_LEVEL = 40, D_HP_PREV = 90");
    EXPECT_EQ(count(use(17)), std::pair(1, 0)) << "also when refused";
    EXPECT_EQ(count(use(40)), std::pair(0, 1));
    count(use(426));
    EXPECT_EQ(count(use(17)), std::pair(2, 1));
    EXPECT_EQ(count(use(17)), std::pair(0, 0));
    set("D_LEVEL = 1");
    EXPECT_EQ(count(use(40)), std::pair(0, 0));
}

TEST_F(ItemUses, AccessoriesAreWornByOneDragon) {
    int other = own(fireDragon);
    hold(57, 2);
    int first = Item::getLastAccItemTag() - 1, second = first + 1;
    EXPECT_EQ(use(57, first).next, Done);
    EXPECT_EQ(use(57, second).next, Done);
    EXPECT_EQ(stored("D_ACC1"), second);
    EXPECT_FALSE(Item::getMyAccItem(first)->isWorn());
    EXPECT_EQ(use(57, second).next, SwapAccessory);

    ASSERT_TRUE(Dragon::setVisibleDragon(other));
    ASSERT_TRUE(wearAccessory(first));
    ASSERT_TRUE(wearAccessory(second));
    EXPECT_EQ(stored("D_ACC1"), 0);
    EXPECT_EQ(stored("D_ACC1", other), second);
    EXPECT_FALSE(Item::getMyAccItem(first)->isWorn());
    ASSERT_TRUE(takeOffAccessory(*Dragon::getVisibleDragon()));
    EXPECT_FALSE(Item::getMyAccItem(second)->isWorn());
    EXPECT_EQ(stored("D_ACC1", other), 0);
}

TEST_F(ItemUses, PiecesBecomeSomethingNew) {
    hold(147, 29);
    EXPECT_EQ(use(147).message, text("notEnoughItem"));
    hold(147, 1);
    EXPECT_EQ(use(147).message, text("combinationSuccess"));
    EXPECT_EQ(held(147), 0);
    EXPECT_EQ(held(148), 1);
    for (int part : {150, 153, 155, 157, 179}) hold(part, 1);
    EXPECT_EQ(use(153).message, text("notEnoughItem"));
    hold(180, 1);
    EXPECT_EQ(use(153).message, text("makeSucceeded"));
    EXPECT_EQ(held(158), 1);
    EXPECT_EQ(held(155), 0);
}

TEST_F(ItemUses, PortalOpensOnceForStrongDragons) {
    hold(159, 1);
    auto open = [] { return ItemUse::openPortal(*Item::getItemByNo(159), *Dragon::getVisibleDragon()); };
    set("D_LEVEL = 29");
    EXPECT_EQ(open().next, Refused);
    set("D_LEVEL = 30");
    EXPECT_EQ(open().message,
              text("prevBossWarning", Dragon::getVisibleDragon()->getName(), text("underdungeon")));
    for (int i = 0; i < 5; ++i) Dragon::getVisibleDragon()->updateBossCleared();
    EXPECT_EQ(open().next, Done);
    EXPECT_EQ(held(159), 0);
    EXPECT_EQ(open().next, EnterPortal) << "without another item";
}

// --- eggs ---------------------------------------------------------------------------------------------

TEST_F(ItemUses, HatchingTakesWhatIsThereAndBuysTheRest) {
    struct Case {
        int dragons, incubators, places, diamonds;
        int price;  // -1: too dear
        int incubatorsLeft, placesLeft;
    };
    for (const Case& one : {Case{4, 1, 1, 9, 0, 0, 1},
                            {5, 1, 1, 9, 0, 0, 0},
                            {5, 1, 0, 3, 3, 0, 0},
                            {5, 1, 0, 2, -1, 1, 0},
                            {5, 0, 1, 5, 5, 0, 0},
                            {3, 0, 1, 5, 5, 0, 1},
                            {3, 0, 1, 4, -1, 0, 1},
                            {5, 0, 0, 8, 8, 0, 0},
                            {5, 0, 0, 7, -1, 0, 0}}) {
        SCOPED_TRACE(format("%d dragons, %d incubators, %d places, %d diamonds", one.dragons, one.incubators,
                            one.places, one.diamonds));
        for (const char* table : {"TB_MYDRAGONS", "TB_ETCS", "TB_GET_EGGS"})
            ASSERT_TRUE(db::script(format("DELETE FROM %s", table)));
        for (int i = 0; i < one.dragons; ++i) own(fireDragon);
        if (one.incubators) hold(15, one.incubators);
        if (one.places) hold(42, one.places);
        ASSERT_TRUE(player::setDiamonds(one.diamonds));
        updateEgg(earthDragon, 1);

        Hatching hatching(earthDragon);
        EXPECT_EQ(hatching.refusal(), nullptr);
        EXPECT_EQ(hatching.isAffordable(), one.price >= 0);
        EXPECT_EQ(hatching.hatch(), one.price >= 0);
        EXPECT_EQ(UserStatus::getCash(), one.diamonds - std::max(one.price, 0));
        EXPECT_EQ(Item::getItemInfo(15), one.incubatorsLeft);
        EXPECT_EQ(Item::getItemInfo(42), one.placesLeft);
        EXPECT_EQ(Item::getMyItemEggCnt(earthDragon), one.price < 0);
        EXPECT_EQ(Dragon::getVisibleDragon() != nullptr, one.price >= 0);
    }
}

TEST_F(ItemUses, SomeEggsCantHatch) {
    updateEgg(53, 1);
    hold(15, 1);
    EXPECT_STREQ(Hatching(53).refusal(), "noBlackIncuvator");
    EXPECT_FALSE(Hatching(53).hatch());
    hold(158, 1);
    EXPECT_TRUE(Hatching(53).hatch());
    EXPECT_EQ(Item::getItemInfo(15), 1);
    while (Dragon::getMyDragons().size() < 50) own(fireDragon);
    EXPECT_STREQ(Hatching(earthDragon).refusal(), "caveFull3");
}

TEST_F(ItemUses, FailedHatchingCostsNothing) {
    ASSERT_TRUE(player::setDiamonds(8));
    int unknown = 9999;
    EXPECT_FALSE(Hatching(unknown).hatch());
    EXPECT_EQ(UserStatus::getCash(), 8);
    EXPECT_EQ(stored("D_VISIBLE"), 1);
}

TEST_F(ItemUses, MysteryEggsBecomeADragonsEgg) {
    for (auto [no, element] : {std::pair{0, ""}, {-1, "E"}, {-4, "w"}, {-6, "D"}, {-9, ""}}) {
        updateEgg(no, 1);
        int dragon = MysteryEgg::open(no).dragon;
        ASSERT_GT(dragon, 0);
        if (*element) EXPECT_EQ(Dragon::getDragon(dragon)->getTypeStr(), element);
        if (no == -9) EXPECT_LE(dragon, 33);
        EXPECT_GT(Item::getMyItemEggCnt(dragon), 0);
        EXPECT_EQ(Item::getMyItemEggCnt(no), 0);
    }
}

// --- farewell -----------------------------------------------------------------------------------------

TEST_F(ItemUses, AscensionNeedsDragonsThatStay) {
    own(fireDragon);
    EXPECT_EQ(use(18).next, Ascend);
    set("D_ACC1 = 7");
    EXPECT_EQ(use(18).message, text("removeAccMsg"));
    ASSERT_TRUE(updateDragonBreed(2, own(fireDragon), 1000, 1));
    EXPECT_EQ(use(18).message, text("onlyOneDragon"));
}

TEST_F(ItemUses, AscendingDragonLeavesDiamondsAndASuccessor) {
    for (auto [level, diamonds] : {std::pair{9, 2}, {10, 3}, {19, 3}, {20, 5}, {34, 5}, {35, 8}})
        EXPECT_EQ(Ascension::diamondsFor(level), diamonds) << level;

    int free = own(fireDragon), mother = own(fireDragon), father = own(fireDragon);
    ASSERT_TRUE(updateDragonBreed(mother, father, 1000, 1));
    EXPECT_FALSE(Ascension::carryOut()) << "without the elixir";
    hold(18, 2);
    int cash = UserStatus::getCash();
    auto done = Ascension::carryOut();
    ASSERT_TRUE(done);
    EXPECT_EQ(UserStatus::getCash(), cash + 3);
    EXPECT_EQ(Dragon::getVisibleDragon()->getTag(), free);
    EXPECT_EQ(Item::getItemInfo(18), 1);
    ASSERT_TRUE(Ascension::carryOut());
    EXPECT_EQ(Dragon::getVisibleDragon(), nullptr) << "parents stay with their egg";
    EXPECT_EQ(Dragon::getMyDragons().size(), 2u);
}

class SpiritedUses : public ItemUses {
protected:
    void SetUp() override {
        startJava({.versionCode = 401});  // the first one with spirits
        ItemUses::SetUp();
    }
};

TEST_F(SpiritedUses, OnlyTheAscendingDragonsSpiritGoesWithIt) {
    int successor = own(fireDragon);
    ASSERT_TRUE(Spirit::updateSpiritDataSet(Reply::parse(R"([{"S_NO":"1"}])")));
    ASSERT_TRUE(db::exec("test",
                         "INSERT INTO TB_MYSPIRITS (spirit_keyno, dragon_tag, is_dragon_tag) "
                         "VALUES (0, 1, 1), (2, ?, 1)",
                         successor));
    hold(18, 1);
    ASSERT_TRUE(Ascension::carryOut());
    EXPECT_EQ(db::value("test", "SELECT group_concat(spirit_keyno) FROM TB_MYSPIRITS", ""), "2");
    EXPECT_EQ(Spirit::getSpiritAtTaggedDragon(successor).value().keyNo, 2);
}

// --- boxes --------------------------------------------------------------------------------------------

TEST_F(ItemUses, BoxesGiveWhatTheyShow) {
    GameManager::getInstance()->goldAndExpMultiplier = 2;
    for (auto kind : {TreasureBox::Beach, TreasureBox::CardCode, TreasureBox::Secret, TreasureBox::Dark})
        for (int i = 0; i < 15; ++i) {
            int gold = UserStatus::getMoney(), diamonds = UserStatus::getCash();
            auto count = [&](const Reward& prize) {
                return prize.kind == Reward::Egg ? Item::getMyItemEggCnt(prize.no) : held(prize.no);
            };
            ASSERT_TRUE(db::exec("test", "UPDATE TB_USER SET OPEN_BOX_DATE = 0"));
            TreasureBox box = TreasureBox::open(kind);
            ASSERT_EQ(box.prizes.size(), 3u);
            for (const Reward& prize : box.prizes) {
                EXPECT_FALSE(prize.name().empty()) << prize.no;
                if (prize.kind == Reward::Gold) EXPECT_EQ(UserStatus::getMoney(), gold + prize.amount);
                else if (prize.kind == Reward::Diamonds)
                    EXPECT_EQ(UserStatus::getCash(), diamonds + prize.amount);
                else EXPECT_GE(count(prize), prize.amount) << prize.no;
            }
        }

    int points = UserStatus::getPoint();
    EXPECT_EQ(TreasureBox::open(TreasureBox::Tournament,
                                {{Reward::Item, 15}, {Reward::RankPoints, 0, 12000}, {Reward::Gold, 0, 100}})
                  .prizes.size(),
              3u);
    EXPECT_EQ(UserStatus::getPoint(), points) << "too many to be true";
}

TEST_F(ItemUses, LockedBoxesTakeTheirOwnKeyFirst) {
    hold(173, 3);
    hold(93, 1);
    EXPECT_TRUE(TreasureBox::unlock(173).prizes.empty()) << "that key is for another box";
    hold(174, 1);
    hold(178, 1);
    for (auto [own, master] : {std::pair{0, 1}, {0, 0}}) {
        EXPECT_FALSE(TreasureBox::unlock(173).prizes.empty());
        EXPECT_EQ(Item::getItemInfo(174), own);
        EXPECT_EQ(Item::getItemInfo(178), master);
    }
    EXPECT_TRUE(TreasureBox::unlock(173).prizes.empty());
    EXPECT_EQ(Item::getItemInfo(173), 1);
}

// The master data may lack what a box can hold, and a server may name what this version doesn't know.
TEST_F(ItemUses, BoxesAndMysteryEggsDrawOnlyWhatIsKnown) {
    ASSERT_TRUE(db::script("DELETE FROM TB_DRAGONS_NEW WHERE D_NO NOT IN (5, 21); "
                           "DELETE FROM TB_ITEMS_NEW WHERE ITEM_NO IN (16, 42, 40, 418)"));
    events::tell("catalogue_changed");
    for (int i = 0; i < 40; ++i) {
        for (const Reward& prize : TreasureBox::open(TreasureBox::Dark).prizes)
            EXPECT_TRUE(prize.isKnown()) << prize.no;
        for (const Reward& prize : PresentChoiceManager::choiecePresent(417))
            EXPECT_TRUE(prize.isKnown()) << prize.no;
        updateEgg(-9, 1);
        EXPECT_TRUE(Dragon::getDragon(MysteryEgg::open(-9).dragon));
    }
    int gold = UserStatus::getMoney();
    std::vector<Reward> won{{Reward::Egg, 192}, {Reward::Gold, 0, 100}};
    EXPECT_EQ(TreasureBox::open(TreasureBox::Tournament, won).prizes.size(), 1u);
    EXPECT_EQ(UserStatus::getMoney(), gold + 100);

    hold(417, 1);
    EXPECT_TRUE(TreasureBox::unpack(417, {{Reward::Egg, 106}}).prizes.empty());
    EXPECT_EQ(held(417), 1) << "it stays whole";
}

TEST_F(ItemUses, BeachHasOneBoxADay) {
    auto setDay = [](int day) { settings::set("lastUpdTime", std::to_string(1400000000 + day * 86400)); };
    setDay(0);
    EXPECT_TRUE(TreasureBox::isTreasureBoxVisible());
    ASSERT_FALSE(TreasureBox::open(TreasureBox::Beach).prizes.empty());
    EXPECT_FALSE(TreasureBox::isTreasureBoxVisible());
    EXPECT_TRUE(TreasureBox::open(TreasureBox::Beach).prizes.empty());
    setDay(1);
    EXPECT_TRUE(TreasureBox::isTreasureBoxVisible());
    settings::set("lastUpdTime", "9223372036854775807");
    EXPECT_TRUE(TreasureBox::isTreasureBoxVisible());
}

TEST_F(ItemUses, ABoxThatStillWaitsOnTheNextDayCounts) {
    constexpr int mission = 46;
    ASSERT_TRUE(Quest::updateQuestDataSet());
    settings::set("lastUpdTime", "1400000000");
    Clock::set(1400000000 / 86400 * 86400.0 + 12 * 3600);
    for (auto [hours, counted] : {std::pair{0, 0}, {3, 0}, {11, 1}}) {
        Clock::advance(hours * 3600);
        EXPECT_TRUE(TreasureBox::isTreasureBoxVisible());
        EXPECT_EQ(Quest::getQuest(mission)->current, counted) << hours;
    }
}

TEST_F(ItemUses, PresentsHoldWhatTheirKindCan) {
    for (auto [box, prizes] : {std::pair{416, 3u},
                               {419, 3u},
                               {427, 3u},
                               {417, 3u},
                               {420, 3u},
                               {428, 3u},
                               {418, 1u},
                               {421, 1u},
                               {429, 1u},
                               {314, 1u},
                               {16, 0u}})
        for (int i = 0; i < 40; ++i) {
            std::vector<Reward> drawn = PresentChoiceManager::choiecePresent(box);
            ASSERT_EQ(drawn.size(), prizes) << box;
            for (const Reward& prize : drawn)
                EXPECT_EQ(prize.name().empty(), prize.kind == Reward::Code) << box << " holds " << prize.no;
        }
    hold(416, 1);
    EXPECT_EQ(TreasureBox::unpack(416, {{Reward::Egg, 0, 5}, {Reward::Item, 91, 3}, {Reward::Gold, 0, 10}})
                  .prizes.size(),
              3u);
    EXPECT_EQ(db::value("test", "SELECT LOG FROM TB_USE_LOG2 ORDER BY r_no DESC", ""), "일반 복주머니");
    EXPECT_EQ(db::value("test", "SELECT LOG FROM TB_USE_LOG2 WHERE ITEM_NO = 91 ORDER BY r_no DESC", ""),
              "복주머니");
    EXPECT_EQ(Item::getMyItemEggCnt(0), 5);
    EXPECT_EQ(held(91), 3);
    EXPECT_TRUE(TreasureBox::unpack(416, {{Reward::Item, 91, 3}}).prizes.empty()) << "none is left";
}

}  // namespace
