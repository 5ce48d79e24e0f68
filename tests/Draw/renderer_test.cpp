#include "engine/draw/texture.h"

#include "screen.h"

namespace {

constexpr Color red{255, 0, 0}, green{0, 255, 0}, blue{0, 0, 255};
constexpr Rect everything{0, 0, 800, 480}, wholeTexture{0, 0, 1, 1};

void fill(Renderer& renderer, Rect at, Color color, Blend blend = Blend::Normal) {
    renderer.quad(nullptr, {}, at, {}, color, blend);
}

// Red and green above blue and white.
Texture* fourColors() {
    return Texture::ofPixels(2, 2, {255, 0, 0, 255, 0, 255, 0, 255, 0, 0, 255, 255, 255, 255, 255, 255});
}

void expectFourColors(const Screen& screen, Rect at) {
    auto place = [&](float x, float y) { return screen.at({at.x + at.width * x, at.y + at.height * y}); };
    EXPECT_COLOR(place(0.1f, 0.9f), 255, 0, 0);
    EXPECT_COLOR(place(0.9f, 0.9f), 0, 255, 0);
    EXPECT_COLOR(place(0.1f, 0.1f), 0, 0, 255);
    EXPECT_COLOR(place(0.9f, 0.1f), 255, 255, 255);
}

TEST(RendererTest, Blends) {
    struct Case {
        Blend blend;
        Color color, result;
    } cases[] = {
        {Blend::Normal, {200, 100, 0, 128}, {150, 100, 75}},
        {Blend::Normal, {200, 100, 0, 0}, {100, 100, 150}},
        {Blend::Add, {200, 100, 0, 128}, {200, 150, 150}},
        {Blend::Add, {255, 255, 255, 255}, {255, 255, 255}},
        {Blend::Brighten, {255, 255, 255, 255}, {200, 200, 255}},
        {Blend::Brighten, {255, 0, 128, 128}, {150, 100, 188}},
    };
    Screen screen;
    // As a plain colour, and as a texture that has it.
    for (auto& [how, own, result] : cases) {
        Blend blend = how;
        Color color = own;
        Ref<Texture> texture = Texture::ofPixels(1, 1, {color.r, color.g, color.b, color.a});
        screen.draw([&](Renderer& renderer) {
            fill(renderer, everything, {100, 100, 150});
            fill(renderer, {0, 0, 100, 100}, color, blend);
            renderer.quad(texture, {}, {100, 0, 100, 100}, wholeTexture, white, blend);
        });
        EXPECT_COLOR(screen.at({50, 50}), result.r, result.g, result.b);
        EXPECT_COLOR(screen.at({150, 50}), result.r, result.g, result.b);
    }
}

TEST(RendererTest, PicturesStandUprightAlsoThroughTargets) {
    Screen screen;
    Ref<Texture> picture = fourColors();
    Ref<Texture> target = Texture::target(100, 100), second = Texture::target(50, 50);
    // The first drawing goes into the textures before there is a frame.
    auto intoTargets = [&](Renderer& renderer) {
        renderer.pushTarget(*target, {200, 200});
        renderer.pushTarget(*second, {10, 10});
        renderer.quad(picture, {}, {0, 0, 10, 10}, wholeTexture, white);
        renderer.popTarget();
        renderer.quad(second, {}, {100, 100, 100, 100}, wholeTexture, white);
        renderer.popTarget();
    };
    intoTargets(Renderer::get());
    for (int i = 0; i < 2; ++i) {
        screen.draw([&](Renderer& renderer) {
            fill(renderer, everything, {10, 20, 30});
            renderer.quad(target, {}, {0, 0, 200, 200}, wholeTexture, white);
            renderer.quad(picture, {}, {300, 300, 100, 100}, wholeTexture, white);
            intoTargets(renderer);
        });
        expectFourColors(screen, {100, 100, 100, 100});
        expectFourColors(screen, {300, 300, 100, 100});
        EXPECT_COLOR(screen.at({50, 50}), 10, 20, 30);
    }
}

// What was drawn with a target's old content keeps it.
TEST(RendererTest, TargetCanBeUsedTwiceInAFrame) {
    Screen screen;
    Ref<Texture> target = Texture::target(10, 10);
    screen.draw([&](Renderer& renderer) {
        for (float x : {0.0f, 100.0f}) {
            renderer.pushTarget(*target, {10, 10});
            fill(renderer, {0, 0, 10, 10}, x == 0 ? red : green);
            renderer.popTarget();
            renderer.quad(target, {}, {x, 0, 100, 100}, wholeTexture, white);
        }
    });
    EXPECT_COLOR(screen.at({50, 50}), 255, 0, 0);
    EXPECT_COLOR(screen.at({150, 50}), 0, 255, 0);
}

TEST(RendererTest, ClipsNestAndFitLetterBoxes) {
    Screen screen(1000, 500);
    screen.setViewport({100, 10, 800, 480});
    auto drawing = [](Renderer& renderer) {
        fill(renderer, {-500, -500, 2000, 2000}, {50, 50, 50});
        renderer.pushClip({10, 20, 100, 50});
        renderer.pushClip({50, 0, 500, 40});
        fill(renderer, everything, red);
        renderer.popClip();
        fill(renderer, {0, 60, 800, 5}, green);
        renderer.popClip();
        fill(renderer, {0, 100, 800, 5}, blue);
    };
    auto expect = [&] {
        struct Case {
            float x, y;
            Color color;
        } cases[] = {{50.5f, 20.5f, red},        {109.5f, 39.5f, red},      {49.5f, 30, {50, 50, 50}},
                     {110.5f, 30, {50, 50, 50}}, {60, 19.5f, {50, 50, 50}}, {60, 40.5f, {50, 50, 50}},
                     {10.5f, 62, green},         {9.5f, 62, {50, 50, 50}},  {300, 102, blue}};
        for (auto& [x, y, color] : cases) {
            SCOPED_TRACE(testing::Message() << x << ", " << y);
            EXPECT_COLOR(screen.at({x, y}), color.r, color.g, color.b);
        }
        EXPECT_COLOR(screen.pixel(99, 250), 0, 0, 0);  // the borders stay black
        EXPECT_COLOR(screen.pixel(500, 5), 0, 0, 0);
    };
    screen.draw(drawing);
    expect();

    Ref<Texture> target = Texture::target(800, 480);
    screen.draw([&](Renderer& renderer) {
        renderer.pushClip({0, 0, 1, 1});  // of the screen: not meant for the texture
        renderer.pushTarget(*target, Screen::design);
        drawing(renderer);
        renderer.popTarget();
        renderer.popClip();
        renderer.quad(target, {}, everything, wholeTexture, white);
    });
    expect();
}

// A row of ten fields shows which of them the masks let through.
std::string fieldsSeen(Screen& screen, const std::function<void(Renderer&)>& drawing) {
    screen.draw(drawing);
    std::string seen;
    for (float x = 5; x < 100; x += 10) seen += screen.at({x, 5}).r > 128 ? '#' : '.';
    return seen;
}

TEST(RendererTest, MasksNestInvertAndHeedTheThreshold) {
    auto fields = [](Renderer& renderer, int from, int to, Color color = white) {
        fill(renderer, {static_cast<float>(from) * 10, 0, static_cast<float>(to - from) * 10, 10}, color);
    };
    auto masked = [&](Renderer& renderer, bool inverted, float threshold, auto shape, auto content) {
        renderer.beginMask(inverted, threshold);
        shape();
        renderer.useMask();
        content();
        renderer.endMask();
    };
    Screen screen;
    auto shown = [&](auto drawing, bool throughTarget) {
        return fieldsSeen(screen, [&](Renderer& renderer) {
            if (!throughTarget) return drawing(renderer);
            Ref<Texture> target = Texture::target(800, 480);
            renderer.pushTarget(*target, Screen::design);
            drawing(renderer);
            renderer.popTarget();
            renderer.quad(target, {}, everything, wholeTexture, white);
        });
    };
    for (bool throughTarget : {false, true}) {
        auto all = [&](Renderer& renderer) { return [&] { fields(renderer, 0, 10); }; };
        // Shapes that overlap, one of them transparent.
        EXPECT_EQ("..#####...", shown(
                                    [&](Renderer& r) {
                                        masked(
                                            r, false, 0,
                                            [&] {
                                                fields(r, 2, 5), fields(r, 4, 7, {0, 0, 0, 0});
                                            },
                                            all(r));
                                    },
                                    throughTarget));
        EXPECT_EQ("##.....###", shown(
                                    [&](Renderer& r) {
                                        masked(
                                            r, true, 0, [&] { fields(r, 2, 5), fields(r, 4, 7); }, all(r));
                                    },
                                    throughTarget));
        EXPECT_EQ("..###.....", shown(
                                    [&](Renderer& r) {
                                        masked(
                                            r, false, 0.5f,
                                            [&] {
                                                fields(r, 2, 5), fields(r, 5, 7, {255, 255, 255, 100});
                                            },
                                            all(r));
                                    },
                                    throughTarget));
        // One in the other, each way round, then a second one beside them, and one field without any.
        for (bool outer : {false, true})
            for (bool inner : {false, true}) {
                std::string expected = "........##";
                for (size_t i = 0; i < 8; ++i)
                    if ((i >= 2 && i < 6) != outer && (i >= 4 && i < 7) != inner) expected[i] = '#';
                EXPECT_EQ(expected, shown(
                                        [&](Renderer& r) {
                                            masked(
                                                r, outer, 0, [&] { fields(r, 2, 6); },
                                                [&] {
                                                    masked(
                                                        r, inner, 0, [&] { fields(r, 4, 7); },
                                                        [&] { fields(r, 0, 8); });
                                                });
                                            masked(
                                                r, false, 0, [&] { fields(r, 8, 9); }, all(r));
                                            fields(r, 9, 10);
                                        },
                                        throughTarget))
                    << outer << inner;
            }
    }
}

TEST(RendererTest, EverythingComesBackAfterTheSurfaceWasLost) {
    Screen screen;
    Ref<Texture> picture = fourColors(), target = Texture::target(100, 100);
    Renderer::get().pushTarget(*target, {1, 1});
    Renderer::get().quad(picture, {}, {0, 0, 1, 1}, wholeTexture, white);
    Renderer::get().popTarget();
    for (int i = 0; i < 3; ++i) {
        screen.draw([&](Renderer& renderer) {
            renderer.quad(picture, {}, {0, 0, 100, 100}, wholeTexture, white);
            renderer.quad(target, {}, {200, 0, 100, 100}, wholeTexture, white);
        });
        expectFourColors(screen, {0, 0, 100, 100});
        expectFourColors(screen, {200, 0, 100, 100});
        Texture::keepTargets();
        screen.loseSurface();
    }
}

TEST(RendererTest, ChangedPartOfATextureShows) {
    Screen screen;
    Ref<Texture> page = Texture::ofPixels(8, 8, std::vector<uint8_t>(8 * 8 * 4, 255));
    auto draw = [&] {
        screen.draw([&](Renderer& renderer) {
            renderer.quad(page, {}, {0, 0, 88, 88}, wholeTexture, white);
        });
    };
    const uint8_t redAndHalf[] = {255, 0, 0, 255, 255, 0, 0, 128};
    draw();
    page->update(2, 1, 2, 1, redAndHalf);
    page->update(7, 7, 2, 1, redAndHalf);  // reaches over the edge: not done
    draw();
    EXPECT_COLOR(screen.at({27, 71}), 255, 0, 0);
    EXPECT_COLOR(screen.at({38, 71}), 128, 0, 0);
    EXPECT_COLOR(screen.at({27, 60}), 255, 255, 255);
    EXPECT_COLOR(screen.at({82, 5}), 255, 255, 255);
}

TEST(RendererTest, FewCallsForManyQuads) {
    Screen screen;
    Ref<Texture> picture = fourColors();
    screen.draw([&](Renderer& renderer) {
        fill(renderer, everything, black);
        for (int i = 0; i < 20000; ++i) renderer.quad(picture, {}, {100, 100, 1, 1}, wholeTexture, white);
        renderer.quad(picture, {}, {0, 0, 100, 100}, wholeTexture, white);
    });
    expectFourColors(screen, {0, 0, 100, 100});
    EXPECT_EQ(Renderer::get().lastFrame().quads, 20002);
    EXPECT_EQ(Renderer::get().lastFrame().batches, 3);  // a call has room for 16384
}

}  // namespace
