#include "engine/scene/scene.h"

#include "engine/base/clock.h"
#include "engine/base/events.h"
#include "engine/base/post.h"
#include "engine/base/text.h"

#include <gtest/gtest.h>

#include <thread>

namespace {

// Writes down what it is told.
class Watcher : public Layer {
public:
    static Watcher* create(std::string name, std::vector<std::string>& log) {
        return make<Watcher>(name, log);
    }
    bool init(std::string called, std::vector<std::string>& to) {
        name = std::move(called), log = &to;
        setTouchEnabled(true);
        return Layer::init();
    }
    bool onTouchBegan(const Touch&) override { return say("began"), claims; }
    void onTouchMoved(const Touch&) override { say("moved"); }
    void onTouchEnded(const Touch&) override { say("ended"); }
    void onTouchCancelled(const Touch&) override { say("cancelled"); }
    void onBackKey() override { say("back"); }
    void onEnter() override { say("enter"); }
    void onLeave() override { say("leave"); }

    bool claims = false;

private:
    void say(const char* what) { log->push_back(name + " " + what); }
    std::string name;
    std::vector<std::string>* log = nullptr;
};

class SceneTest : public testing::Test {
protected:
    void SetUp() override {
        scene = Scene::create();
        Director::get().replace(scene);
        frame();
    }
    void frame(double seconds = 1.0 / 60) { Director::get().frame(seconds); }
    void tap() {
        Director::get().touchBegan({10, 10});
        Director::get().touchMoved({11, 10});
        Director::get().touchEnded({11, 10});
    }
    Watcher* watcher(const char* name, const Place& place = {}) {
        return scene->add(Watcher::create(name, log), place);
    }
    using Log = std::vector<std::string>;

    Ref<Scene> scene;
    Log log;
};

TEST_F(SceneTest, TouchGoesByPriorityThenToWhatIsInFront) {
    watcher("ground");
    auto front = watcher("front", {.z = 5});
    watcher("later");
    watcher("guard", {.z = -1})->setTouchPriority(-999);
    watcher("unseen")->setVisible(false);
    log.clear();
    tap();
    EXPECT_EQ(log, (Log{"guard began", "front began", "later began", "ground began"}));

    // Off and on again it keeps its place; a claim is nobody else's, to its end.
    front->setTouchEnabled(false);
    front->setTouchEnabled(true);
    front->claims = true;
    log.clear();
    tap();
    EXPECT_EQ(log, (Log{"guard began", "front began", "front moved", "front ended"}));
}

TEST_F(SceneTest, ClaimEndsWithItsLayer) {
    auto layer = watcher("layer");
    layer->claims = true;
    Director::get().touchBegan({10, 10});
    layer->setTouchEnabled(false);
    log.clear();
    Director::get().touchMoved({20, 10});
    Director::get().touchEnded({20, 10});
    EXPECT_EQ(log, (Log{"layer cancelled"}));

    layer->setTouchEnabled(true);
    Director::get().touchBegan({10, 10});
    layer->remove();
    frame();
    log.clear();
    Director::get().touchEnded({10, 10});
    EXPECT_TRUE(log.empty());
}

TEST_F(SceneTest, OpenWindowsLeaveOutAllButWhatComesInFrontLater) {
    auto names = [&] {
        log.clear();
        tap();
        return log;
    };
    watcher("ground");
    watcher("badge", {.z = 5000});  // in front, but there before the window
    auto first = watcher("first", {.z = 1000});
    first->setModal(true);
    first->add(Watcher::create("inside", log));
    watcher("late", {.z = 1});
    EXPECT_EQ(names(), (Log{"inside began", "first began"}));
    auto second = watcher("second", {.z = 1000});
    EXPECT_EQ(names(), (Log{"second began", "inside began", "first began"}));
    second->setModal(true);
    EXPECT_EQ(names(), (Log{"second began"}));

    // They may close in any order, and stop listening while they fade away.
    first->setModal(false);
    EXPECT_EQ(names(), (Log{"second began"}));
    second->setModal(false);
    second->setDeaf(true);
    EXPECT_EQ(names(), (Log{"badge began", "inside began", "first began", "late began", "ground began"}));
}

// A late answer's window that opened behind a story took the touches from it, and got none itself.
TEST_F(SceneTest, WindowThatOpensBehindAnotherWaitsForItsTurn) {
    auto story = watcher("story", {.z = 5000});
    story->setModal(true);
    auto behind = watcher("behind", {.z = 1000});
    behind->setModal(true);
    log.clear();
    tap();
    EXPECT_EQ(log, (Log{"story began"}));
    story->setModal(false);
    story->setDeaf(true);
    log.clear();
    tap();
    EXPECT_EQ(log, (Log{"behind began"}));
}

TEST_F(SceneTest, BackKeyGoesOnlyToWhoHadItOn) {
    auto window = watcher("window");
    auto below = watcher("below");
    window->setBackKeyEnabled(true);
    log.clear();
    Director::get().backKey();
    EXPECT_EQ(log, (Log{"window back"}));
    EXPECT_FALSE(below->isBackKeyEnabled());
}

TEST_F(SceneTest, NewSceneRunsFromTheCallOnAndTakesTouchesAfterTheFade) {
    watcher("old")->claims = true;
    Scene* next = Scene::of(Watcher::create("new", log));
    log.clear();
    Director::get().replace(next, fade(0.5));
    EXPECT_EQ(Director::get().running(), next);
    EXPECT_TRUE(log.empty());
    frame();
    EXPECT_EQ(log, (Log{"new enter"}));
    tap();
    for (int i = 0; i < 31; ++i) frame();
    EXPECT_EQ(log, (Log{"new enter", "old leave"}));
    tap();
    EXPECT_EQ(log.back(), "new began");
}

TEST_F(SceneTest, SceneComesBackAfterTheOneAboveItAndReplacedOnesGo) {
    watcher("lower");
    log.clear();
    Director::get().push(Scene::of(Watcher::create("upper", log)));
    frame();
    Director::get().pop();
    frame();
    EXPECT_EQ(log, (Log{"lower leave", "upper enter", "upper leave", "lower enter"}));

    log.clear();
    WeakRef<Scene> skipped = Scene::of(Watcher::create("skipped", log));
    Director::get().replace(skipped.get());
    Director::get().replace(Scene::of(Watcher::create("last", log)));
    frame();
    frame();
    EXPECT_EQ(log, (Log{"lower leave", "last enter"}));
    EXPECT_FALSE(skipped);
    EXPECT_EQ(Director::get().sceneCount(), 1);
}

TEST_F(SceneTest, ChildrenLieByHeightThenAge) {
    auto a = scene->add(Node::create(), {.z = 2, .tag = 7});
    auto b = scene->add(Node::create(), {.z = 1, .tag = 7});
    auto c = scene->add(Node::create(), {.z = 2147483647});
    auto d = scene->add(Node::create(), {.z = 2});
    auto order = [&] { return std::vector<Node*>(scene->children().begin(), scene->children().end()); };
    EXPECT_EQ(order(), (std::vector<Node*>{b, a, d, c}));
    EXPECT_EQ(scene->child(7), b);
    a->setZ(2);  // comes in front of its equals
    EXPECT_EQ(order(), (std::vector<Node*>{b, d, a, c}));
    EXPECT_EQ(scene->add(static_cast<Node*>(nullptr)), nullptr);
}

TEST_F(SceneTest, PlacesAreFoundThroughScaledAndTurnedParents) {
    auto outer = scene->add(Layer::create(), {.at = {100, 0}});
    outer->setScale(0.5f);  // about its middle, (500, 240) on the screen
    auto inner = outer->add(Node::create(), {.at = {400, 240}, .anchor = {0.5f, 0.5f}});
    inner->setContentSize({100, 40});
    inner->setRotation(90);
    Point corner = inner->toScreen({0, 0});
    EXPECT_NEAR(corner.x, 490, 0.01);
    EXPECT_NEAR(corner.y, 265, 0.01);
    Point back = inner->fromScreen(corner);
    EXPECT_NEAR(back.x, 0, 0.01);
    EXPECT_NEAR(back.y, 0, 0.01);
    Rect box = inner->getBoundingBox();
    EXPECT_NEAR(box.x, 380, 0.01);
    EXPECT_NEAR(box.height, 100, 0.01);
}

TEST_F(SceneTest, TouchesFitTheScreenStretchedOrWithBorders) {
    Director& director = Director::get();
    director.setFrameSize({2000, 960});
    EXPECT_EQ(director.toDesign({1000, 480}), (Point{400, 240}));
    director.setStretched(false);
    EXPECT_EQ(director.viewport(), (Rect{200, 0, 1600, 960}));
    EXPECT_EQ(director.toDesign({200, 960}), (Point{0, 0}));
    EXPECT_EQ(director.toDesign({1800, 0}), (Point{800, 480}));
}

TEST(Base, WorkFromOtherThreadsRunsInOrderAtTheNextFrame) {
    std::vector<int> order;
    std::thread([&] {
        for (int i = 0; i < 100; ++i) post([&order, i] { order.push_back(i); });
    }).join();
    EXPECT_TRUE(order.empty());
    post([&] { post([&] { order.push_back(-1); }); });
    runPosted();
    EXPECT_EQ(order.size(), 100u);
    EXPECT_TRUE(std::is_sorted(order.begin(), order.end()));
    runPosted();
    EXPECT_EQ(order.back(), -1);
}

TEST(Base, LateAnswersDontReachWhoIsGone) {
    int told = 0;
    Ref<Node> node = Node::create();
    auto answer = whileAlive(node.get(), [&](int by) { told += by; });
    events::listen(node, "gold", [&] { told += 10; });
    answer(1);
    events::tell("gold");
    EXPECT_EQ(told, 11);
    node = nullptr;
    endFrameObjects();
    answer(1);
    events::tell("gold");
    EXPECT_EQ(told, 11);
}

TEST(Base, ReadsEveryTextEvenBroken) {
    struct {
        std::string_view text;
        std::u32string characters;
    } cases[] = {
        {"aż한🐉", U"aż한🐉"},
        {"\xC0\x80x", U"\xFFFD\xFFFDx"},          // a zero in two bytes
        {"\xED\xA0\x80", U"\xFFFD\xFFFD\xFFFD"},  // half a pair
        {"a\xE3\x81", U"a\xFFFD\xFFFD"},          // cut off
        {"\xFF", U"\xFFFD"},
    };
    for (auto& [text, characters] : cases) {
        std::u32string read;
        for (auto rest = text; !rest.empty();) read += nextCharacter(rest);
        EXPECT_EQ(read, characters) << text;
    }
}

TEST(Base, ClockMovesByFramesOnceItIsSet) {
    Clock::set(1000);
    Director::get().frame(0.5);
    EXPECT_DOUBLE_EQ(Clock::now(), 1000.5);
}

}  // namespace
