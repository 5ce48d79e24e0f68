#pragma once

class Reply;

// Shows another player's cave over the running scene. The reply is the one of "social/friend_detail.php".
void visitCave(const Reply& detail);
