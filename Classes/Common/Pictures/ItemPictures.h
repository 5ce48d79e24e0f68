#pragma once

#include "Classes/Model/Item/Item.h"
#include "engine/draw/sprite.h"

#include <string>

// What items look like.
Sprite* getItemSpriteMedium(const Item& item);
Sprite* getItemSpriteSmall(const Item& item);               // in its box
Sprite* getItemSpriteWithBox(const Item& item, bool glow);  // glow: when the main dragon eats it
Sprite* getEventItemSpriteWithBox(const std::string& frame, int amount, int caption, bool covered);
