#pragma once

#include "Classes/Manager/Reply.h"

#include <functional>
#include <string>

// The choice in the third anniversary's game; `diamonds` is what it costs. What the answer grants, the player
// has whatever became of the window.
void event3th(const std::string& check, int diamonds, std::function<void(const Reply&)> onReply,
              std::function<void()> onFail);  // no answer, or none that can be read
