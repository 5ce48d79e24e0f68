#pragma once

#include "engine/scene/scene.h"

#include <string>
#include <string_view>
#include <vector>

class Popup;

// All screens and windows of the game by name. Each area adds its own, so that no area includes another and a
// test can open everything there is:
//     static const Screen screen{"Worldmap", Worldmap::createScene};
//     static const Window window{"Settings", [] { return SettingsPopup::create(); }};
struct Screen {
    Screen(std::string name, std::function<Scene*()> create);
};
struct Window {
    Window(std::string name, std::function<Popup*()> create);
};

namespace Screens {

// Replaces the running scene. What isn't there yet says so in a message box.
void open(std::string_view name, Transition transition = fade(0.5));
void push(std::string_view name, Transition transition = fade(0.5));
void openWindow(std::string_view name);  // over the running scene

Scene* create(std::string_view name);  // null when there is none
Popup* createWindow(std::string_view name);
std::vector<std::string> names();
std::vector<std::string> windowNames();

}  // namespace Screens
