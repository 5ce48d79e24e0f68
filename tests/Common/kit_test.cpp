#include "Classes/Common/Alert.h"
#include "Classes/Common/AnimatedLabel.h"
#include "Classes/Common/SmallActions.h"
#include "Classes/Common/Story/SpeechPopup.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Session/Request.h"
#include "engine/files/files.h"
#include "engine/scene/scene.h"
#include "engine/sound/sound.h"
#include "tests/support/folder.h"

#include <gtest/gtest.h>

namespace {

// A running screen with one button in the middle.
class Kit : public testing::Test {
protected:
    void SetUp() override {
        files::setPackage(PAINTED);
        files::setWritable(folder.path);
        files::setSearchPaths({"Images"});
        layer = Layer::create();
        layer->add(Menu::of(MenuItem::area({200, 200}, [this] { ++taps; })), {.at = {400, 240}});
        Director::get().replace(Scene::of(layer.get()));
        frames(1);
    }
    void frames(int count) {
        for (int i = 0; i < count; ++i) Director::get().frame(1.0 / 60);
    }
    void tap(Point at = {400, 240}) {
        Director::get().touchBegan({at.x, 480 - at.y});
        Director::get().touchEnded({at.x, 480 - at.y});
    }
    void tap(const Node* node) { tap(node->toScreen(node->getContentSize().middle())); }

    TestFolder folder;
    Ref<Layer> layer;
    int taps = 0;
};

TEST_F(Kit, WindowTakesTheScreensTouchesUntilItCloses) {
    tap();
    EXPECT_EQ(taps, 1);
    Ref<Popup> window = Popup::create();
    window->setIsBlockBg(true);
    window->show(layer);
    tap();
    frames(20);
    tap();
    EXPECT_EQ(taps, 1);
    EXPECT_EQ(window->getScale(), 1);
    EXPECT_EQ(window->getOpacity(), 255);
    EXPECT_TRUE(Popup::hasPopupChild(layer->getParent()));

    window->hide();
    window->hide();
    tap();
    EXPECT_EQ(taps, 2) << "while it still fades away";
    frames(15);
    EXPECT_EQ(window->getParent(), nullptr);
    EXPECT_EQ(layer->children().size(), 1u) << "the dimmed ground is gone too";
}

TEST_F(Kit, WindowFadesWithAllThatIsInIt) {
    Ref<Popup> window = Popup::create();
    Node* early = window->add(Node::create())->add(Node::create());
    window->show(layer);
    EXPECT_TRUE(early->getParent()->isCascadingOpacity());
    Node* late = early->add(Node::create());  // as the cells of a list
    window->hide();
    EXPECT_TRUE(late->getParent()->isCascadingOpacity());
    EXPECT_TRUE(late->isCascadingOpacity());
}

TEST_F(Kit, WindowStandsInTheMiddleOfTheScreenWhereverItIsOpened) {
    Node* corner = layer->add(Node::create(), {.at = {300, -50}, .scale = 0.5f});
    Ref<Popup> window = Popup::create(PopupType::Main);
    window->setContentSize({200, 100});
    window->setIsBlockBg(true);
    window->show(corner, false);
    Point middle = window->toScreen({100, 50});
    EXPECT_FLOAT_EQ(middle.x, 400);
    EXPECT_FLOAT_EQ(middle.y, 240);
    EXPECT_EQ(corner->children().front()->toScreen({0, 0}), (Point{0, 0}));
}

TEST_F(Kit, LongMessageCanBeReadToItsEnd) {
    std::string lines;
    for (int i = 0; i < 60; ++i) lines += "A reward\n";
    noticeText(lines + "the end");
    auto alert = dynamic_cast<Alert*>(layer->children().back().get());
    ASSERT_TRUE(alert);
    frames(30);
    ScrollView* list = nullptr;
    for (auto& child : alert->children())
        if (auto found = dynamic_cast<ScrollView*>(child.get())) list = found;
    ASSERT_TRUE(list);
    Node* text =
        list->content()->children().empty() ? list->content() : list->content()->children().front().get();
    auto upper = [&] { return text->toScreen({0, text->height()}).y; };
    auto lower = [&] { return text->toScreen({0, 0}).y; };
    EXPECT_FLOAT_EQ(upper(), list->toScreen({0, list->height()}).y);
    list->toEnd();
    EXPECT_FLOAT_EQ(lower(), list->toScreen({0, 0}).y);
}

TEST_F(Kit, AlertIsAsLargeAsItsTextNeeds) {
    Size small = Alert::create("", "")->getContentSize();
    EXPECT_EQ(small, (Size{430, 180}));
    EXPECT_GT(Alert::create("Title", "")->height(), small.height);
    Alert* longer = Alert::create("", std::string(30, 'm') + " " + std::string(300, 'm'));
    EXPECT_EQ(longer->width(), 780);
    EXPECT_LE(longer->height(), 460);
}

TEST_F(Kit, QuestionTellsItsAnswerOnce) {
    int yes = 0, no = 0;
    ask(
        "Sure?", [&] { ++yes; }, [&] { ++no; });
    Ref<Popup> alert = dynamic_cast<Popup*>(layer->children().back().get());
    ASSERT_TRUE(alert);
    frames(20);
    tap({340, 185});
    tap({340, 185});
    EXPECT_EQ(yes, 1);
    EXPECT_EQ(no, 0);
    EXPECT_TRUE(alert->isClosing());
}

TEST_F(Kit, ButtonsClickAndFitTheirText) {
    auto small = MenuItemRounded::create("x", ButtonColor::Go, [&] { ++taps; });
    EXPECT_EQ(small->getContentSize(), MenuItemRounded::smallest);
    small->setLabelText("a label that is longer than the smallest button");
    EXPECT_GT(small->width(), 300);
    layer->add(Menu::of(small), {.at = {400, 400}});
    sound::played();
    tap(small);
    EXPECT_EQ(taps, 1);
    EXPECT_EQ(sound::played(), (std::vector<std::string>{"Sounds/click1.mp3", "Sounds/click2.mp3"}));
}

TEST_F(Kit, TextIsTypedByCharacter) {
    int ended = 0;
    auto label = layer->add(AnimatedLabel::create("abc한글", {.size = 20}, 0, 0.08));
    label->setCallback([&] { ++ended; });
    frames(28);
    EXPECT_TRUE(label->isAnimating());
    frames(2);
    EXPECT_EQ(ended, 1) << "one step after the fifth character";
    label->setString("again", 1.5);
    EXPECT_TRUE(label->isAnimating());
    label->showAllText();
    label->showAllText();
    frames(200);
    EXPECT_EQ(ended, 2);
}

TEST_F(Kit, SmallActions) {
    Ref<Label> number = layer->add(Label::create(""));
    number->run(numberFromTo(1, 0, 1000));
    frames(31);
    EXPECT_NEAR(std::stoi(number->getText()), 500, 20);
    frames(40);
    EXPECT_EQ(number->getText(), "1000");

    number->setPosition({50, 60});
    number->run(Shake::create(0.5, 30));
    frames(29);
    EXPECT_NE(number->getPosition(), (Point{50, 60}));
    frames(3);
    EXPECT_EQ(number->getPosition(), (Point{50, 60}));

    EXPECT_EQ(cutToWidth("short", 200, 20), "short");
    std::string cut = cutToWidth("드래곤드래곤드래곤드래곤드래곤드래곤", 150, 20);
    EXPECT_TRUE(cut.ends_with("..."));
    EXPECT_EQ((cut.size() - 3) % 3, 0u) << "whole characters";
    EXPECT_LE(Label::measure(cut, {.size = 20}).width, 130);
}

TEST_F(Kit, AmountsGoRound) {
    std::vector<int> told;
    auto amount = layer->add(AmountControl::create([&](int value, int) { told.push_back(value); },
                                                   {.value = 0, .least = 0, .most = 2, .wraps = true}),
                             {.at = {100, 100}});
    auto items = amount->children().back()->children();
    for (int i = 0; i < 3; ++i) tap(items[1]);
    tap(items[0]);
    EXPECT_EQ(told, (std::vector{1, 2, 0, 2}));
}

TEST_F(Kit, FocusLetsOnlyTheLitControlBeTouched) {
    auto focus = layer->add(FocusLayer::create({400, 240}, {220, 220}));
    tap();
    EXPECT_EQ(taps, 1);
    focus->remove();
    focus = layer->add(FocusLayer::create({100, 100}, {20, 20}));
    tap();
    EXPECT_EQ(taps, 1);
    focus->enableTouch(false);
    tap({100, 100});
    EXPECT_EQ(focus->getParent(), nullptr);
}

TEST_F(Kit, SpeakersAreShownAndTypedToTheEnd) {
    for (int speaker : {-1, 0, 1, 2, 18, 24, 39, 40}) {
        Ref<SpeechPopup> speech = layer->add(SpeechPopup::create({speaker, "Hello there"}));
        frames(1);
        EXPECT_TRUE(speech->isTyping());
        speech->showAllText();
        EXPECT_FALSE(speech->isTyping());
        speech->remove();
    }
}

}  // namespace
