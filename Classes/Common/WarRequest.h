#pragma once

#include "Classes/Session/Exchange.h"
#include "Classes/Session/Request.h"

// Asks or tells the server of the realm war. All of the war's screens work on what it knows: when it can't be
// reached, the player is told and led back to the title, unless `failed` knows another way.
//     askWar(this, "war/update_war_data.php", {{"amount", "7"}}, [](const Reply&) {});
void askWar(Node* owner, const std::string& path, Params params,
            std::function<void(const Reply&)> onReply = {}, RequestOptions options = {});

// The same for what the server has to hear in any case: it is written down in the step that brings it about,
// and stays in the player's file until an answer has come, whenever that is. Its fields "warPoint" and
// "user_data" are written anew each time; until then they are empty.
//     static const Exchange crystals{"war crystals", warReport("war/update_war_data.php")};
//     tellWar(crystals, this,
//             {.form = {{"amount", "7"}, {"user_data", ""}}, .also = [] { return take(7); }});
// Without an owner nobody waits for the answer.
Exchange::Rules warReport(const char* path, bool (*receive)(Exchange::End& end) = nullptr);
void tellWar(const Exchange& what, Node* owner, Exchange::Offer offer,
             std::function<void(const Reply&)> onReply = {}, std::function<void()> failed = {});

// The player's war record, for the requests that carry it.
Param warRecord(const char* name = "user_data");

// After anything that changes what the player has in the war: the server keeps the newest record.
void updateUserWarProgress(Node* owner, std::function<void()> then = {}, std::function<void()> failed = {});

// The player, with the record. A side: the player wants to join it. What the server says to that is shown.
void updateUserWarData(Node* owner, int joinedSide = 0, std::function<void(const Reply&)> onReply = {});

// The player has seen how the war ended, and has what it brought: leaves it for good, and for the title.
void updateWarResult(Node* owner);
