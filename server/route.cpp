#include "server/route.h"

#include "server/world.h"

#include <map>

namespace server {

static std::map<std::string, Handler, std::less<>>& table() {
    static std::map<std::string, Handler, std::less<>> routes;  // filled before main(), in any order
    return routes;
}

static std::string language;  // of the request that is being answered

Route::Route(std::string path, Handler handler) {
    table()[std::move(path)] = [handler = std::move(handler)](const Request& request) {
        language = request["lang"];
        return handler(request);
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
