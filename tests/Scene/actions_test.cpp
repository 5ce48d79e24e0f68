#include "engine/scene/scene.h"

#include <gtest/gtest.h>

namespace {

// A running scene with one node, moved on by hand.
class Actions : public testing::Test {
protected:
    void SetUp() override {
        Scene* scene = Scene::create();
        node = scene->add(Node::create());
        Director::get().replace(scene);
        frames(1);
    }
    void frames(int count, double seconds = 1.0 / 60) {
        for (int i = 0; i < count; ++i) Director::get().frame(seconds);
    }
    void expectAt(float x, float y) {
        EXPECT_NEAR(node->getPosition().x, x, 0.01);
        EXPECT_NEAR(node->getPosition().y, y, 0.01);
    }

    Ref<Node> node;
};

TEST_F(Actions, ManyShortMovesLastAsLongAsTheirSum) {
    std::vector<ActionPtr> moves;
    for (int i = 0; i < 130; ++i) moves.push_back(moveBy(0.01, {1, 0}));
    bool ended = false;
    moves.push_back(call([&] { ended = true; }));
    node->run(sequenceOf(std::move(moves)));
    frames(77);  // 1.283 s
    EXPECT_FALSE(ended);
    frames(1);
    EXPECT_TRUE(ended);
    expectAt(130, 0);
}

TEST_F(Actions, ThingsWithoutDurationRunInTheSameFrame) {
    int calls = 0;
    auto count = [&] { ++calls; };
    node->run(sequence(call(count), moveTo(0, {5, 5}), hide(), call(count), repeat(3, call(count))));
    frames(1);
    EXPECT_EQ(calls, 5);
    EXPECT_FALSE(node->isVisible());
    expectAt(5, 5);
    EXPECT_FALSE(node->isRunningActions());

    node->run(forever(call(count)));  // must not hang
    frames(2);
    EXPECT_EQ(calls, 7);
}

TEST_F(Actions, RelativeMovesAddUp) {
    node->run(moveBy(1, {100, 0}));
    node->run(forever(moveBy(0.5, {0, 10}), moveBy(0.5, {0, -10})));
    node->run(jumpBy(1, {0, 0}, 20, 2));
    frames(30);
    expectAt(50, 10);
    frames(30);
    expectAt(100, 0);
}

TEST_F(Actions, EachReachesItsEndExactly) {
    node->run(together(scaleTo(0.3, 2, 3), rotateTo(0.7, 350), fadeTo(0.5, 10), tintTo(0.2, {1, 2, 3})));
    frames(60);
    EXPECT_EQ(node->getScaleX(), 2);
    EXPECT_EQ(node->getScaleY(), 3);
    EXPECT_EQ(node->getRotation(), 350);
    EXPECT_EQ(node->getColor(), (Color{1, 2, 3, 10}));

    using Ease = TimedPtr (*)(TimedPtr);
    for (Ease ease :
         {easeSineIn, easeSineOut, easeSineInOut, easeExponentialOut, easeBackOut, easeBounceOut}) {
        node->setPosition({0, 0});
        node->run(ease(moveTo(0.25, {33, 7})));
        frames(16);
        expectAt(33, 7);
    }
}

TEST_F(Actions, GoBackTheWayTheyCame) {
    auto way = sequence(moveBy(0.2, {30, 0}), together(moveBy(0.2, {0, 40}), scaleBy(0.1, 2)));
    auto back = reversed(way);
    node->run(sequence(std::move(way), std::move(back)));
    frames(24);
    expectAt(30, 40);
    frames(30);
    expectAt(0, 0);
    EXPECT_FLOAT_EQ(node->getScale(), 1);
    EXPECT_FALSE(reversed(sequence(moveTo(1, {1, 1}))));
}

TEST_F(Actions, MayStopThemselvesAndTheirNode) {
    int after = 0;
    node->run(sequence(call([&] { node->stopActions(); }), call([&] { ++after; })));
    node->run(together(call([&] { node->stopActions(); }), call([&] { ++after; })));
    frames(3);
    EXPECT_EQ(after, 0);

    // Removed within its own action, while somebody else still has a timer on it.
    node->every(0.01, [&] { ++after; });
    node->run(sequence(removeSelf(), call([&] { ++after; })));
    frames(3);
    EXPECT_EQ(after, 0);
    EXPECT_EQ(node->getParent(), nullptr);
}

TEST_F(Actions, WaitForTheSceneAndSleepBelowAnother) {
    int ticks = 0;
    Ref<Scene> next = Scene::create();
    Node* inside = next->add(Node::create());
    inside->every(0.1, [&] { ++ticks; });
    inside->run(moveBy(1, {60, 0}));
    frames(30);
    EXPECT_EQ(ticks, 0);

    Director::get().push(next);
    frames(30);
    EXPECT_EQ(ticks, 4);
    Ref<Scene> above = Scene::create();
    Director::get().push(above);
    frames(60);
    EXPECT_EQ(ticks, 4);
    Director::get().pop();
    frames(32);
    EXPECT_EQ(ticks, 10);
    EXPECT_NEAR(inside->getPosition().x, 60, 0.01);
}

TEST_F(Actions, PausedNodeSleepsAloneAndTimersCountTheirTimes) {
    int own = 0, childs = 0, limited = 0, late = 0;
    node->add(Node::create())->every(0.1, [&] { ++childs; });
    node->every(0.1, [&] { ++own; });
    frames(7);
    node->pause();
    frames(60);
    EXPECT_EQ(own, 1);
    EXPECT_GE(childs, 10);
    node->resume();
    node->every(
        0.005, [&] { ++limited; }, 0, 7);  // shorter than a frame: catches up
    node->once(0.5, [&] { ++late; });
    frames(3);
    EXPECT_EQ(limited, 7);
    frames(60);
    EXPECT_EQ(late, 1);
}

TEST_F(Actions, KnowWhetherTheyWillEnd) {
    auto sway = [] { return forever(moveBy(0.1, {1, 0}), moveBy(0.1, {-1, 0})); };
    node->run(sway());
    node->every(0.5, [] {});
    EXPECT_FALSE(node->isComingToAnEnd());
    node->run(sequence(wait(0.5), sway()));
    node->run(together(sway(), moveBy(1, {0, 5})));
    frames(45);
    EXPECT_TRUE(node->isComingToAnEnd());
    frames(30);
    EXPECT_FALSE(node->isComingToAnEnd());
    node->once(1, [] {});
    EXPECT_TRUE(node->isComingToAnEnd());
}

TEST_F(Actions, TimerMayCancelItselfAndStartOthers) {
    std::vector<int> order;
    Node::Timer timer = 0;
    timer = node->every(0.01, [&] {
        order.push_back(1);
        node->cancel(timer);
        node->once(0, [&] { order.push_back(2); });
    });
    frames(5);
    EXPECT_EQ(order, (std::vector{1, 2}));
}

}  // namespace
