#include "engine/draw/label.h"
#include "engine/files/files.h"
#include "tests/Draw/screen.h"
#include "tests/support/folder.h"
#include "tests/support/pictures.h"

namespace {

constexpr Color red{255, 0, 0}, green{0, 255, 0};

// "1" is red and 10 wide, "2" green and 20 wide, both 30 high; "12" stand 3 closer.
constexpr const char* fontFile =
    "info face=\"two digits\" size=40\r\n"
    "common lineHeight=40 base=34 scaleW=32 scaleH=32 pages=1\r\n"
    "page id=0 file=\"two digits.png\"\r\n"
    "chars count=3\r\n"
    "char id=32   x=0  y=0 width=0  height=0  xoffset=0 yoffset=0 xadvance=8 page=0 chnl=15\r\n"
    "char id=49   x=0  y=0 width=10 height=30 xoffset=1 yoffset=5 xadvance=12 page=0 chnl=15\r\n"
    "char id=50   x=10 y=0 width=20 height=30 xoffset=0 yoffset=5 xadvance=20 page=0 chnl=15\r\n"
    "kernings count=1\r\n"
    "kerning first=49 second=50 amount=-3\r\n";

class PictureLabelTest : public testing::Test {
protected:
    void SetUp() override {
        files::setSearchPaths({folder.path});
        files::makeFolder(folder.path + "fonts");
        files::write(folder.path + "fonts/digits.fnt", fontFile);
        files::write(folder.path + "fonts/two digits.png",
                     makePng(32, 32, [](int x, int) { return x < 10 ? red : green; }));
    }

    TestFolder folder;
};

TEST_F(PictureLabelTest, KnowsItsSize) {
    struct Case {
        const char* text;
        float wrapWidth;
        Size size;
    } cases[] = {
        {"", 0, {0, 0}},
        {"1", 0, {12, 40}},
        {"12", 0, {29, 40}},
        {"21", 0, {32, 40}},
        {"1a\xff"
         "2",
         0,
         {29, 40}},  // what the font lacks takes no room
        {"1\n22", 0, {40, 80}},
        {"22 1", 50, {40, 80}},
        {"2222", 50, {80, 40}},  // a number stays whole
    };
    for (auto& [text, wrapWidth, size] : cases)
        EXPECT_EQ(PictureLabel::create(text, "fonts/digits.fnt", wrapWidth)->getContentSize(), size) << text;
}

TEST_F(PictureLabelTest, ShowsItsLinesAligned) {
    Screen screen;
    struct Case {
        Align align;
        float left;  // of the "1" above the "22"
    } cases[] = {{Align::Left, 1}, {Align::Center, 15}, {Align::Right, 29}};
    for (auto [align, left] : cases) {
        Ref<PictureLabel> label = PictureLabel::create("2", "fonts/digits.fnt", 0, align);
        label->setText("1\n22");
        label->setAnchor({0, 0});
        label->setPosition({100, 100});
        screen.show(label);
        EXPECT_COLOR(screen.at({100 + left + 1, 174}), 255, 0, 0);
        EXPECT_COLOR(screen.at({100 + left + 9, 146}), 255, 0, 0);
        EXPECT_COLOR(screen.at({100 + left - 2, 160}), 0, 0, 0);
        EXPECT_COLOR(screen.at({100 + left + 12, 160}), 0, 0, 0);
        EXPECT_COLOR(screen.at({100 + left + 5, 177}), 0, 0, 0);
        EXPECT_COLOR(screen.at({101, 106}), 0, 255, 0);
        EXPECT_COLOR(screen.at({139, 134}), 0, 255, 0);
    }
}

TEST_F(PictureLabelTest, SurvivesMissingAndDamagedFonts) {
    files::write(folder.path + "fonts/odd.fnt",
                 "common lineHeight=x\nchar id= page=9\nchar\n\n=\"\nkerning first=-1");
    std::string bare = fontFile;
    files::write(folder.path + "fonts/bare.fnt", bare.replace(bare.find("two digits.png"), 3, "no"));
    Screen screen;
    for (const char* font : {"fonts/none.fnt", "fonts/odd.fnt", "fonts/bare.fnt"}) {
        Ref<PictureLabel> label = PictureLabel::create("12", font);
        ASSERT_TRUE(label) << font;
        label->setText("21");
        screen.show(label);
    }
}

}  // namespace
