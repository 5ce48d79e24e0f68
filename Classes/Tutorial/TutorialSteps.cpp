// The steps of the tutorial: where and when each begins, and what happens in it.
#include "Classes/Tutorial/TutorialSteps.h"
#include "Classes/Common/Alert.h"
#include "Classes/Common/Items/ItemShop.h"
#include "Classes/Common/Items/PrizePopup.h"
#include "Classes/Common/Pictures/DragonPictures.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Dragon/Grown.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/FirstGifts.h"
#include "Classes/Model/Player/TutorialManager.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Model/World/FieldType.h"
#include "Classes/Session/LoginManager.h"
#include "Classes/Tutorial/TutorialLayer.h"

#include <algorithm>

namespace {

using Tutorial = TutorialManager;

// --- when a step begins -----------------------------------------------------------------------------------

using Condition = bool (*)();
bool always() { return true; }
bool hasEgg() { return Tutorial::getMyTutorial("FIRST_DRAGON"); }
bool hasHatched() { return !hasEgg(); }
bool isSentToHealer() { return Tutorial::getInstance()->getUseMedicine(); }
bool isHurt() { return Tutorial::getBasicTutorialBegin() && !isSentToHealer(); }
bool hasSeenArena() { return Tutorial::getInstance()->getArenaSeen(); }
bool hasNotSeenArena() { return !hasSeenArena(); }
bool isArenaNew() { return isMainDragonGrown() && !hasSeenArena(); }

// --- what the player needs for it -------------------------------------------------------------------------

enum Things { Gem = 5, WaterStone = 12, Growth = 17, Youth = 40 };
constexpr int waterEssence = -2, essencePrice = 20;
constexpr auto inCave = "투토리얼 동굴";

Moment need(int item, int count = 1) {
    return then([=] {
        int missing = count - Item::getItemInfo(item);
        if (missing > 0) (void)Item::updateUserItemByNo(item, missing, inCave);
    });
}
void needGem() {
    if (Item::getUserItem(ItemType::Gem).empty()) (void)Item::updateUserItemByNo(Gem, 1, inCave);
}

// --- how it ends ------------------------------------------------------------------------------------------

void leave(StoryPlayer& story, ScreenName to) {
    Screens::open(to, fade(1));
    story.goOn();
}

bool advance() { return Tutorial::saveTutorial() && Tutorial::updateBasicTutorialBegin(false); }
bool explainedCards() { return Tutorial::updateCardClear(true); }

void tellOfDiamonds(int count, std::function<void()> then) {
    showPrizes({{Reward::Diamonds, 0, count}}, text("tutorialReward", count), std::move(then));
}

// Whoever goes on on another device after the first hour finds the dragon there.
void save() { LoginManager::save({}, inBackground); }

// The step is done as the player gets the diamonds.
Moment reward(const char* next, bool (*finish)() = advance) {
    return [=](StoryPlayer& story) {
        tellOfDiamonds(gifts::stepDiamonds, [=, &story] {
            (void)gifts::rewardStep(finish);
            save();
            leave(story, next);
        });
    };
}

void welcomePlayer(StoryPlayer& story) {
    auto name = [](int place) {
        Item* item = Item::getItemByNo(gifts::beginnersThings[static_cast<size_t>(place)]);
        return item ? item->getName() : std::string();
    };
    auto goHome = [&story] { leave(story, "CaveScene"); };
    tellOfDiamonds(gifts::beginnersDiamonds, [=] {
        if (!gifts::rewardBeginner(advance)) return goHome();
        save();
        std::vector<Reward> things;
        for (int thing : gifts::beginnersThings) things.push_back({Reward::Item, thing, gifts::ofEach});
        showPrizes(things, text("welcome_item_give", name(0), name(1), name(2), name(3), name(4), name(5)),
                   goHome);
    });
}

// --- what else happens ------------------------------------------------------------------------------------

void closeWindows(StoryPlayer& story) {
    for (Node* node : std::vector(story.getParent()->children()))
        if (auto window = dynamic_cast<Popup*>(node)) window->hide();
    story.goOn();
}

// The first egg hatches with a tap on the window's button.
void hatch(MenuItem* use) {
    use->fire();
    if (Dragon::getVisibleDragon()) Tutorial::updateMyTutorial("FIRST_DRAGON");
}

// The cave then shows the dragon. Who has no egg to hatch gets one on the map.
void watchItHatch(StoryPlayer& story) {
    story.once(1.4, [&story] { leave(story, hasEgg() ? "Worldmap" : "CaveScene"); });
}

void startFirstFight(MenuItem*) {
    UserStatus::getInstance()->setHealth(-1);
    Screens::open("TutorialAdventure", fade(0.3));
}

void cure(StoryPlayer& story) {
    Dragon* dragon = Dragon::getVisibleDragon();
    if (!dragon || !dragon->getStun()) return story.goOn();
    noticeText(text("giveDragonCure", dragon->getName()), [&story, dragon = Ref<Dragon>(dragon)] {
        dragon->updateDStun(0);
        story.goOn();
    });
}

// Two dragons at the places of the nest, for an example. They look at each other.
constexpr int samples = 101;
Moment show(int species, Point at) {
    return touch(at, [=](StoryPlayer& story) {
        Dragon* dragon = Dragon::getDragon(species);
        if (!dragon) return;
        dragon->setLevel(20);
        Node* figure = getDragonSpine(*dragon);
        story.getParent()->add(figure, {.at = at, .z = story.getZ(), .tag = samples, .scale = 0.7f});
        if (figure && at.x < story.width() / 2) figure->setScaleX(-0.7f);
    });
}
void removeSamples(StoryPlayer& story) {
    while (Node* dragon = story.getParent()->child(samples)) dragon->remove();
}

// --- the steps --------------------------------------------------------------------------------------------

enum Spot { Nest = 2, Cave = 4, Colosseum = 5, Fields = 9, Forest = 11 };

const Moments afterFirstMatch{says("basicTutorial10_", 5, {2, 7}), reward("ColosseumScene")};

// clang-format off
const TutorialStep steps[] = {
    // An egg waits in the cave. Who has hatched it has a mission done, too.
    {Hub::Worldmap, 0, always, {
        then([] { GameManager::getInstance()->tutorialStarted = true; }),
        says("basicTutorial0_", 1, {2, 7, 2, 0, 3, 6}),
        press(hotSpot(Cave), [](MenuItem* cave) { Tutorial::saveTutorial(); cave->fire(); }),
    }},
    {Hub::Worldmap, 1, always, {press(hotSpot(Cave))}},
    {Hub::Cave, 1, hasEgg, {
        says("basicTutorial1_", 1, {6}),
        press(pictured("cave/bt_inven")),
        press(pictured("common/top_egg")),
        press(firstInBag(ItemType::Egg)),
        press(written("ok"), hatch),
        watchItHatch,
    }},
    {Hub::Cave, 1, hasHatched, {
        waits(2),  // nobody stands before the first dragon yet
        says("basicTutorial1_", 2, {3, 6, 6}),
        press(pictured("language/bt_mission")),
        press(pictured("mission/tab2")),
        press(written("raidBtn3")),
        press(written("ok")),
        closeWindows,
        says("basicTutorial1_", 5, {3}),
        then(advance),
        leaveFor("Worldmap"),
    }},

    // The first fight, and the level that it brings.
    {Hub::Worldmap, 2, always, {
        says("basicTutorial2_", 1, {2}),
        press(hotSpot(Fields)),
        press(hotSpot(Forest)),
        press(written("explore"), startFirstFight),
    }},
    {Hub::Fight, 2, always, {press(pictured("language/bt_fight"))}},
    {Hub::Worldmap, 3, always, {
        says("basicTutorial3_", 1, {8, 3}),
        then(advance),
        leaveFor("CaveScene"),
    }},

    // Potions take the level back, and bring a better one.
    {Hub::Worldmap, 4, always, {press(hotSpot(Cave))}},
    {Hub::Cave, 4, always, {
        need(Youth),
        press(pictured("cave/bt_inven")),
        press(pictured("common/top_etc")),
        press(inBag(Youth)),
        press(written("ok")),
        press(written("ok")),
        closeWindows,
        says("basicTutorial4_", 1, {6, 3}),
        need(Growth),
        then([] { Tutorial::getInstance()->setTripleMax(true); }),
        press(pictured("cave/bt_inven")),
        press(pictured("common/top_etc")),
        press(inBag(Growth)),
        press(written("ok")),
        press(written("ok")),
        closeWindows,
        says("basicTutorial4_", 3, {7, 3, 7, 2}),
        welcomePlayer,
    }},

    // The boss of the forest is beaten: gems.
    {Hub::Worldmap, 5, Tutorial::getBasicTutorialBegin, {
        says("basicTutorial5_", 1, {2, 6, 3}),
        then(advance),
        leaveFor("CaveScene"),
    }},
    {Hub::Cave, 6, always, {
        then(needGem),
        press(pictured("cave/bt_inven")),
        press(pictured("common/top_gem")),
        press(firstInBag(ItemType::Gem)),
        press(written("ok")),
        closeWindows,
        says("basicTutorial6_", 1, {2, 6, 3, 7, 3}),
        reward("Worldmap"),
    }},

    // A fight at the beach is won: what element stones buy.
    {Hub::Worldmap, 7, Tutorial::getBasicTutorialBegin, {
        says("basicTutorial7_", 1, {2, 6, 2}),
        then([] { (void)gifts::giveStones(advance); }),
        leaveFor({"Shop", PlaceAtSeeStatus::Worldmap, UserNeeds::Food}),
    }},
    {Hub::Shop, 8, always, {
        need(WaterStone, essencePrice),
        press(pictured("common/top_egg")),
        press(inBag(waterEssence)),
        press(pictured("language/bt_buy")),
        says("basicTutorial8_", 1, {2, 7, 3}),
        reward("Worldmap"),
    }},

    // The boss of the beach has stunned the dragon.
    {Hub::Worldmap, 9, isHurt, {
        says("basicTutorial9_", 1, {4, 6, 3}),
        then([] { Tutorial::getInstance()->setUseMedicine(true); }),
        leaveFor("FortuneScene"),
    }},
    {Hub::Fortune, 9, isSentToHealer, {
        press(pictured("fortune/bt_heal"), [](MenuItem*) {}),
        says("basicTutorial9_", 4, {4}),
        leaveFor("Worldmap"),
    }},
    {Hub::Worldmap, 9, isSentToHealer, {
        says("basicTutorial9_", 5, {6, 3}),
        cure,
        says("basicTutorial9_", 7, {6, 2}),
        reward("Worldmap"),
    }},

    // What grown dragons can do: fight in the colosseum, and have eggs.
    {Hub::Worldmap, 10, isArenaNew, {
        says("basicTutorial10_", 1, {3, 6, 2, 7}),
        press(hotSpot(Colosseum)),
    }},
    {Hub::Colosseum, 10, hasNotSeenArena, {
        press(pictured("language/bt_solo"), [](MenuItem* match) { Tutorial::getInstance()->setArenaSeen(true); match->fire(); }),
    }},
    {Hub::Colosseum, 10, hasSeenArena, afterFirstMatch},
    {Hub::Worldmap, 10, hasSeenArena, afterFirstMatch},
    {Hub::Worldmap, 11, isMainDragonGrown, {
        says("basicTutorial11_", 1, {2, 3, 6, 3, 3}),
        press(hotSpot(Nest)),
        says("basicTutorial11_", 6, {6, 3}),
        show(1, {230, 250}),
        show(34, {570, 250}),
        touch({400, 290}, removeSamples),
        says("basicTutorial11_", 8, {6, 6, 3}),
        reward("Worldmap"),
    }},

    // The first card.
    {Hub::Worldmap, Tutorial::cardStep, always, {
        says("basicTutorial100_", 1, {2, 7, 3, 6, 3}),
        reward("Worldmap", explainedCards),
    }},
};
// clang-format on

}  // namespace

const TutorialStep* TutorialStep::due(int hub, int no) {
    auto step = std::ranges::find_if(
        steps, [&](const TutorialStep& one) { return one.hub == hub && one.no == no && one.isDue(); });
    return step == std::end(steps) ? nullptr : step;
}
