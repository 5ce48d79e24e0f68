#pragma once

#include "engine/draw/sprite.h"

#include <string>

class Dragon;

// What blows look like, whoever fights. Times are in seconds.

// How long a picture takes to come, and to go again.
struct Glimpse {
    double wait, in, stay, out;

    Glimpse operator*(double pace) const { return {wait * pace, in * pace, stay * pace, out * pace}; }
};
// A picture in the middle of a node. Null when there is none.
Sprite* glimpse(Node* on, int z, Sprite* picture, float scale, const Glimpse& time);

// The skill that each kind of dragon has.
void showSkill(Node* on, int z, const Dragon& dragon, double pace = 1);

// A number that comes after a delay, rises and goes as `end` lets it.
void rise(Node* on, const std::string& words, Color color, const Place& place, double delay, ActionPtr end);

// A number that stays where it is for a while, and leaps up as it goes. It does so in a second, or faster.
void leap(Node* on, const std::string& words, Color color, Place place, double delay = 0, double speed = 1);

// A sum counts up from 0, digit by digit, the last one first. In the end its label blinks.
void countUp(Node* label, int sum, std::function<void(int)> show, int shown = 0);

// What the player's side loses is red.
namespace NumberColor {
constexpr Color loss{255, 96, 84}, poisoned{150, 230, 110}, healed = poisoned, hit = white,
                                                            criticalHit{255, 218, 72};
}
