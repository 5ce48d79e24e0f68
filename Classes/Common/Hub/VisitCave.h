#pragma once

#include <string>

class Node;
class Reply;

// Shows another player's cave over the running scene. The reply is the one of "social/friend_detail.php".
// Defined in Classes/Cave/CaveScene.cpp.
void visitCave(const Reply& detail);

// Asks the server for it first. A refusal is told, and nothing opens.
void visitCaveOf(Node* owner, const std::string& userCode);
