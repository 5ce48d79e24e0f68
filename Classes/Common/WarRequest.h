#pragma once

#include "Classes/Common/Request.h"

// Asks or tells the server of the realm war. All of the war's screens work on what it knows: when it can't be
// reached, the player is told and led back to the title, unless `failed` knows another way.
//     askWar(this, "war/update_war_data.php", {{"amount", "7"}}, [](const Reply&) {});
void askWar(Node* owner, const std::string& path, Params params,
            std::function<void(const Reply&)> onReply = {}, RequestOptions options = {});

// The player's war record, for the requests that carry it.
Param warRecord(const char* name = "user_data");

// After anything that changes what the player has in the war: the server keeps the newest record. It also
// learns of the crystals won in a duel.
void updateUserWarProgress(Node* owner, std::function<void()> then = {}, std::function<void()> failed = {},
                           int crystals = 0);

// The player, with the record. A side: the player wants to join it.
void updateUserWarData(Node* owner, int joinedSide = 0, std::function<void(const Reply&)> onReply = {});

// The player has seen how the war ended, and has what it brought: leaves it for good, and for the title.
void updateWarResult(Node* owner);
