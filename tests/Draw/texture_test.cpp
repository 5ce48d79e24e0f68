#include "engine/draw/packed.h"
#include "engine/draw/texture.h"
#include "engine/files/files.h"
#include "tests/Draw/screen.h"
#include "tests/support/folder.h"
#include "tests/support/pictures.h"

namespace {

class TextureTest : public testing::Test {
protected:
    void SetUp() override { files::setSearchPaths({folder.path}); }
    void write(const char* name, const std::string& content) {
        ASSERT_TRUE(files::write(folder.path + name, content));
    }

    TestFolder folder;
};

// Red above, half-transparent green below.
std::string sample() {
    return makePng(20, 10, [](int, int y) { return y < 5 ? Color{255, 0, 0} : Color{0, 255, 0, 128}; });
}

TEST_F(TextureTest, ReadsEveryKindOfFile) {
    std::string pixels;
    for (int i = 0; i < 200; ++i)
        pixels += i < 100 ? std::string("\xff\0\0\xff", 4) : std::string("\0\x80\0\x80", 4);
    std::string sheet = packed::pack(20, 10, pixels), secret = sheet;
    packed::encrypt(secret, {1, 2, 3, 4});
    Texture::setKey(1, 2, 3, 4);
    write("plain.png", sample());
    write("sheet.pvr.ccz", sheet);
    write("secret.pvr.ccz", secret);
    write("photo.jpg", makeJpeg(20, 10, {50, 100, 200}));
    Screen screen;
    for (int round = 0; round < 2; ++round) {
        for (const char* name : {"plain.png", "sheet.pvr.ccz", "secret.pvr.ccz", "photo.jpg"}) {
            SCOPED_TRACE(name);
            Ref<Texture> texture = Texture::load(name);
            ASSERT_TRUE(texture);
            EXPECT_EQ(texture->getSize(), (Size{20, 10}));
            EXPECT_EQ(Texture::load(name), texture) << "it is there once";
            for (int drawing = 0; drawing < 2; ++drawing) {
                screen.draw([&](Renderer& renderer) {
                    renderer.quad(texture, {}, {0, 0, 200, 100}, {0, 0, 1, 1}, white);
                });
                bool photo = std::string(name) == "photo.jpg";
                EXPECT_COLOR(screen.at({100, 90}), photo ? Color{50, 100, 200} : Color{255, 0, 0});
                EXPECT_COLOR(screen.at({100, 10}), photo ? Color{50, 100, 200} : Color{0, 128, 0});
                screen.loseSurface();
            }
        }
        endFrameObjects();
    }
}

TEST_F(TextureTest, TheScreenLeavesOutWhatIsStillComing) {
    constexpr int rows = 1100;  // more than come in one frame
    std::string large = makePng(1100, rows, [](int, int y) { return y < 550 ? Color{255, 0, 0} : white; });
    write("ground.png", sample());
    Ref<Texture> ground = Texture::load("ground.png");
    Screen screen;
    Clock::set(-1);  // the device's: others wait
    for (bool isLostMeanwhile : {false, true}) {
        SCOPED_TRACE(isLostMeanwhile);
        const char* name = isLostMeanwhile ? "lost.png" : "large.png";
        write(name, large);
        Ref<Texture> texture = Texture::load(name);
        auto draw = [&] {
            screen.draw([&](Renderer& renderer) {
                renderer.quad(ground, {}, {0, 0, 400, 400}, {0, 0, 1, 1}, white);
                renderer.quad(texture, {}, {0, 0, 200, 100}, {0, 0, 1, 1}, white);
            });
            EXPECT_COLOR(screen.at({300, 390}), 255, 0, 0) << "the ground is always there";
        };
        while (texture->rowsToCome() > (isLostMeanwhile ? rows - 1 : 0)) {
            draw();
            EXPECT_COLOR(screen.at({100, 90}), 0, 128, 0);
        }
        if (isLostMeanwhile) screen.loseSurface();
        draw();
        EXPECT_COLOR(screen.at({100, 90}), 255, 0, 0);
        EXPECT_COLOR(screen.at({100, 10}), 255, 255, 255);
    }
}

TEST_F(TextureTest, DamagedFilesAreSurvived) {
    std::string png = sample(), jpeg = makeJpeg(20, 10, white);
    EXPECT_FALSE(Texture::load("missing.png"));
    EXPECT_FALSE(Texture::load(""));
    Screen screen;
    for (const std::string& whole : {png, jpeg}) {
        int readable = 0;
        for (size_t length = 0; length < whole.size(); length += 7) {
            std::string name = std::to_string(length) + (whole == png ? "p" : "j");
            write(name.c_str(), whole.substr(0, length));
            Ref<Texture> texture = Texture::load(name);
            if (!texture) continue;
            ++readable;
            EXPECT_EQ(texture->getSize(), (Size{20, 10}));
            screen.draw([&](Renderer& renderer) {
                renderer.quad(texture, {}, {0, 0, 200, 100}, {0, 0, 1, 1}, white);
            });
        }
        EXPECT_GT(readable, 0);
    }
    // The file goes between the first look at it and the first drawing after a lost surface.
    write("gone.png", png);
    Ref<Texture> gone = Texture::load("gone.png");
    for (int i = 0; i < 2; ++i) {
        screen.draw([&](Renderer& renderer) {
            renderer.quad(gone, {}, {0, 0, 200, 100}, {0, 0, 1, 1}, white);
        });
        EXPECT_COLOR(screen.at({100, 90}), i == 0 ? Color{255, 0, 0} : black);
        files::remove(folder.path + "gone.png");
        screen.loseSurface();
    }
}

}  // namespace
