#include "Classes/Common/Buttons.h"
#include "Classes/Common/Popup.h"
#include "Classes/Common/Screens.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/TutorialManager.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Tutorial/TutorialLayer.h"
#include "Classes/Tutorial/TutorialSteps.h"
#include "engine/files/settings.h"
#include "engine/scene/scene.h"
#include "tests/Model/collector.h"
#include "tests/support/full_table.h"

namespace {

// --- where steps begin ------------------------------------------------------------------------------------

class TutorialStart : public Collector {
protected:
    void SetUp() override {
        Collector::SetUp();
        knowDragons(3);
        ASSERT_TRUE(Dragon::hatchDragon(2));
        ASSERT_TRUE(TutorialManager::updateMyTutorial("FIRST_DRAGON"));
    }
    static bool begins(int place, int step, bool fromFight = false) {
        (void)TutorialManager::updateBasicTutorialNum(step);
        Layer* hub = Layer::create();
        hub->setTag(place);
        return TutorialManager::checkTutorial(hub, fromFight);
    }
    static void grow(int level) {
        (void)Dragon::getVisibleDragon()->setMyDragonList({50, 5, 5}, level, 0, 0);
    }
};

TEST_F(TutorialStart, StepsWaitForTheirHubAndTheirReason) {
    EXPECT_TRUE(begins(Hub::Worldmap, 1));
    EXPECT_TRUE(begins(Hub::Cave, 1));
    EXPECT_FALSE(begins(Hub::Cave, 2));
    EXPECT_TRUE(begins(Hub::Worldmap, 5));
    TutorialManager::updateBasicTutorialBegin(false);
    for (int step : {5, 7, 9}) EXPECT_FALSE(begins(Hub::Worldmap, step)) << step;
    grow(19);
    EXPECT_FALSE(begins(Hub::Worldmap, 10));
    grow(20);
    EXPECT_TRUE(begins(Hub::Worldmap, 10));
    EXPECT_FALSE(begins(Hub::Worldmap, 11, true)) << "comes from a fight";
    EXPECT_TRUE(begins(Hub::Worldmap, 11));
    EXPECT_FALSE(begins(Hub::Worldmap, TutorialManager::finished));
    TutorialManager::updateCardGet(true);
    EXPECT_TRUE(begins(Hub::Worldmap, TutorialManager::finished)) << "cards";
    EXPECT_FALSE(begins(Hub::Cave, 4)) << "cards come first";
}

TEST_F(TutorialStart, WhoHatchedBeforeThereWasATutorialHasDoneIt) {
    EXPECT_FALSE(begins(Hub::Worldmap, 0));
    EXPECT_EQ(TutorialManager::getBasicTutorialNum(), TutorialManager::finished);
}

TEST_F(TutorialStart, PotionsFindASecondLevelToTakeBack) {
    Dragon::Stats before{Dragon::getVisibleDragon()->getHp(), 0, 0};
    EXPECT_TRUE(begins(Hub::Worldmap, 4) && begins(Hub::Worldmap, 4));
    Ref<Dragon> dragon = Dragon::getVisibleDragon();
    EXPECT_EQ(dragon->getLevel(), 2);
    EXPECT_EQ(dragon->getHp(), before.hp + 7) << "once only";
    EXPECT_EQ(dragon->getHpPrev(), before.hp);
}

// --- what the player sees ---------------------------------------------------------------------------------

class TutorialTest : public GameTest {
protected:
    void SetUp() override {
        start();
        giveDragon(1);
        settings::set("accountLinked", 1);
        ASSERT_TRUE(UserStatus::setUserGotFirstEgg() && TutorialManager::updateMyTutorial("FIRST_DRAGON"));
    }
    void read(int lines) {
        for (int i = 0; i < 2 * lines; ++i) {
            advance(0.6);
            tap(Point{400, 300});
        }
    }
    void follow(int taps) {
        for (int i = 0; i < taps; ++i) {
            tap("added/ring");
            advance(1);
        }
    }
    void readUntil(const char* what) {
        for (int i = 0; i < 9 && !isSeen(what); ++i) read(1);
        see(what);
    }
    void winFirstFight() {
        see("Nuri");
        read(1);
        follow(3);  // the fields, the forest, its window
        readUntil("language/bt_fight");
        tap("added/ring");
    }
};

TEST_F(TutorialTest, OnlyWhatTheHandPointsAtCanBePressed) {
    int bags = 0, cards = 0, eggs = 0;
    Layer* hub = Layer::create();
    hub->setTag(Hub::Cave);
    auto openBag = [&] {
        ++bags;
        Popup* bag = Popup::create();
        bag->setContentSize({400, 300});
        bag->add(Menu::of(MenuItemCustom::create("common/top_egg", [&, bag] { ++eggs, bag->hide(); })),
                 {.at = {100, 200}});
        bag->show(hub);
    };
    hub->add(Menu::of(MenuItemCustom::create("cave/bt_inven", openBag)), {.at = {750, 45}});
    hub->add(Menu::of(MenuItemCustom::create("cave/bt_card", [&] { ++cards; })), {.at = {750, 290}});
    Director::get().replace(Scene::of(hub));
    hub->add(TutorialLayer::create({press(pictured("cave/bt_inven")), press(pictured("common/top_egg")),
                                    says("basicTutorial2_", 1, {2}), press(pictured("cave/bt_book"))},
                                   false),
             {.z = StoryPlayer::z});

    auto tapAll = [&] {
        advance(0.5);
        for (Point at : {Point{750, 290}, {750, 45}, {300, 290}}) tap(at);
    };
    tapAll();
    tapAll();
    EXPECT_EQ(bags + 10 * eggs + 100 * cards, 11);
    see("Nuri");
    read(1);
    gone("Nuri");
    tap(Point{750, 290});
    EXPECT_EQ(cards, 0);
    advance(6);
    tap(Point{750, 290});
    EXPECT_EQ(cards, 1) << "free again: there is no book";
}

// The game pressed a button whose window was gone.
TEST_F(TutorialTest, ButtonThatGoesIsNotPressed) {
    int eggs = 0;
    Layer* hub = Layer::create();
    Director::get().replace(Scene::of(hub));
    Ref<Menu> bag =
        hub->add(Menu::of(MenuItemCustom::create("common/top_egg", [&] { ++eggs; })), {.at = {300, 200}});
    hub->add(
        TutorialLayer::create({press(pictured("common/top_egg")), says("basicTutorial2_", 1, {2})}, false),
        {.z = StoryPlayer::z});
    advance(0.5);
    see("added/ring");
    bag->remove();
    tap(Point{300, 200});
    EXPECT_EQ(eggs, 0);
    see("Nuri");
}

TEST_F(TutorialTest, StepIsDoneAsItsRewardIsTaken) {
    ASSERT_TRUE(TutorialManager::updateBasicTutorialNum(TutorialManager::finished) &&
                TutorialManager::updateCardGet(true));
    int before = UserStatus::getCash();
    Screens::open("Worldmap", {});
    see("Nuri");
    read(5);
    see("3 diamonds");
    EXPECT_EQ(UserStatus::getCash(), before);
    EXPECT_FALSE(TutorialManager::getCardClear());
    tap("OK");
    advance(2);
    EXPECT_EQ(UserStatus::getCash(), before + 3);
    EXPECT_TRUE(TutorialManager::getCardClear());
    EXPECT_FALSE(isSeen("Nuri"));
}

TEST_F(TutorialTest, WelcomeGiftsComeAllTogether) {
    ASSERT_TRUE(TutorialManager::updateBasicTutorialNum(4));
    Layer* hub = Layer::create();
    Director::get().replace(Scene::of(hub));
    hub->add(StoryPlayer::create({TutorialStep::due(Hub::Cave, 4)->moments.back()}), {.z = StoryPlayer::z});
    int before = UserStatus::getCash();
    see("10 diamonds");
    EXPECT_EQ(Item::getItemInfo(17), 0);
    tap("OK");
    see(Item::getItemByNo(17)->getName());
    EXPECT_EQ(UserStatus::getCash(), before + 10);
    for (int thing : {15, 16, 17, 18, 40, 189}) EXPECT_EQ(Item::getItemInfo(thing), 10) << thing;
    EXPECT_EQ(TutorialManager::getBasicTutorialNum(), 5);
}

TEST_F(TutorialTest, SkippingGoesOnWithTheNextChapter) {
    ASSERT_TRUE(TutorialManager::updateBasicTutorialNum(5));
    Screens::open("Worldmap", {});
    tap("tutorial/skip");
    tap("Cancel");
    see("Nuri");
    tap("tutorial/skip");
    tap("OK");
    gone("tutorial/skip");
    EXPECT_EQ(TutorialManager::getBasicTutorialNum(), 7);
}

TEST_F(TutorialTest, FirstFightIsWonUnderTheHand) {
    ASSERT_TRUE(TutorialManager::updateBasicTutorialNum(2));
    Screens::open("Worldmap", {});
    winFirstFight();
    readUntil("common/txt_lvup");
    int grown = Dragon::getVisibleDragon()->getHp();
    Screens::open("Worldmap", {});  // as if the app had ended there
    winFirstFight();
    readUntil("common/txt_lvup");
    EXPECT_EQ(Dragon::getVisibleDragon()->getHp(), grown);
    tap("OK");
    see("Zumon");
    EXPECT_EQ(TutorialManager::getBasicTutorialNum(), 3);
}

TEST_F(TutorialTest, FirstFightBeginsAnewWhenItsLevelCannotBeStored) {
    ASSERT_TRUE(TutorialManager::updateBasicTutorialNum(2));
    {
        FullTable levels("TB_LV_LOG");
        Screens::open("Worldmap", {});
        winFirstFight();
        readUntil("Nuri");
    }
    winFirstFight();
    readUntil("common/txt_lvup");
}

TEST_F(TutorialTest, PotionsBringABetterLevel) {
    ASSERT_TRUE(TutorialManager::updateBasicTutorialNum(4));
    int before = Dragon::getVisibleDragon()->getHp();
    Screens::open("Worldmap", {});
    follow(1 + 5);  // the cave; the bag, its tab, the potion, and two windows
    see("Zumon");
    EXPECT_EQ(Dragon::getVisibleDragon()->getLevel(), 1);
    read(2);
    follow(5);
    see("Zumon");
    EXPECT_EQ(Dragon::getVisibleDragon()->getLevel(), 2);
    EXPECT_EQ(Dragon::getVisibleDragon()->getHp(), before + 9);
    read(4);
    see("10 diamonds");
}

// The app has ended after the mission's reward was taken: its button won't come again.
TEST_F(TutorialTest, AStepGoesOnWithoutWhatIsDone) {
    ASSERT_TRUE(TutorialManager::updateBasicTutorialNum(1));
    for (int buttons : {4, 2}) {
        Screens::open("CaveScene", {});
        see("Nuri");
        read(3);
        follow(buttons);
    }
    see("Nuri");
    read(1);
    advance(2);
    EXPECT_EQ(TutorialManager::getBasicTutorialNum(), 2);
}

TEST_F(TutorialTest, StonesBuyAnEgg) {
    ASSERT_TRUE(TutorialManager::updateBasicTutorialNum(7) && Item::updateUserItemByNo(12, 5, "test"));
    Screens::open("Worldmap", {});
    see("Nuri");
    read(3);
    follow(3);  // the department, the egg, its price
    see("Nuri");
    EXPECT_EQ(Item::getUserItem(ItemType::Egg).size(), 1u);
    EXPECT_EQ(Item::getItemInfo(12), 4) << "but for the one that the beach has brought";
}

TEST_F(TutorialTest, AHurtDragonIsTakenToTheFortuneTeller) {
    ASSERT_TRUE(TutorialManager::updateBasicTutorialNum(9));
    TutorialManager::updateBasicTutorialBegin(true);
    Dragon::updateStunDate();  // a new day heals
    Dragon::getVisibleDragon()->updateDStun(1);
    Screens::open("Worldmap", {});
    see("your dragon is hurt");
    read(3);
    see("fortune/bt_heal");
    follow(1);
    see("One hour in bed?");
    read(1);
    listen("give it to the dragon");
    read(1);
    EXPECT_TRUE(Dragon::getVisibleDragon()->getStun());
    tap("OK");
    EXPECT_FALSE(Dragon::getVisibleDragon()->getStun());
    read(2);
    tap("OK");
    EXPECT_EQ(TutorialManager::getBasicTutorialNum(), 10);
}

}  // namespace
