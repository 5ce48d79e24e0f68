#include "Classes/Common/Story/Moments.h"

#include "Classes/Common/Hub/Arrival.h"
#include "Classes/Common/Pictures/MonsterSpine.h"
#include "Classes/Common/SmallActions.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/SoundManager.h"
#include "Classes/Model/World/Monster.h"
#include "engine/base/random.h"
#include "engine/draw/particles.h"
#include "engine/draw/sprite.h"
#include "engine/files/settings.h"
#include "engine/ui/menu.h"

#include <cmath>

static constexpr Point middle{400, 240};

// What goes on at once.
static Moment start(std::function<void(StoryPlayer&)> action) {
    return [action = std::move(action)](StoryPlayer& story) {
        action(story);
        story.goOn();
    };
}
static Moment tellsFirst(std::function<Moments(StoryPlayer&)> moments) {
    return start([moments = std::move(moments)](StoryPlayer& story) { story.insert(moments(story)); });
}

// --- what is said ------------------------------------------------------------------------------------------

Moment says(std::string keys, std::vector<Saying> sayings) {
    return [keys = std::move(keys), sayings = std::move(sayings)](StoryPlayer& story) {
        const std::string& player = GameManager::getInstance()->getUserNick();
        std::vector<SpeechLine> lines;
        for (auto [speaker, number] : sayings)
            lines.push_back({speaker, text(keys + std::to_string(number), player)});
        story.say(std::move(lines));
    };
}

Moment says(std::string key, int speaker) {
    return [=](StoryPlayer& story) {
        story.say({{speaker, text(key, GameManager::getInstance()->getUserNick())}});
    };
}

Moment says(std::string keys, int first, std::vector<int> speakers) {
    std::vector<Saying> lines;
    for (int speaker : speakers) lines.push_back({speaker, first++});
    return says(std::move(keys), std::move(lines));
}

// --- pictures ----------------------------------------------------------------------------------------------

Picture::Picture(const char* name) :
    create([name = std::string(name)] {
        return name.find('.') == std::string::npos ? Sprite::frame(name) : Sprite::file(name);
    }) {}
Picture::Picture(Color color) : create([color] { return ColorLayer::create(color); }) {}

Picture monster(int no) {
    return {[no] { return monsterPicture(*Monster::createWithMonsterNo(no)); }};
}

Picture shade(uint8_t below) {
    return {[below] { return GradientLayer::create({0, 0, 0, 200}, {0, 0, 0, below}); }};
}

static Place inMiddle(Place place) {
    if (std::isnan(place.at.x)) place.at = middle;
    return place;
}

Moment ground(Picture picture, const char* music, Place place) {
    return start([=](StoryPlayer& story) {
        story.clear();
        story.show("ground", picture.create(), inMiddle(place));
        if (music) SoundManager::getInstance()->playBackgroundMusic(music, true);
    });
}

Moment shows(std::string name, Picture picture, Place place) {
    return start([=](StoryPlayer& story) {
        Node* shown = picture.create();
        bool fillsScreen = dynamic_cast<Layer*>(shown);
        story.show(name, shown, fillsScreen ? place : inMiddle(place));
    });
}

Moment hides(std::string name, double seconds) {
    return start([=](StoryPlayer& story) { story.hide(name, seconds); });
}

Moment clears() {
    return start([](StoryPlayer& story) { story.clear(); });
}

// --- what moves --------------------------------------------------------------------------------------------

// A newer way takes the place of the one before.
static void redirect(Node* node, int tag, ActionPtr way) {
    node->stopActions(tag);
    node->run(std::move(way), tag);
}

Moment moves(std::string name, double seconds, Place to) {
    return start([=](StoryPlayer& story) {
        Node* node = story.find(name);
        if (!node) return;
        enum { Moving = 1, Scaling, Turning, Fading };
        if (!std::isnan(to.at.x)) redirect(node, Moving, moveTo(seconds, to.at));
        if (!std::isnan(to.scale)) redirect(node, Scaling, scaleTo(seconds, to.scale));
        if (!std::isnan(to.rotation)) redirect(node, Turning, rotateTo(seconds, to.rotation));
        if (to.opacity >= 0) redirect(node, Fading, fadeTo(seconds, to.opacity));
    });
}

Moment moves(std::string name, std::function<ActionPtr()> action) {
    return start([=](StoryPlayer& story) {
        if (Node* node = story.find(name)) node->run(action());
    });
}

Moment shakes(double seconds, float strength) {
    return start([=](StoryPlayer& story) {
        constexpr int shaking = 99;
        redirect(story.whole(), shaking, Shake::create(seconds, strength));
    });
}

Moment sparks(std::string particles, Point at, float scale) {
    return start([=](StoryPlayer& story) {
        story.show(particles, Particles::create("Particle/" + particles + ".plist"),
                   {.at = at, .z = 5, .scale = scale});
    });
}

// --- what is heard, and other things -----------------------------------------------------------------------

Moment plays(const char* music) {
    return then([music] {
        SoundManager* sounds = SoundManager::getInstance();
        if (music) sounds->playBackgroundMusic(music, true);
        else sounds->stopBackgroundMusic();
    });
}

Moment sounds(const char* effect) {
    return then([effect] { SoundManager::getInstance()->playEffect(effect); });
}

Moment then(std::function<void()> action) {
    return start([action = std::move(action)](StoryPlayer&) { action(); });
}

Moment all(Moments moments) {
    return tellsFirst([=](StoryPlayer&) { return moments; });
}

Moment either(Moments these, Moments those) {
    return tellsFirst([=](StoryPlayer&) { return randomInt(0, 1) ? these : those; });
}

// --- what takes its time -----------------------------------------------------------------------------------

Moment waits(double seconds) {
    return [seconds](StoryPlayer& story) { story.rest(seconds); };
}

void untilTapped(StoryPlayer& story) {
    Layer* screen = story.openStage();
    screen->add(Menu::of(MenuItem::area(screen->getContentSize(), [&story] { story.goOn(); })),
                {.at = middle, .z = -1});
}

Moment flash(Color color, double in, double stay, double out, Moments change) {
    return tellsFirst([=](StoryPlayer& story) {
        Ref<Node> cover = story.add(ColorLayer::create(color), {.z = 1, .opacity = 0});
        cover->run(fadeIn(in));
        Moments course{waits(in)};
        course.insert(course.end(), change.begin(), change.end());
        course.push_back(waits(stay));
        course.push_back(then([=] { cover->run(sequence(fadeOut(out), removeSelf())); }));
        return course;
    });
}

Moment crossBars(float height, float scale) {
    return start([=](StoryPlayer& story) {
        for (bool toRight : {true, false}) {
            Node* bar = story.add(Sprite::frame("adventure_Scenario/monster_fightbar"),
                                  {.at = {toRight ? 0 : story.width(), height},
                                   .anchor = {toRight ? 1.0f : 0, 0.5f},
                                   .scale = scale,
                                   .opacity = 0});
            float way = story.width() + bar->width();
            bar->run(sequence(moveBy(1, {toRight ? way : -way, 0}), removeSelf()));
            bar->run(sequence(fadeIn(0.5), fadeOut(0.5)));
        }
    });
}

Moment enters(Picture picture, Place place) {
    constexpr uint8_t below = 70;
    Place hidden = place;
    hidden.opacity = 0;
    return all({crossBars(280, 5), shows("shade", shade(below)), shows("entered", picture, hidden),
                waits(0.5), moves("entered", 0.8, {.opacity = 255}), waits(0.8)});
}

Moment paints(Painting::Script script) {
    return [script = std::move(script)](StoryPlayer& story) {
        Painting::Script here = script;
        here.then = [&story] { story.goOn(); };
        story.show("painting", Painting::create(std::move(here)), {});
    };
}

Moment illustrates(const char* picture) {
    return all({flash(black, 0.2, 0.5, 0.5, {shows("illustration", picture)}), waits(1.5)});
}

// --- how it goes on ----------------------------------------------------------------------------------------

Moment skippable(const char* key) {
    return start([key](StoryPlayer& story) { story.setSkippable(settings::get(key, 0) == 1); });
}

Moment seen(const char* key) {
    return then([key] {
        settings::set(key, 1);
        settings::flush();
    });
}

Moment fights(StoryFight fight) {
    return [fight = std::move(fight)](StoryPlayer& story) {
        if (auto screen = dynamic_cast<StoryFights*>(story.getParent())) screen->begin(fight);
        blackEffect(story);
    };
}

Moment mark(int number) {
    auto store = start([number](StoryPlayer&) { (void)ScenarioManager::updateScenarioParameter(number); });
    return {std::move(store.tell), number};
}

Moment leaveFor(ScreenName screen, Transition how) {
    return [=](StoryPlayer& story) {
        if (int next = story.nextMark()) (void)ScenarioManager::updateScenarioParameter(next);
        ScreenName to = screen;
        if (story.getParent()->getTag() == Hub::Fight) to.detail |= FromFight;
        Screens::open(to, how);
    };
}

Moment ends(ScenarioType type) {
    return start([=](StoryPlayer& story) {
        if (type == ScenarioType::SkyCastle) (void)ScenarioManager::updateScenarioParameter(0);
        ScenarioManager::saveScenario(type);
        ScenarioManager::checkQuestLabelCheck(static_cast<Layer*>(story.getParent()));
    });
}

Moment ends(ScenarioType type, ScreenName next, Transition how) {
    return all({ends(type), leaveFor(next, how)});
}
