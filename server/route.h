#pragma once

#include "server/json.h"

#include <functional>

namespace server {

// The sample world's reply to a path. Called on the server's thread, one after the other.
using Handler = std::function<Reply(const Request&)>;

// Adds a path to the sample world. Each feature has a file of its own with a table of them:
//     static const Route routes[] = {{"login_v3.php", logIn}, {"signup.php", signUp}};
//
// A request of which the answer may get lost has a "key" that nobody else has. When it comes again, its
// answer is repeated, and nothing happens a second time: the server keeps the last 100 answers of each
// player, and those whose keys the player's newest state names. What such a request brings along anew each
// time is taken by `first`; when that has an answer, there is nothing to be done or repeated.
struct Route {
    Route(std::string path, Handler handler, Handler first = {});
};

bool isPlain();  // see setPlain: it takes no notice of keys

// A sentence for the player, in the language of the request that is being answered (world/answers-words.txt).
std::string sentence(const std::string& english);
Json refusal(const char* message);  // as most paths tell it

const Handler* findRoute(std::string_view path);  // null when the sample world doesn't have it

}  // namespace server
