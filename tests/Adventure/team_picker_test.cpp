#include "Classes/Common/Fight/TeamPicker.h"
#include "engine/files/settings.h"
#include "engine/scene/scene.h"
#include "tests/support/game.h"

#include <gtest/gtest.h>

namespace {

class TeamPickers : public GameTest {
protected:
    void SetUp() override {
        start({.drawing = false});
        becomeExperienced();
        lists.own = Dragon::getMyDragons(Dragon::Mine::GrownOthers);
        PartyLists::sort(lists.own);
    }

    void open(TeamOptions options) {
        Layer* layer = make<Layer>();
        picker = layer->add(TeamPicker::create(lists, std::move(options), [this](TeamPicker::Cards cards) {
            team.clear();
            for (auto& card : cards) team.push_back(card->getDragon());
        }));
        Director::get().replace(Scene::of(layer), {});
        advance(0.5);
    }
    void tapCandidate(int place) {
        tap(Point{110 + 210 * static_cast<float>(place), 200});
        advance(0.5);
    }

    PartyLists lists;
    Ref<TeamPicker> picker;
    std::vector<Ref<Dragon>> team;
};

TEST_F(TeamPickers, RememberWhoWasChosen) {
    open({.remembers = true});
    tapCandidate(0);
    tapCandidate(2);
    tapCandidate(1);  // the team is full
    open({.remembers = true});
    tap("language/bt_tag_start");
    ASSERT_EQ(team.size(), 3u);
    EXPECT_TRUE(team[0]->isVisible());
    EXPECT_EQ(team[1]->getTag(), lists.own[0]->getTag());
    EXPECT_EQ(team[2]->getTag(), lists.own[2]->getTag());
    open({.remembers = true});
    tapCandidate(0);  // goes home
    EXPECT_FALSE(isSeen("language/bt_tag_start"));
    EXPECT_EQ(settings::get("dragonTag1", 0), lists.own[2]->getTag());
    EXPECT_EQ(settings::get("dragonTag2", 0), 0);
}

TEST_F(TeamPickers, CardsStandStillAfterTwoBlows) {
    Layer* layer = make<Layer>();
    TeamCard* card = layer->add(TeamCard::create(Dragon::getVisibleDragon(), TeamCard::Leader));
    Director::get().replace(Scene::of(layer), {});
    auto places = [card] {
        std::vector<Point> all;
        for (auto& part : card->children()) all.push_back(part->getPosition());
        return all;
    };
    auto before = places();
    for (int blow = 0; blow < 2; ++blow) {
        card->showHurt(1);
        advance(0.5);
    }
    advance(2);
    EXPECT_TRUE(places() == before);
}

TEST_F(TeamPickers, NewBotsSendTheFormerOnesHome) {
    auto bot = [](int number) {
        Ref<Dragon> dragon = Dragon::getDragon(number);
        dragon->setOwner(Dragon::Owner::Bot);
        dragon->setTag(1);
        dragon->setFriendNo(number);
        return dragon;
    };
    lists.bots = {bot(3)};
    for (bool keeps : {false, true}) {
        open({.tabs = TeamOptions::Lenders, .keepsBots = keeps});
        tapCandidate(0);
        tap(Point{712, 406});
        tapCandidate(0);
        EXPECT_TRUE(isSeen("language/bt_tag_start"));
        picker->setBots({bot(4)});
        EXPECT_EQ(isSeen("language/bt_tag_start"), keeps);
    }
    lists.bots.clear();
    open({.tabs = TeamOptions::Lenders});
    tap(Point{712, 406});
    see("Nobody here");
    picker->setBots({bot(4)});
    gone("Nobody here");
}

}  // namespace
