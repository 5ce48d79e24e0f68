#pragma once

// The castle's story leads the player through a first summon and a first enhancement.
namespace palaceStory {

constexpr int summons = 20, enhances = 21;  // the chapters that wait for them

bool awaitsSummon();
bool awaitsEnhancement();
void summoned();  // these chapters go on in the palace's hall
void enhanced();

bool playsInHall();  // there is something to tell in the hall now

}  // namespace palaceStory
