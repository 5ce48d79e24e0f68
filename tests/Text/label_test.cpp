#include "engine/base/marked_color.h"
#include "engine/draw/label.h"

#include "engine/files/files.h"
#include "tests/Draw/screen.h"
#include "tests/support/folder.h"

#include <random>

namespace {

constexpr const char* texts[] = {"Hatch the egg!", "Zażółć gęślą jaźń", "용이 알을 품어요",
                                 "龍の「卵」を温める", "12,450 ★ 🐉"};

float widthOf(std::string_view text, const TextStyle& style = {}) {
    return Label::measure(text, style).width;
}

// --- sizes, without a screen ------------------------------------------------------------------------------

TEST(LabelTest, ABoxOfTheMeasuredSizeHoldsTheText) {
    for (const char* text : texts)
        for (float size : {10.0f, 15.0f, 22.0f, 40.0f})
            for (bool bold : {false, true}) {
                SCOPED_TRACE(testing::Message() << text << " " << size << (bold ? " bold" : ""));
                TextStyle style{.size = size, .bold = bold};
                Size free = Label::measure(text, style);
                EXPECT_GT(free.width, size);
                EXPECT_GE(free.height, size);
                EXPECT_LE(free.height, size * 1.4f);
                EXPECT_EQ(Label::create(text, style)->getContentSize(), free);

                style.box.width = free.width;
                EXPECT_EQ(Label::measure(text, style), free);
                style.box.width = free.width - 1;
                EXPECT_EQ(Label::measure(text, style), (Size{free.width - 1, free.height * 2}));
                style.box.height = 77;
                EXPECT_EQ(Label::measure(text, style), (Size{free.width - 1, 77}));
            }
}

TEST(LabelTest, KnowsItsSizeAfterEachChange) {
    Ref<Label> label = Label::create("", {.size = 20});
    EXPECT_EQ(label->getContentSize(), (Size{0, 0}));
    label->setText("one\ntwo");
    EXPECT_EQ(label->getContentSize(), Label::measure("one\ntwo", {.size = 20}));
    EXPECT_EQ(label->height(), 2 * Label::measure("one", {.size = 20}).height);
    label->setStyle({.size = 30, .bold = true});
    EXPECT_EQ(label->getContentSize(), Label::measure("one\ntwo", {.size = 30, .bold = true}));
}

TEST(LabelTest, SpacesLettersWell) {
    TextStyle large{.size = 200};
    EXPECT_LT(widthOf("AVAVAV", large), 0.95f * 3 * (widthOf("A", large) + widthOf("V", large)));
    EXPECT_EQ(widthOf("11111"), widthOf("80808"));  // a number keeps its width while it counts
}

TEST(LabelTest, SurvivesBrokenText) {
    std::string korean = "용이 알을";
    // While a text is typed out or cut by bytes, half a character takes no room.
    EXPECT_EQ(widthOf(korean.substr(0, 5)), widthOf("용"));
    EXPECT_EQ(widthOf(korean.substr(0, 4) + "..."), widthOf("용..."));
    EXPECT_EQ(widthOf("a\xff\xc0\x01 b"), widthOf("a b"));
    std::mt19937 random(7);
    for (int i = 0; i < 300; ++i) {
        std::string bytes(random() % 40, '\0');
        for (char& byte : bytes) byte = static_cast<char>(random());
        Label::create(bytes, {.box = {static_cast<float>(random() % 60), static_cast<float>(random() % 30)}});
    }
}

TEST(LabelTest, SurvivesADamagedFont) {
    TestFolder folder;
    files::setSearchPaths({folder.path});
    files::makeFolder(folder.path + "fonts");
    files::write(folder.path + "fonts/regular.otf", "this is no font");
    EXPECT_GT(widthOf("dragon"), 40);
}

// --- on the screen ----------------------------------------------------------------------------------------

constexpr Color paper{255, 243, 220}, ink{40, 30, 60}, edge{200, 0, 0};

// Where there is anything but paper, in design units.
struct Ink {
    float left = 800, bottom = 480, right = 0, top = 0;
};

class LabelPictureTest : public testing::TestWithParam<std::pair<int, int>> {
protected:
    Ink show(Node* node) {
        screen.draw([&](Renderer& renderer) {
            renderer.quad(nullptr, {}, {0, 0, 800, 480}, {}, paper);
            node->visit(renderer, {}, {});
        });
        Ink found;
        float unitX = 800.0f / static_cast<float>(screen.width),
              unitY = 480.0f / static_cast<float>(screen.height);
        for (int y = 0; y < screen.height; ++y)
            for (int x = 0; x < screen.width; ++x) {
                if (isNear(screen.pixel(x, y), paper, 8)) continue;
                float left = static_cast<float>(x) * unitX, top = 480 - static_cast<float>(y) * unitY;
                found = {std::min(found.left, left), std::min(found.bottom, top - unitY),
                         std::max(found.right, left + unitX), std::max(found.top, top)};
            }
        return found;
    }

    Screen screen{GetParam().first, GetParam().second};
};
// As designed, and a phone that stretches the design.
INSTANTIATE_TEST_SUITE_P(Screens, LabelPictureTest,
                         testing::Values(std::pair{800, 480}, std::pair{1600, 900}));

TEST_P(LabelPictureTest, StandsWhereItsBoxSays) {
    for (const char* text : texts)
        for (auto [across, up] : {std::pair{0, 1}, {1, 2}, {2, 0}}) {
            SCOPED_TRACE(testing::Message() << text << " " << across << up);
            TextStyle style{.size = 24, .color = ink, .box = {400, 200}};
            style.align = static_cast<Align>(across);
            style.vertical = static_cast<VerticalAlign>(up);
            Ref<Label> label = Label::create(text, style);
            label->setPosition({400, 240});
            Ink found = show(label);
            Size free = Label::measure(text, {.size = 24});
            float spareX = static_cast<float>(across) / 2 * (400 - free.width);
            float spareY = static_cast<float>(up) / 2 * (200 - free.height);
            EXPECT_NEAR(found.left, 200 + spareX, 5);
            EXPECT_NEAR(found.right, 200 + spareX + free.width, 5);
            EXPECT_NEAR((found.top + found.bottom) / 2, 340 - spareY - free.height / 2, 4);
            EXPECT_GT(found.top - found.bottom, 15);
            EXPECT_LE(found.top - found.bottom, free.height);
        }
}

TEST_P(LabelPictureTest, NothingLeavesATightBox) {
    for (int up : {0, 1, 2}) {
        TextStyle style{.size = 20, .color = ink, .box = {150, 60}};
        style.vertical = static_cast<VerticalAlign>(up);
        Ref<Label> label =
            Label::create("Three eggs are warm. When they hatch, new dragons join you.", style);
        label->setPosition({400, 240});
        Ink found = show(label);
        EXPECT_GE(found.left, 324);
        EXPECT_LE(found.right, 476);
        EXPECT_GE(found.bottom, 209);
        EXPECT_LE(found.top, 271);
        EXPECT_GT(found.top - found.bottom, 35);
    }
}

TEST_P(LabelPictureTest, AnOutlineGoesAllAround) {
    for (const char* text : {"Sell Ąg", "판매", "龍の卵"}) {
        SCOPED_TRACE(text);
        Ref<Label> label =
            Label::create(text, {.size = 30, .bold = true, .color = ink, .outline = 2, .outlineColor = edge});
        label->setPosition({400, 240});
        show(label);
        int letters = 0;
        for (int y = 1; y < screen.height - 1; ++y)
            for (int x = 1; x < screen.width - 1; ++x) {
                if (!isNear(screen.pixel(x, y), ink)) continue;
                ++letters;
                for (auto [across, down] : {std::pair{1, 0}, {-1, 0}, {0, 1}, {0, -1}})
                    EXPECT_FALSE(isNear(screen.pixel(x + across, y + down), paper)) << x << ", " << y;
            }
        EXPECT_GT(letters, 200);
    }
}

TEST_P(LabelPictureTest, MarksColorWhatStandsBetweenThem) {
    TextStyle style{.size = 30, .bold = true, .color = ink};
    const char* marked = "Pay &lt;red&gt;500&lt;/red&gt;";
    EXPECT_EQ(Label::measure(marked, style), Label::measure("Pay 500", style));
    EXPECT_GT(widthOf("&lt;b&gt;"), widthOf("lt;bgt;")) << "no colour";
    Ref<Label> label = Label::create(marked, style);
    label->setPosition({400, 240});
    show(label);
    int lastInk = 0, firstRed = screen.width;
    for (int y = 0; y < screen.height; ++y)
        for (int x = 0; x < screen.width; ++x) {
            if (isNear(screen.pixel(x, y), ink)) lastInk = std::max(lastInk, x);
            if (isNear(screen.pixel(x, y), *markedColor("red"))) firstRed = std::min(firstRed, x);
        }
    EXPECT_GT(lastInk, 0);
    EXPECT_LT(lastInk, firstRed);
    EXPECT_LT(firstRed, screen.width);
}

TEST_P(LabelPictureTest, BoldIsHeavierInEachScript) {
    for (const char* text : texts) {
        long weight[2] = {};
        for (bool bold : {false, true}) {
            Ref<Label> label = Label::create(text, {.size = 22, .bold = bold, .color = black});
            label->setPosition({400, 240});
            show(label);
            for (size_t i = 0; i < screen.picture.size(); i += 4) weight[bold] += paper.r - screen.picture[i];
        }
        EXPECT_GT(weight[1], weight[0] * 5 / 4) << text;
    }
}

TEST_P(LabelPictureTest, RestsOnWholePixelsAndMovesBetweenThem) {
    Ref<Label> label = Label::create("Level 12", {.size = 15, .color = ink});
    label->setPosition({400, 240});
    show(label);
    auto sharp = screen.picture;
    label->setPosition({400.2f, 240.1f});
    show(label);
    EXPECT_NE(screen.picture, sharp);
    show(label);
    EXPECT_EQ(screen.picture, sharp);
}

TEST_P(LabelPictureTest, ComesBackWithANewSurface) {
    Ref<Node> page = Node::create();
    for (int i = 0; i < 5; ++i)
        page->add(Label::create(texts[i], {.size = 20, .color = ink, .outline = 1}),
                  {.at = {400, 50.0f + 60 * static_cast<float>(i)}});
    show(page);
    auto before = screen.picture;
    screen.loseSurface();
    show(page);
    EXPECT_EQ(screen.picture, before);
}

TEST_P(LabelPictureTest, ManyLabelsAreDrawnInOneGo) {
    // More different letters than fit one page of letters.
    Ref<Node> page = Node::create();
    auto fill = [&](char32_t first) {
        page->removeChildren();
        for (char32_t i = 0; i < 40; ++i) {
            std::string text;
            for (char32_t k = 0; k < 30; ++k) {
                char32_t c = first + i * 30 + k;
                for (char32_t byte : {0xE0 | c >> 12, 0x80 | (c >> 6 & 0x3F), 0x80 | (c & 0x3F)})
                    text += static_cast<char>(byte);
            }
            page->add(Label::create(text, {.size = 24, .color = ink}),
                      {.at = {400, 6 + 12 * static_cast<float>(i)}});
        }
    };
    for (char32_t first : {0x4E00, 0x5E00, 0x6E00, 0x7E00}) {
        fill(first);
        show(page);
        auto built = screen.picture;
        show(page);
        EXPECT_EQ(screen.picture, built);  // also when the page ran full half-way
        EXPECT_LE(Renderer::get().lastFrame().batches, 3) << "the ground, and letters on two pages at most";
    }
}

}  // namespace
