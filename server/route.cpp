#include "server/route.h"

#include "server/people.h"
#include "server/store.h"
#include "server/world.h"

#include <atomic>
#include <map>
#include <set>

namespace server {

static std::map<std::string, Handler, std::less<>>& table() {
    static std::map<std::string, Handler, std::less<>> routes;  // filled before main(), in any order
    return routes;
}

static std::string language;  // of the request that is being answered

// --- requests that come again -----------------------------------------------------------------------------

static std::atomic<bool> plain = false;

void setPlain(bool on) { plain = on; }
bool isPlain() { return plain; }

static std::set<std::string> openExchanges(const std::string& user) {
    std::set<std::string> keys;
    const Json state = stateOf(user);
    for (const Json& row : state["EXCHANGES"].elements())
        if (!row.elements().empty()) keys.insert(row.elements()[0].string());
    return keys;
}

static void forgetOldest(std::vector<Json>& answers, const std::string& user) {
    constexpr size_t kept = 100;
    if (answers.size() <= kept) return;
    size_t tooMany = answers.size() - kept;
    std::set<std::string> open = openExchanges(user);
    std::erase_if(answers, [&](const Json& answer) {
        return tooMany && !open.contains(answer["key"].string()) && tooMany--;
    });
}

static Reply answerOnce(const std::string& path, const Handler& handler, const Request& request) {
    const std::string &key = request["key"], &user = request["user_no"];
    if (key.empty() || isPlain()) return handler(request);
    Json answers = store::load("answers", user);
    for (const Json& known : answers.elements())
        if (known["key"].string() == key && known["path"].string() == path)
            return {.body = known["body"].string()};
    Reply reply = handler(request);
    if (reply.status != 200) return reply;
    answers.elements().push_back(Json{{"key", key}, {"path", path}, {"body", reply.body}});
    forgetOldest(answers.elements(), user);
    store::save("answers", user, answers);
    return reply;
}

// ----------------------------------------------------------------------------------------------------------

// All that a request changes is written together with its answer.
Route::Route(std::string path, Handler handler, Handler first) {
    table()[path] = [=, handler = std::move(handler), first = std::move(first)](const Request& request) {
        language = request["lang"];
        store::Step step;
        Reply reply;
        if (first) reply = first(request);
        if (reply.body.empty()) reply = answerOnce(path, handler, request);
        return step.commit() ? reply : Reply{.status = 500};
    };
}

std::string sentence(const std::string& english) {
    auto words = world::words("answers", language);
    auto found = words.find(english);
    return found == words.end() ? english : found->second;
}

Json refusal(const char* message) { return {{"result", 0}, {"msg", sentence(message)}}; }

const Handler* findRoute(std::string_view path) {
    auto found = table().find(path);
    return found == table().end() ? nullptr : &found->second;
}

}  // namespace server
