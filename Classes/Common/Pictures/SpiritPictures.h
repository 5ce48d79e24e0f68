#pragma once

#include "Classes/Model/Dragon/Spirit.h"
#include "engine/draw/sprite.h"

// What a spirit looks like.
namespace pieces {

Node* stars(int degree, std::string_view frame = "skypalace/card_star");
// Moving, cut to a window; null where it has no picture.
Node* figure(const Spirit& spirit, Size window, float scale = 1);
Sprite* portrait(const Spirit& species, bool isOwned);               // small, black while the player has none
Sprite* battleThumb(const Spirit& spirit, bool isMirrored = false);  // beside its dragon, in fights

}  // namespace pieces
