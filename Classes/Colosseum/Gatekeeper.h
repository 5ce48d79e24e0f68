#pragma once

// Keeps machines out of the arena: after some matches the player has to do a sum.
namespace gatekeeper {

void countMatch();
bool isSuspicious();
void trust();  // the sum was right

}  // namespace gatekeeper
