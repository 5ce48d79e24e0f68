#include "desktop/look.h"
#include "desktop/script.h"
#include "engine/base/clock.h"
#include "engine/base/post.h"
#include "engine/draw/clip.h"
#include "engine/draw/label.h"
#include "engine/draw/sprite.h"
#include "engine/scene/scene.h"
#include "engine/ui/editbox.h"
#include "engine/ui/menu.h"
#include "engine/ui/scrollview.h"
#include "tests/support/game.h"

#include <curl/curl.h>
#include <gmock/gmock.h>

#include <fstream>
#include <thread>

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// Plays on a scene of its own in place of the game's.
class DriverTest : public GameTest {
protected:
    void SetUp() override {
        start({.drawing = false});
        Director::get().replace(Scene::of((ground = Layer::create()).get()));
    }
    void fail(const std::string& problem, Where where) override {
        if (expectsFailure) throw problem;
        GameTest::fail(problem, where);
    }
    template<class Step> std::string failureOf(Step step) {
        expectsFailure = true;
        try {
            step();
        } catch (const std::string& problem) {
            expectsFailure = false;
            return problem;
        }
        ADD_FAILURE() << "went well";
        return {};
    }

    MenuItem* button(const char* text) {
        return MenuItem::of(Label::create(text), [this, text] { tapped.push_back(text); });
    }
    // A button of its own for each, which tells where it lies.
    Menu* addButton(Node* to, const char* text, const char* name, Point at) {
        return to->add(Menu::of(MenuItem::of(Label::create(text), [this, name] { tapped.push_back(name); })),
                       {.at = at});
    }

    Ref<Layer> ground;
    std::vector<std::string> tapped;
    bool expectsFailure = false;
};

TEST_F(DriverTest, TapsWhatAPersonWouldMean) {
    addButton(ground, "look", "part of a word", {100, 50});
    addButton(ground, "ok 2", "part of a text", {100, 100});
    addButton(ground, "ok", "behind", {100, 150});
    addButton(ground, "ok", "in front", {100, 200});
    addButton(ground, "ok", "switched off", {100, 250})->setTouchEnabled(false);
    addButton(ground, "ok", "outside", {900, 250});
    addButton(ground, "ok", "hidden", {100, 300})->setVisible(false);
    auto list = ground->add(ScrollView::create({200, 100}), {.at = {400, 100}});
    list->setInnerSize({200, 500});
    addButton(list->content(), "ok", "out of the list's view", {100, 50});

    tap("ok");
    EXPECT_THAT(tapped, ElementsAre("in front"));
    tap("2");
    EXPECT_EQ(tapped.back(), "part of a text");
}

TEST_F(DriverTest, WaitsAsAPersonWould) {
    ground->once(2, [this] { addButton(ground, "late", "late", {100, 100}); });
    double before = Clock::now();
    tap("late");
    EXPECT_THAT(tapped, ElementsAre("late"));
    EXPECT_NEAR(Clock::now() - before, 2, 0.3);

    Director::get().replace(Scene::of((ground = Layer::create()).get()), fade(1));
    addButton(ground, "next", "next", {100, 100});
    tap("next");  // not before the fade has ended
    EXPECT_EQ(tapped.back(), "next");

    std::thread([this] {
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
        post([this] { ground->add(Label::create("hello from elsewhere"), {.at = {400, 240}}); });
    }).detach();
    see("elsewhere");

    ground->run(forever(moveBy(1, {1, 0})));
    ground->run(sequence(wait(3), call([this] { tapped.push_back("end"); })));
    settle();
    EXPECT_EQ(tapped.back(), "end");
}

TEST_F(DriverTest, TapsCaptionsHotSpotsAndTags) {
    // A text beside a bare area that lies over it, as on maps.
    ground->add(Label::create("cave"), {.at = {300, 300}});
    ground->add(Menu::of(MenuItem::area({100, 100}, [this] { tapped.push_back("cave"); })),
                {.at = {300, 300}});
    // A caption below its picture.
    auto shop = MenuItem::area({60, 60}, [this] { tapped.push_back("shop"); });
    shop->add(Label::create("shop"), {.at = {30, -15}});
    ground->add(Menu::of(shop), {.at = {600, 300}, .tag = 5});
    tap("cave");
    tap("shop");
    shop->setTag(7);
    tapTag(7);
    EXPECT_THAT(tapped, ElementsAre("cave", "shop", "shop"));
}

TEST_F(DriverTest, SaysWhatWasOnTheScreen) {
    ground->add(Label::create("Tom's cave"), {.at = {400, 240}});
    std::string problem = failureOf([this] { see("Ann's cave"); });
    EXPECT_THAT(problem, HasSubstr("no \"Ann's cave\""));
    EXPECT_THAT(problem, HasSubstr("\"Tom's cave\" at 400, 240"));
    EXPECT_THAT(failureOf([this] { tap("Tom"); }), HasSubstr("nothing takes a tap on \"Tom\""));
    EXPECT_THAT(failureOf([this] { gone("cave"); }), HasSubstr("still there"));
    EXPECT_THAT(failureOf([this] { type("abc"); }), HasSubstr("no text field"));
}

TEST_F(DriverTest, DragsAndTypes) {
    auto list = ground->add(ScrollView::create({200, 100}), {.at = {100, 100}});
    list->setInnerSize({200, 500});
    list->toStart();
    Point before = list->getOffset();
    drag({200, 120}, {200, 180});
    advance(1);
    EXPECT_NEAR(list->getOffset().y - before.y, 60, 11);  // the first ten units decide what it is

    auto name =
        ground->add(EditBox::create({200, 40}, nullptr, {.placeholder = "Your name"}), {.at = {400, 300}});
    tap("Your name");
    type("Tomm\b 2\n");
    EXPECT_EQ(name->getText(), "Tom 2");
    see("Tom 2");
}

// Asks the server on another thread, as the game's requests do.
void ask(const std::string& path, std::function<void()> whenAnswered) {
    std::thread([=, errand = Errand()] {
        CURL* curl = curl_easy_init();
        std::string url = server::address() + path;
        curl_easy_setopt(curl, CURLOPT_URL, url.c_str());
        curl_easy_perform(curl);
        curl_easy_cleanup(curl);
        post(whenAnswered);
    }).detach();
}

TEST_F(DriverTest, AnswersTakeNoTimeUnlessTheyAreDelayed) {
    server::reply("quick", "1");
    server::reply("slow", {.body = "1", .delay = 20});
    double asked = Clock::now(), quick = 0, slow = 0;
    ask("quick", [&] { quick = Clock::now() - asked; });
    ask("slow", [&] { slow = Clock::now() - asked; });
    advance(25);
    EXPECT_LT(quick, 0.1);
    EXPECT_NEAR(slow, 20, 0.1);
}

TEST_F(DriverTest, FindsTextsThatDontFit) {
    struct Case {
        const char* text;
        Point at;
        const char* fault;
        TextStyle style = {};
    };
    // None of these is wrong.
    ground->add(Label::create("Title"), {.at = {400, 460}});
    ground->add(Label::create("Title"), {.at = {402, 458}});  // its shadow
    ground->add(Label::create("first line\nsecond line", {.box = {300, 50}}), {.at = {400, 400}});
    ground->add(Label::create("large box", {.box = {300, 100}, .vertical = VerticalAlign::Bottom}),
                {.at = {400, 350}});
    ground->add(Label::create("in the box's corner", {.box = {300, 100}, .align = Align::Left}),
                {.at = {400, 300}});
    auto caption = MenuItem::area({20, 20}, [] {});
    caption->add(Label::create("wider than its picture"), {.at = {10, 10}});
    ground->add(Menu::of(caption), {.at = {200, 200}});
    ground->add(Label::create("below the window"), {.at = {600, 200}});
    ground->add(ColorLayer::create({0, 0, 0, 150}), {.z = 10});
    ground->add(Label::create("in the window"), {.at = {600, 200}, .z = 11});
    auto list = ground->add(ScrollView::create({200, 30}), {.at = {700, 10}, .z = 12});
    list->setInnerSize({400, 30});
    list->content()->add(Label::create("cut off by a list's window"), {.at = {150, 15}});
    auto hole = ground->add(MaskNode::create(ColorLayer::create(white, {30, 30})), {.at = {20, 100}});
    hole->add(Label::create("seen through a hole"), {.at = {15, 15}});
    EXPECT_THAT(look::outside(), IsEmpty());
    EXPECT_THAT(look::overlaps(), IsEmpty());

    ground->add(Label::create("half outside"), {.at = {790, 300}, .z = 20});
    ground->add(Label::create("three\nlines\nhere", {.box = {100, 50}}), {.at = {100, 400}, .z = 20});
    ground->add(Label::create("window dressing"), {.at = {620, 205}, .z = 20});
    EXPECT_THAT(look::outside(),
                ElementsAre(HasSubstr("\"half outside\" at 790, 300"), HasSubstr("more lines")));
    EXPECT_THAT(look::overlaps(), ElementsAre(HasSubstr("\"in the window\"")));
}

}  // namespace
