#include "Classes/Intro/PrologueScene.h"

#include "Classes/Manager/Market.h"
#include "desktop/machine.h"
#include "engine/draw/sprite.h"
#include "tests/support/game.h"

namespace {

class Prologue : public GameTest {
protected:
    void SetUp() override { start({.drawing = false}); }
};

TEST_F(Prologue, SpeaksTheLanguageOfTheEditionOrTheDevice) {
    const struct {
        const char *market, *language, *set;
    } cases[] = {
        {"INDONESIA", "en", "ind"}, {"INDONESIA", "pl", "ind"}, {"POLAND", "en", "pol"},
        {"TSTORE", "pl", "pol"},    {"TAIWAN", "pl", "pol"},    {"HONGKONG", "en", "tw"},
        {"MARKET", "zh", "ch"},     {"TSTORE", "en", "en"},     {"AMAZON", "ja", "jp"},
        {"TSTORE", "ko", "kr"},     {"MARKET", "de", "en"},
    };
    for (auto& [market, language, set] : cases) {
        ASSERT_TRUE(startMachine({.folder = folder.path, .language = language}));
        Market::set(market);
        auto& texts = PrologueScene::create()->children().front()->children();
        ASSERT_EQ(texts.size(), 4u);
        for (int i = 0; i < 4; ++i) {
            auto expected =
                Sprite::file("prologue_text_" + std::string(set) + std::to_string(i + 1) + ".png");
            ASSERT_TRUE(expected && expected->getTexture());
            EXPECT_EQ(dynamic_cast<Sprite*>(texts[static_cast<size_t>(i)].get())->getTexture(),
                      expected->getTexture())
                << market << " " << language << " " << i;
        }
    }
}

TEST_F(Prologue, GoesOnOnce) {
    for (bool skipped : {false, true}) {
        Scene* scene = PrologueScene::createScene();
        Ref<PrologueScene> prologue = dynamic_cast<PrologueScene*>(scene->firstChild());
        Director::get().replace(scene);
        advance(26.8);
        EXPECT_EQ(Director::get().running(), scene);
        if (skipped) tap("intro/skip");
        else advance(0.4);
        Ref<Scene> next = Director::get().running();
        EXPECT_NE(next, scene);
        advance(0.5);  // it is still seen as it fades away
        prologue->skip();
        EXPECT_EQ(Director::get().running(), next);
        advance(2);
    }
}

}  // namespace
