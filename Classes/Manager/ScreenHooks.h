#pragma once

#include "engine/scene/node.h"
#include "engine/scene/scene.h"

#include <functional>
#include <string>
#include <string_view>

// What the services ask of the screens above them. The window kit fills these in when the game starts;
// without it (rules in a test) they do nothing.
struct ScreenHooks {
    // Puts the busy layer above everything and returns it; whoever asked removes it.
    std::function<Node*()> showLoading = [] { return nullptr; };
    // Leaves for the screen of that name.
    std::function<void(std::string_view name, Transition transition)> open = [](auto, auto) {};

    // A message box with the text of a key and an "ok".
    std::function<void(const char* key)> notice = [](const char*) {};
    // The same with a text that is shown as it is. `then` runs when the player has closed it, on whichever
    // screen that is.
    struct Message {
        std::string text;
        std::function<void()> then = {};
        const char* button = "ok";
        const char* title = "";
    };
    std::function<void(const Message&)> tell = [](auto&) {};

    // New pictures were downloaded: what is shown from now on is read anew.
    std::function<void()> filesChanged = [] {};
    // An honor has reached a new level.
    std::function<void(int honor)> honorReached = [](int) {};
};
extern ScreenHooks screenHooks;
