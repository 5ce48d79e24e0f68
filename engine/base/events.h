#pragma once

#include "engine/base/object.h"

#include <string_view>

// News that the model or the platform tells and that any screen may listen to ("event_come_to_foreground").
namespace events {

// Calls back on the engine thread at each such event, until the owner is gone.
void listen(Object* owner, std::string_view name, std::function<void()> callback);

// Calls every listener at once, in the order in which they came.
void tell(std::string_view name);

}  // namespace events
