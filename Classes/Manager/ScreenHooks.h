#pragma once

#include "engine/scene/node.h"

#include <functional>
#include <string>

// What the services ask of the screens above them. The window kit fills these in when the game starts;
// without it (rules in a test) they do nothing.
struct ScreenHooks {
    // Puts the busy layer above everything and returns it; whoever asked removes it.
    std::function<Node*()> showLoading = [] { return nullptr; };
    // A message box with the text of a key and an "ok".
    std::function<void(const char* key)> notice = [](const char*) {};
    // The same with a text from the server.
    std::function<void(const std::string& text)> noticeText = [](const std::string&) {};
    // An honor has reached a new level.
    std::function<void(int honor)> honorReached = [](int) {};
    // A message with "ok", and a question with "ok" and "cancel". After "ok", `then` runs.
    using Say = std::function<void(const std::string& text, std::function<void()> then)>;
    Say tell = [](const std::string&, std::function<void()>) {};
    Say ask = tell;
};
extern ScreenHooks screenHooks;
