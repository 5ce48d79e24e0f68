#include "desktop/phone.h"
#include "engine/draw/label.h"
#include "engine/draw/particles.h"
#include "engine/draw/skeleton.h"
#include "engine/draw/texture.h"
#include "tests/support/folder.h"

#include <gtest/gtest.h>

#include <filesystem>

// The painter writes the files and the engine reads them: each must understand all of the other's.
TEST(PaintedSet, CanBeReadByTheEngine) {
    TestFolder player;
    ASSERT_TRUE(phone::start({.folder = player.path, .drawing = false}));
    std::filesystem::path pictures = std::filesystem::path(PAINTED) / "Images";
    int sheetCount = 0, figureCount = 0;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(pictures)) {
        std::string name = entry.path().lexically_relative(pictures), kind = entry.path().extension();
        SCOPED_TRACE(name);
        if (kind == ".json") {
            std::string stem = name.substr(0, name.size() - kind.size());
            Skeleton* figure = Skeleton::create(name, stem + ".atlas");
            ASSERT_TRUE(figure);
            EXPECT_GT(figure->getBounds().width, 1);
            EXPECT_FALSE(figure->animations().empty());
            ++figureCount;
        } else if (kind == ".plist" && name.starts_with("Particle/")) {
            EXPECT_TRUE(Particles::create(name));
        } else if (kind == ".plist" && !name.starts_with("language/")) {
            ASSERT_TRUE(sheets::load(name));
            ASSERT_FALSE(sheets::names(name).empty());
            const Frame* frame = sheets::find(sheets::names(name).front());
            ASSERT_TRUE(frame);
            EXPECT_GT(frame->texture->pixelWidth(), 1);
            ++sheetCount;
        }
    }
    EXPECT_GT(sheetCount, 3);
    EXPECT_GT(figureCount, 2);
    for (const auto& entry : std::filesystem::directory_iterator(std::filesystem::path(PAINTED) / "fonts")) {
        if (entry.path().extension() != ".fnt") continue;
        std::string name = "fonts/" + entry.path().filename().string();
        EXPECT_GT(PictureLabel::create("0123456789", name)->getContentSize().width, 50) << name;
    }
}
