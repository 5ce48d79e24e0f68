#pragma once

#include "engine/scene/node.h"

// Shows the player's data now, and anew whenever any of it has changed, whoever changed it: the owner's own
// buttons, another window, a reply. It looks once a frame, which costs next to nothing.
//     follow(this, [this] { gold->setText(Util::withCommas(UserStatus::getMoney())); });
void follow(Node* owner, std::function<void()> show);
