#include "Classes/Common/Alert.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/GameManager.h"
#include "desktop/look.h"
#include "engine/files/settings.h"
#include "engine/scene/scene.h"
#include "tests/support/game.h"

#include <filesystem>
#include <fstream>
#include <gmock/gmock.h>
#include <regex>

namespace {

// Opens everything that has a name, each in a game of its own, and looks whether its texts fit.
class EveryScreen : public GameTest {
protected:
    void SetUp() override {
        start();
        giveDragon(3);
        settings::set("eggNo", 3);
        GameManager::getInstance()->eventNotices = {{{"title", "News"}, {"photoUrl", "banner_raid"}}};
    }
    void check() {
        settle();
        EXPECT_THAT(look::outside(), testing::IsEmpty());
        EXPECT_THAT(look::overlaps(), testing::IsEmpty());
    }
};

class OpensScreen : public EveryScreen {
public:
    explicit OpensScreen(std::string name) : name(std::move(name)) {}
    void TestBody() override {
        Scene* scene = Screens::create(name);
        ASSERT_TRUE(scene);
        Director::get().replace(scene);
        check();
    }

private:
    std::string name;
};

class OpensWindow : public EveryScreen {
public:
    explicit OpensWindow(std::string name) : name(std::move(name)) {}
    void TestBody() override {
        Director::get().replace(Scene::of(Layer::create()));
        advance(0.1);
        Popup* window = Screens::createWindow(name);
        ASSERT_TRUE(window);
        window->show(windowHost());
        check();
    }

private:
    std::string name;
};

template<class Test> void enter(const char* suite, const std::vector<std::string>& names) {
    for (const std::string& name : names)
        testing::RegisterTest(suite, name.c_str(), nullptr, nullptr, __FILE__, __LINE__,
                              [name]() -> EveryScreen* { return new Test(name); });
}
[[maybe_unused]] const bool entered = [] {
    enter<OpensScreen>("Screen", Screens::names());
    enter<OpensWindow>("Window", Screens::windowNames());
    return true;
}();

// Whatever the code calls a screen, a window or a part of a hub is there.
TEST(Screens, HaveAllThatTheCodeNames) {
    const std::regex called(R"re(Screens::\w+\(\{?"(\w+)"|"([A-Z]\w*(?:Scene|Layer|Popup))")re");
    const std::regex declared(R"re((?:Screen|Window|Piece) \w+(?:\[\] = \{)?\{"(\w+)")re");
    std::set<std::string> known;
    std::vector<std::pair<std::string, std::string>> used;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(TESTS "/../../Classes")) {
        if (entry.path().extension() != ".cpp" || entry.path().filename() == "Screens.cpp") continue;
        std::ifstream file(entry.path());
        std::string code(std::istreambuf_iterator<char>(file), {});
        for (std::sregex_iterator at(code.begin(), code.end(), declared), end; at != end; ++at)
            known.insert((*at)[1]);
        for (std::sregex_iterator at(code.begin(), code.end(), called), end; at != end; ++at)
            used.emplace_back((*at)[1].matched ? (*at)[1] : (*at)[2], entry.path().filename());
    }
    for (const auto& names : {Screens::names(), Screens::windowNames()})
        known.insert(names.begin(), names.end());
    for (const auto& [name, file] : used) EXPECT_TRUE(known.contains(name)) << name << " in " << file;
}

}  // namespace
