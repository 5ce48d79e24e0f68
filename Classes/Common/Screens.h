#pragma once

#include "engine/scene/scene.h"

#include <any>
#include <concepts>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

class Popup;

// All screens and windows of the game by name. Each area adds its own, so that no area includes another and a
// test can open everything there is:
//     static const Screen screen{"Cave", CaveScene::createScene};
//     static const Window window{"Settings", [] { return SettingsPopup::create(); }};
// Some are there for one of many things, a field or a floor, and take its number, or two. They also open with
// 0.
//     static const Screen screen{"TowerFloorScene", [](int floor) { return TowerFloorScene::scene(floor); }};
// What needs more than that takes a struct; and what can't do without its things, sample values, so that a
// test can look at it all the same.
//     static const Screen screen{"Duel", [](const ScreenName& name) { return make(name.get<Duel>()); }};
struct ScreenName;
struct Screen {
    Screen(std::string name, std::function<Scene*()> create);
    Screen(std::string name, std::function<Scene*(int number)> create);
    Screen(std::string name, std::function<Scene*(int number, int detail)> create);
    Screen(std::string name, std::function<Scene*(const ScreenName& name)> create);
};
struct Window {
    Window(std::string name, std::function<Popup*()> create);
    Window(std::string name, std::function<Popup*(int number)> create);
    Window(std::string name, std::function<Popup*(int number, int detail)> create);
};
// A part that another area adds to a hub: the dragons' nest, the newest line of chat. It belongs to the hub's
// layer, whose scene tag tells which one it is. A newer one takes the place of one with the same name.
struct Piece {
    Piece(std::string name, std::function<Node*(Layer* hub)> create);
};

// Which screen or window: "Cave", {"WarAdventure", FieldType::WarForest}, or {"Duel", duel}.
struct ScreenName {
    template<class T>
    requires std::convertible_to<T, std::string_view> ScreenName(const T& name) : name(name) {}
    template<class Number, class Detail = int>
    requires(!std::is_class_v<Number>) ScreenName(std::string_view name, Number number, Detail detail = {}) :
        name(name),
        number(static_cast<int>(number)),
        detail(static_cast<int>(detail)) {}
    template<class T>
    requires std::is_class_v<T> ScreenName(std::string_view name, T with) :
        name(name),
        with(std::move(with)) {}

    template<class T> T get() const {
        auto* given = std::any_cast<T>(&with);
        return given ? *given : T{};
    }

    std::string_view name;
    int number = 0, detail = 0;
    std::any with;
};

namespace Screens {

// Replaces the running scene.
void open(ScreenName name, Transition transition = fade(0.5));
void push(ScreenName name, Transition transition = fade(0.5));
Popup* openWindow(ScreenName name);  // over the running scene

Scene* create(ScreenName name);  // null when there is none, as are the next two
Popup* createWindow(ScreenName name);
Node* createPiece(std::string_view name, Layer* hub);
bool has(std::string_view name);  // a screen
std::vector<std::string> names();
std::vector<std::string> windowNames();

}  // namespace Screens
