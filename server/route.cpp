#include "server/route.h"

#include <map>

namespace server {

static std::map<std::string, Handler, std::less<>>& table() {
    static std::map<std::string, Handler, std::less<>> routes;  // filled before main(), in any order
    return routes;
}

Route::Route(std::string path, Handler handler) { table()[std::move(path)] = std::move(handler); }

Json refusal(const char* message) { return {{"result", 0}, {"msg", message}}; }

const Handler* findRoute(std::string_view path) {
    auto found = table().find(path);
    return found == table().end() ? nullptr : &found->second;
}

}  // namespace server
