#pragma once

#include "Classes/Manager/NetworkManager.h"
#include "engine/scene/node.h"

// Asks the game's server on behalf of a screen or window: once that is closed, no answer reaches it.
//     request(this, "fortune/heal.php", {{"tag", std::to_string(tag)}}, [this](const Reply& reply) {
//         if (reply.integer("result") != 1) return notice("networkError3");
//         ...
//     });
void request(Node* owner, const std::string& path, Params params, std::function<void(const Reply&)> onReply,
             RequestOptions options = {});

// Adds the key by which the server knows the request when it comes again, and gives the same answer. A server
// that knows no keys isn't sent any.
Params repeatable(Params params, const std::string& key);
