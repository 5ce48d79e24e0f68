#pragma once

#include "engine/scene/node.h"

#include <string>

// A mark on what the player has got but not looked at yet. The model sets the setting of that key.
//     addNewMark(button, "showNewCard", {8, 60});   // only when there is something new
//     clearNewMark(button, "showNewCard");          // the player has looked
void addNewMark(Node* on, const std::string& key, Point at);
void clearNewMark(Node* on, const std::string& key);
