#include "Classes/Common/Screens.h"

#include "Classes/Common/Alert.h"
#include "engine/base/text.h"

#include <map>

template<class T> using Makers = std::map<std::string, std::function<T*(const ScreenName&)>, std::less<>>;
static Makers<Scene>& screens() {
    static auto& all = *new Makers<Scene>;
    return all;
}
static Makers<Popup>& windows() {
    static auto& all = *new Makers<Popup>;
    return all;
}
static auto& pieces() {
    static auto& all = *new std::map<std::string, std::function<Node*(Layer*)>, std::less<>>;
    return all;
}

template<class T>
static void enter(Makers<T>& makers, std::string name, std::function<T*(const ScreenName&)> create) {
    if (!makers.emplace(name, std::move(create)).second) logLine("There are two screens " + name);
}

Screen::Screen(std::string name, std::function<Scene*()> create) :
    Screen(std::move(name), [create = std::move(create)](int, int) { return create(); }) {}
Screen::Screen(std::string name, std::function<Scene*(int)> create) :
    Screen(std::move(name), [create = std::move(create)](int number, int) { return create(number); }) {}
Screen::Screen(std::string name, std::function<Scene*(int, int)> create) :
    Screen(std::move(name), [create = std::move(create)](const ScreenName& which) {
        return create(which.number, which.detail);
    }) {}
Screen::Screen(std::string name, std::function<Scene*(const ScreenName&)> create) {
    enter(screens(), std::move(name), std::move(create));
}
Window::Window(std::string name, std::function<Popup*()> create) :
    Window(std::move(name), [create = std::move(create)](int, int) { return create(); }) {}
Window::Window(std::string name, std::function<Popup*(int)> create) :
    Window(std::move(name), [create = std::move(create)](int number, int) { return create(number); }) {}
Window::Window(std::string name, std::function<Popup*(int, int)> create) {
    enter<Popup>(windows(), std::move(name), [create = std::move(create)](const ScreenName& which) {
        return create(which.number, which.detail);
    });
}
Piece::Piece(std::string name, std::function<Node*(Layer*)> create) {
    pieces().insert_or_assign(std::move(name), std::move(create));
}

template<class T> static T* make(const Makers<T>& makers, const ScreenName& name) {
    if (auto found = makers.find(name.name); found != makers.end()) return found->second(name);
    logLine("There is no screen " + std::string(name.name));
    return nullptr;
}
template<class T> static std::vector<std::string> namesOf(const Makers<T>& makers) {
    std::vector<std::string> names;
    for (auto& [name, create] : makers) names.push_back(name);
    return names;
}

namespace Screens {

Scene* create(ScreenName name) { return ::make(screens(), name); }
Popup* createWindow(ScreenName name) { return ::make(windows(), name); }
Node* createPiece(std::string_view name, Layer* hub) {
    auto piece = pieces().find(name);
    return piece == pieces().end() ? nullptr : piece->second(hub);
}
bool has(std::string_view name) { return screens().contains(name); }
std::vector<std::string> names() { return namesOf(screens()); }
std::vector<std::string> windowNames() { return namesOf(windows()); }

void open(ScreenName name, Transition transition) {
    if (Scene* scene = create(name)) Director::get().replace(scene, transition);
}

void push(ScreenName name, Transition transition) {
    if (Scene* scene = create(name)) Director::get().push(scene, transition);
}

Popup* openWindow(ScreenName name) {
    Popup* window = createWindow(name);
    if (window) window->show(windowHost());
    return window;  // null for one that has nothing to show now
}

}  // namespace Screens
