#pragma once

#include "Classes/Common/Story/StoryPlayer.h"

// The last moment of a chapter that ends where it was told: the screen goes black, and when it comes back the
// hub is the player's again. In the fights at the altar it announces the next one.
void blackEffect(StoryPlayer& story);
