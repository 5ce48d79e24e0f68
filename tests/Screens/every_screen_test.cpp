#include "Classes/Common/Alert.h"
#include "Classes/Common/Screens.h"
#include "desktop/look.h"
#include "engine/scene/scene.h"
#include "tests/support/game.h"

#include <gmock/gmock.h>

namespace {

// Opens everything that has a name and looks whether its texts fit.
class EveryScreen : public GameTest {
protected:
    void SetUp() override {
        start();
        giveDragon(3);
    }
    void check(const std::string& name) {
        settle();
        EXPECT_THAT(look::outside(), testing::IsEmpty()) << name;
        EXPECT_THAT(look::overlaps(), testing::IsEmpty()) << name;
    }
};

TEST_F(EveryScreen, Opens) {
    for (const std::string& name : Screens::names()) {
        Scene* scene = Screens::create(name);
        ASSERT_TRUE(scene) << name;
        Director::get().replace(scene);
        check(name);
    }
}

TEST_F(EveryScreen, OpensItsWindows) {
    for (const std::string& name : Screens::windowNames()) {
        Director::get().replace(Scene::of(Layer::create()));
        advance(0.1);
        Popup* window = Screens::createWindow(name);
        ASSERT_TRUE(window) << name;
        window->show(windowHost());
        check(name);
    }
}

}  // namespace
