#pragma once

#include "Classes/Model/Item/Item.h"
#include "engine/scene/node.h"

// Opens an item that holds others: a box with a lock, a present, a pack of cards, a capsule. The server has
// the player's state before anything is drawn, so that no reload draws again. `then` runs once the player has
// seen what was inside.
void openBox(Item* box, Node* over, std::function<void()> then);
