#include "Classes/Common/Fight/Adventure.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Model/Item/Card.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Model/World/Hub.h"
#include "Classes/SkyField/SkyMazeItems.h"
#include "engine/files/settings.h"
#include "tests/support/full_table.h"
#include "tests/support/game.h"

namespace {

class SkyFields : public GameTest {
protected:
    void SetUp() override {
        start({.versionCode = 512, .drawing = false});
        becomeExperienced();
    }

    void open(ScreenName name) {
        Screens::open(name, {});
        advance(0.1);
        scene = Director::get().running();
    }
    void goOn() {
        tap(Point{400, 60});
        tap(Point{400, 60});
        settle();
    }
    void pickTeam() {
        goOn();
        tap(Point{110, 250});
        tap(Point{320, 250});
        tap("language/bt_tag_start");
        settle();
    }
    void playToTheEnd() {
        for (int i = 0; i < 20 && Director::get().running() == scene; ++i) {
            if (isSeen(text("ok"))) tap(text("ok"));
            else tap(Point{400, 60});
            settle();
        }
        EXPECT_EQ(Director::get().running()->firstChild()->getTag(), Hub::SkyCastle);
    }
    static int cards(int no) {
        for (auto& card : Card::getUserCards())
            if (card->no == no) return card->count;
        return 0;
    }
    static int stunned() {
        auto dragons = Dragon::getMyDragons();
        return static_cast<int>(std::ranges::count_if(dragons, [](auto& one) { return one->getStun(); }));
    }

    Ref<Scene> scene;
};

TEST_F(SkyFields, EveryFightLeadsHome) {
    constexpr int card = 12;
    struct {
        const char* reply;
        int cards, stunned;
    } const cases[] = {
        {R"({"rs":1,"process":[{"att":"P","attDragon":1,"type":"C1","hp":0,"hp2":9,"hp3":9,"hp4":0}],)"
         R"("rewardType":"card","rewardNo":12,"rewardAmount":1})",
         1, 1},
        {R"({"rs":1,"process":[{"att":"D4","type":"C2","hp":0,"hp2":0,"hp3":0,"hp4":7}]})", 0, 3},
        {R"({"rs":0,"process":[{"att":"D4","type":"C2","hp":0,"hp2":0,"hp3":0,"hp4":7}]})", 0, 0},
        {R"({"rs":1,"process":[]})", 0, 0},
        {"busy", 0, 0},
    };
    for (auto& [reply, won, beaten] : cases) {
        SCOPED_TRACE(reply);
        server::reply("sky/join_sky.php", reply);
        int before = cards(card);
        open({"SkyFieldAdventureScene", FieldType::RuinedCastle});
        auto& way = dynamic_cast<Adventure&>(*scene->firstChild());
        way.then([&way] { way.showMonster(); });
        pickTeam();
        tap("language/bt_fight");
        settle(20);
        if (isSeen("Cancel")) tap("Cancel");  // instead of asking again
        EXPECT_EQ(stunned(), beaten);
        playToTheEnd();
        EXPECT_EQ(cards(card), before + won);
        Dragon::updateStunAllOff();
    }
}

// It counts for the story's task, whichever way the player takes home. Who leaves early hasn't explored
// anything.
TEST_F(SkyFields, AWholeWayCountsAlsoWhenTheExitEndsIt) {
    constexpr int task = 8;
    constexpr auto counted = "adventure_old";
    ASSERT_TRUE(player::tell("sky", task));
    for (bool isWhole : {false, true}) {
        open({"SkyFieldAdventureScene", FieldType::RuinedCastle});
        auto& way = dynamic_cast<Adventure&>(*scene->firstChild());
        way.then([&way] { way.showItem(); });
        for (int i = 0; i < 3 && isWhole; ++i) goOn();
        back();
        if (Director::get().running() == scene) back();
        settle();
        EXPECT_EQ(settings::get(counted, 0), isWhole);
    }
}

// A run that the server can't go on with ends with what was reached.
TEST_F(SkyFields, TheMazeLetsEverybodyOut) {
    constexpr auto waves = "sky/sky_monster_data.php", results = "sky/saveMazeResult.php";
    int energy = UserStatus::getHealth();
    server::reply(waves, R"({"monster":[]})");
    open("SkyMazeLobbyScene");
    tap("sky_maze/skycastle_startBT");
    settle();
    pickTeam();
    tap(text("ok"));
    see("sky_maze/skycastle_startBT");
    EXPECT_EQ(UserStatus::getHealth(), energy) << "nobody has come";

    server::reply(waves, R"({"monster":[{"no":125,"hp":1,"att":1,"def":0,"lv":30}]})");
    tap("sky_maze/skycastle_startBT");
    settle();
    pickTeam();
    EXPECT_EQ(UserStatus::getHealth(), energy - 3);
    server::reply(waves, {.cut = true});
    server::reply(results, {.cut = true});
    for (int i = 0; i < 10 && !isSeen(text("networkError")); ++i) advance(3);
    tap(text("cancel"));  // instead of asking again
    see("language/txt_treasurebox");
    tap(text("ok"));
    see("sky_maze/skycastle_startBT");
}

TEST_F(SkyFields, TheMazeEndsAlsoWhenThePhoneIsFull) {
    FullTable exchanges("TB_EXCHANGES");
    server::reply("sky/sky_monster_data.php",
                  R"({"monster":[{"no":125,"hp":99999,"att":1,"def":0,"lv":30}]})");
    open("SkyMazeLobbyScene");
    tap("sky_maze/skycastle_startBT");
    settle();
    pickTeam();
    advance(3);
    back();
    tap(text("ok"));
    settle(9);
    see(text("systemError"));
    tap(text("ok"));
    see("sky_maze/skycastle_startBT");
}

TEST(MazeItems, TendWhoNeedsThem) {
    using namespace mazeItems;
    struct {
        int item, hp, after;
        bool helps;
    } const cases[] = {{bandage, 100, 150, true}, {bandage, 250, 300, true}, {bandage, 300, 300, false},
                       {bandage, 0, 0, false},    {feather, 0, 300, true},   {feather, 1, 1, false}};
    for (auto [item, hp, after, helps] : cases) {
        Effect effect = tend(item, hp, 300);
        EXPECT_EQ(effect.hp, after);
        EXPECT_EQ(effect.refusal == nullptr, helps);
    }
}

}  // namespace
