/*
 * Keeps one process-wide list of callbacks by event name; entries whose owner is gone leave it at
 * the next listen().
 */
#include "engine/base/events.h"

#include <algorithm>
#include <string>

namespace events {

struct Listener {
    WeakRef<Object> owner;
    std::string name;
    std::function<void()> callback;
};

static auto& listeners = *new std::vector<Listener>;

void listen(Object* owner, std::string_view name, std::function<void()> callback) {
    std::erase_if(listeners, [](const Listener& l) { return !l.owner; });
    listeners.push_back({owner, std::string(name), std::move(callback)});
}

void tell(std::string_view name) {
    auto now = listeners;  // a callback may listen or close windows itself
    for (auto& listener : now) {
        // This reference holds the owner until its callback has returned, even if that callback
        // closes it.
        Ref<Object> owner = listener.owner.get();
        if (owner && listener.name == name) listener.callback();
    }
}

}  // namespace events
