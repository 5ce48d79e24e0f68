#pragma once

#include "Classes/Common/Screens.h"
#include "Classes/Common/Story/Painting.h"
#include "Classes/Common/Story/StoryPlayer.h"
#include "Classes/Model/Fight/StoryFight.h"
#include "Classes/Model/Player/ScenarioManager.h"

// What stories are made of. A chapter is a list of these, in the order in which they happen:
//
//     {ground("forestScenario1.jpg"), sparks("leafFall", {500, 480}), shakes(3.5, 10), waits(3.5),
//      says("scenario", 4, {0, 0}), enters(monster(25)), says("scenario", 6, {0}), fights({.monster = 25})}

using Moment = StoryPlayer::Moment;
using Moments = StoryPlayer::Moments;

// --- what is said: texts with consecutive numbers, each by the speaker in its place, or numbered one by one.
// A text may have a place for the player's name. Each line stays until it is tapped.
Moment says(std::string keys, int first, std::vector<int> speakers);
struct Saying {
    int speaker, text;
};
Moment says(std::string keys, std::vector<Saying> lines);
Moment says(std::string key, int speaker);

// --- what starts and goes on at once, so that a line can stand while the picture moves ---------------------

// A file ("beach1.jpg"), a frame of a sheet ("scenario/piece1"), a colour that fills the screen, or whatever
// a function makes.
struct Picture {
    Picture(const char* name);
    Picture(Color color);
    Picture(std::function<Node*()> create) : create(std::move(create)) {}

    std::function<Node*()> create;
};
Picture monster(int no);             // of the catalogue, as it stands and waits
Picture shade(uint8_t below = 100);  // darker above

constexpr Place corner{.at = {0, 0}, .anchor = {0, 0}};
// In place of the whole scene before.
Moment ground(Picture picture, const char* music = nullptr, Place place = {});
// In the middle of the screen unless the place says otherwise.
Moment shows(std::string name, Picture picture, Place place = {});
Moment hides(std::string name, double seconds = 0);
Moment clears();  // the scene: the hub is seen again

// Where a picture goes, how large and how clear it becomes; what the place doesn't say stays.
Moment moves(std::string name, double seconds, Place to);
Moment moves(std::string name, std::function<ActionPtr()> action);
Moment shakes(double seconds, float strength);  // the whole scene, or the hub while there is none
Moment sparks(std::string particles, Point at, float scale = 1);
Moment plays(const char* music);  // null: silence
Moment sounds(const char* effect);
Moment then(std::function<void()> action);
Moment all(Moments moments);                  // several as one
Moment either(Moments these, Moments those);  // drawn once

// --- what takes its time -----------------------------------------------------------------------------------

Moment waits(double seconds);
void untilTapped(StoryPlayer& story);
// A colour covers the screen, and goes again while the story goes on. What changes does so behind it.
Moment flash(Color color, double in, double stay, double out, Moments change = {});
// Comes out of the dark between two bars that cross, and stays as "entered".
Moment enters(Picture picture, Place place = {});
Moment crossBars(float height, float scale);  // alone, and while the story goes on
Moment paints(Painting::Script script);
Moment illustrates(const char* picture);  // comes out of the dark, and stays as "illustration"

// --- how it goes on ----------------------------------------------------------------------------------------

// A button leads to the last moment, if the player has once seen what lies between: up to seen().
Moment skippable(const char* key);
Moment seen(const char* key);
Moment fights(StoryFight fight);  // on the screen below, which is free then

// Where the story goes on, should the player leave it: with StoryPlayer::create(chapter, number), the number
// being ScenarioManager::getScenarioParameter(). After leaveFor(), it goes on there on the other screen.
Moment mark(int number);
Moment leaveFor(ScreenName screen, Transition how = fade(1));
Moment ends(ScenarioType story, ScreenName next, Transition how = fade(1));
Moment ends(ScenarioType story);  // the chapter is told, and the hints tell what comes next

// The last moment of what ends where it was told: the screen goes black, and when it comes back the hub is
// the player's again. In the fights at the altar it announces the next one.
void blackEffect(StoryPlayer& story);
