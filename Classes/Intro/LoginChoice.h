#pragma once

#include "engine/scene/node.h"

#include <string_view>

// Opens what the store edition signs in with, over a node: "parvolen" the account service, "old" the game's
// own accounts.
void showLoginPopup(std::string_view type, Node* over);
