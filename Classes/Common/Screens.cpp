#include "Classes/Common/Screens.h"

#include "Classes/Common/Alert.h"

#include <map>

template<class T> using Makers = std::map<std::string, std::function<T*()>, std::less<>>;
static Makers<Scene>& screens() {
    static auto& all = *new Makers<Scene>;
    return all;
}
static Makers<Popup>& windows() {
    static auto& all = *new Makers<Popup>;
    return all;
}

Screen::Screen(std::string name, std::function<Scene*()> create) {
    screens().emplace(std::move(name), std::move(create));
}
Window::Window(std::string name, std::function<Popup*()> create) {
    windows().emplace(std::move(name), std::move(create));
}

template<class T> static T* make(const Makers<T>& makers, std::string_view name) {
    auto found = makers.find(name);
    return found == makers.end() ? nullptr : found->second();
}
template<class T> static std::vector<std::string> namesOf(const Makers<T>& makers) {
    std::vector<std::string> names;
    for (auto& [name, create] : makers) names.push_back(name);
    return names;
}

namespace Screens {

Scene* create(std::string_view name) { return ::make(screens(), name); }
Popup* createWindow(std::string_view name) { return ::make(windows(), name); }
std::vector<std::string> names() { return namesOf(screens()); }
std::vector<std::string> windowNames() { return namesOf(windows()); }

void open(std::string_view name, Transition transition) {
    if (Scene* scene = create(name)) Director::get().replace(scene, transition);
    else notice("notBuiltYet");
}

void push(std::string_view name, Transition transition) {
    if (Scene* scene = create(name)) Director::get().push(scene, transition);
    else notice("notBuiltYet");
}

void openWindow(std::string_view name) {
    if (Popup* window = createWindow(name)) window->show(windowHost());
    else notice("notBuiltYet");
}

}  // namespace Screens
