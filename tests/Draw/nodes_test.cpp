#include "engine/draw/clip.h"
#include "engine/draw/render_texture.h"
#include "engine/draw/shape.h"
#include "engine/scene/scene.h"
#include "engine/ui/progress.h"
#include "tests/Draw/screen.h"

namespace {

constexpr Color red{255, 0, 0}, green{0, 255, 0}, blue{0, 0, 255};

Shape* rectangle(Rect at, Color color = white) { return Shape::create()->rectangle(at, color); }
Ref<Node> ground(Color color) { return rectangle({-1000, -1000, 3000, 3000}, color); }

struct Spot {
    Point at;
    Color color;
};
void expect(const Screen& screen, std::initializer_list<Spot> spots) {
    for (auto& [at, color] : spots) EXPECT_COLOR(screen.at(at), color) << at.x << "," << at.y;
}

TEST(Clipping, CutsThroughEveryTransform) {
    Screen screen;
    Ref<Node> top = Node::create();
    Node* scaled = top->add(Node::create(), {.at = {100, 100}, .scale = 2});
    Node* clip = scaled->add(ClipNode::create({50, 20}), {.at = {10, 10}, .anchor = {0, 0}, .scale = 1.5});
    clip->add(rectangle({-500, -500, 2000, 2000}, red));
    // 100 + 2 * 10 = 120 to 120 + 3 * 50 = 270, and 120 to 180
    screen.show(top);
    expect(screen, {{{121, 121}, red},
                    {{269, 179}, red},
                    {{119, 150}, black},
                    {{271, 150}, black},
                    {{200, 119}, black},
                    {{200, 181}, black}});
    top->setScale(-1, 1);
    top->setX(400);
    screen.show(top);
    expect(screen, {{{279, 121}, red}, {{131, 179}, red}, {{281, 150}, black}, {{129, 150}, black}});

    // A quarter turn and a half: the corners of the box around it must stay free.
    Ref<Node> turned = ClipNode::create({100, 100});
    turned->setAnchor({0.5f, 0.5f});
    turned->setPosition({300, 200});
    turned->setRotation(45);
    turned->add(rectangle({-500, -500, 2000, 2000}, red));
    screen.show(turned);
    expect(
        screen,
        {{{300, 200}, red}, {{300, 265}, red}, {{235, 200}, red}, {{260, 240}, black}, {{340, 160}, black}});
}

TEST(Clipping, MaskMovesByItself) {
    Screen screen;
    Scene* scene = Scene::create();
    Director::get().replace(scene);
    Shape* hole = rectangle({0, 0, 50, 50}, {0, 0, 0, 0});  // its colour doesn't matter
    MaskNode* mask = scene->add(MaskNode::create(hole), {.at = {100, 100}});
    mask->add(rectangle({0, 0, 500, 300}, red));
    hole->run(moveBy(1, {100, 0}));
    Director::get().frame(0);
    auto show = [&] {
        screen.show(scene);
        return screen.at({225, 125}).r > 128;
    };
    EXPECT_FALSE(show());
    expect(screen, {{{125, 125}, red}, {{125, 155}, black}});
    Director::get().frame(1);
    EXPECT_TRUE(show());
    expect(screen, {{{125, 125}, black}});
    mask->setShape(nullptr);
    EXPECT_FALSE(hole->isRunning());
}

TEST(Clipping, MaskFollowsAPicturesForm) {
    Screen screen;
    std::vector<uint8_t> pixels;
    for (int i = 0; i < 100; ++i)
        pixels.insert(pixels.end(), {0, 0, 0, static_cast<uint8_t>(i % 10 < 5 ? 255 : 40)});
    Ref<MaskNode> mask = MaskNode::create(Sprite::of(Texture::ofPixels(10, 10, pixels)));
    mask->getShape()->setScale(10);
    mask->setPosition({100, 100});
    mask->add(rectangle({-500, -500, 2000, 2000}, red));
    screen.show(mask);
    expect(screen, {{{60, 100}, red}, {{140, 100}, red}, {{160, 100}, black}});
    mask->setAlphaThreshold(0.5f);
    screen.show(mask);
    expect(screen, {{{60, 100}, red}, {{140, 100}, black}, {{160, 100}, black}});
}

TEST(ShapeTest, DrawsFiguresOfEveryKind) {
    Screen screen;
    Ref<Shape> shape = Shape::create()
                           ->polygon({{0, 0}, {100, 0}, {50, 100}}, red)
                           ->rectangle({200, 0, 100, 50}, green, 10, blue)
                           ->line({0, 200}, {100, 300}, 20, {255, 255, 255, 128});
    shape->setPosition({50, 50});
    screen.show(shape);
    expect(screen, {{{100, 60}, red},
                    {{100, 145}, red},
                    {{60, 100}, black},
                    {{300, 75}, green},
                    {{256, 56}, green},
                    {{254, 54}, blue},
                    {{246, 46}, blue},
                    {{354, 104}, blue},
                    {{244, 75}, black},
                    {{100, 300}, {128, 128, 128}},
                    {{108, 296}, {128, 128, 128}},
                    {{100, 320}, black}});
    // Twice as bright where it lies, as over a darkened screen.
    Ref<Node> scene = Node::create();
    scene->add(ground({60, 80, 100}).get());
    scene->add(rectangle({0, 0, 50, 50}))->setBlend(Blend::Brighten);
    screen.show(scene);
    expect(screen, {{{25, 25}, {120, 160, 200}}, {{75, 25}, {60, 80, 100}}});
}

TEST(RenderTextureTest, ServesAsSpriteAndNineSlice) {
    Director::get().setFrameSize({1600, 960});
    Screen screen(1600, 960);
    Ref<Node> both = Node::create();
    both->add(rectangle({0, 0, 50, 100}, red));
    both->add(rectangle({50, 0, 50, 50}, {0, 255, 0, 128}));
    Ref<RenderTexture> picture = RenderTexture::create({100, 100});
    picture->paint(both);
    both = nullptr;
    EXPECT_EQ(picture->getContentSize(), (Size{100, 100}));
    EXPECT_EQ(picture->getTexture()->pixelWidth(), 200);  // as sharp as the screen

    Ref<Node> scene = Node::create();
    scene->add(ground({100, 100, 100}).get());
    scene->add(picture.get(), {.at = {100, 100}, .opacity = 128});
    scene->add(NineSlice::of(picture->getTexture(), {50, 50, 0, 0}, {300, 200}), {.at = {400, 200}});
    screen.show(scene);
    expect(screen, {{{75, 125}, {178, 50, 50}},
                    {{125, 125}, {100, 100, 100}},
                    {{125, 75}, {75, 139, 75}},
                    {{260, 290}, red},
                    {{298, 110}, red},
                    {{510, 290}, {100, 100, 100}},
                    {{540, 110}, {50, 178, 50}}});

    picture->paint([](Renderer& renderer) { renderer.quad(nullptr, {}, {0, 0, 50, 50}, {}, blue); });
    picture->setOpacity(255);
    screen.show(scene);
    expect(screen, {{{75, 75}, blue}, {{75, 125}, {100, 100, 100}}});
    EXPECT_FALSE(RenderTexture::create({0, 10}));
}

TEST(RenderTextureTest, OutlinesAPicture) {
    Screen screen;
    Ref<RenderTexture> square = RenderTexture::create({40, 40});
    square->paint(rectangle({0, 0, 40, 40}));
    square->setAnchor({0, 0});
    square->setPosition({100, 100});
    Ref<Node> scene = Node::create();
    scene->add(square->createStroke(5, red));
    screen.show(scene);
    expect(screen,
           {{{97, 120}, red}, {{143, 120}, red}, {{120, 97}, red}, {{120, 143}, red}, {{93, 120}, black}});
    EXPECT_EQ(square->getPosition(), (Point{100, 100}));
}

TEST(ProgressTest, ShowsItsPart) {
    using P = ProgressBar;
    struct Case {
        P::Fill fill;
        float percentage;
        const char*
            seen;  // at the upper left, upper right, lower left and lower right, and in the middle's left
    } cases[] = {
        {P::FromLeft, 0, "....."},
        {P::FromLeft, 30, "#.#.."},
        {P::FromLeft, 60, "#.#.#"},
        {P::FromRight, 60, ".#.##"},
        {P::FromBottom, 30, "..##."},
        {P::FromTop, 30, "##..."},
        {P::FromMiddleSideways, 40, "....#"},
        {P::FromMiddleUpAndDown, 40, "....#"},
        {P::Clockwise, 25, ".#..."},
        {P::Clockwise, 50, ".#.#."},
        {P::Clockwise, 80, ".###."},
        {P::CounterClockwise, 25, "#...#"},
        {P::CounterClockwise, 50, "#.#.#"},
        {P::Clockwise, 100, "#####"},
        {P::FromLeft, 150, "#####"},
    };
    Screen screen;
    // The whole is 100 x 100, of which a border of 10 was cut off.
    Frame frame = Frame::whole(Texture::ofPixels(80, 80, std::vector<uint8_t>(80 * 80 * 4, 255)));
    frame.size = {100, 100};
    for (auto& [fill, percentage, seen] : cases) {
        Ref<ProgressBar> bar = ProgressBar::of(frame, fill);
        bar->setPercentage(percentage);
        bar->setPosition({50, 50});
        screen.show(bar);
        std::string shown;
        for (Point at : {Point{20, 80}, Point{80, 80}, Point{20, 20}, Point{80, 20}, Point{48, 51}})
            shown += screen.at(at).r > 128 ? '#' : '.';
        EXPECT_EQ(shown, seen) << fill << " " << percentage;
        EXPECT_COLOR(screen.at({5, 50}), 0, 0, 0);
    }
}

TEST(ProgressTest, CanBeReadWhileItMoves) {
    Scene* scene = Scene::create();
    Director::get().replace(scene);
    Director::get().frame(0);
    ProgressBar* bar = scene->add(ProgressBar::of(Frame::whole(Texture::ofPixels(1, 1, {}))));
    bar->run(progressTo(0.5, 20, 80));
    Director::get().frame(0);
    Director::get().frame(0.25);
    EXPECT_FLOAT_EQ(bar->getPercentage(), 50);
    Director::get().frame(0.3);
    EXPECT_EQ(bar->getPercentage(), 80);
}

}  // namespace
