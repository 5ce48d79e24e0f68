/*
 * Works the settings window through its buttons and compares what a tap leaves behind in the
 * stored settings, the sounds played, the requests received by the server and the game's own
 * state. The setup opens the window for the world map, and a test may call open() again for
 * another place. The buttons show the present state, so tapping bt_sound_on or bt_push_on switches
 * that thing off.
 */
#include "Classes/Common/Hub/Place.h"
#include "Classes/Common/Popup.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/GameManager.h"
#include "engine/files/settings.h"
#include "engine/scene/scene.h"
#include "engine/sound/sound.h"
#include "server/server.h"
#include "tests/support/game.h"

#include <gmock/gmock.h>

namespace {

using testing::Contains, testing::EndsWith;

class Settings : public GameTest {
protected:
    void SetUp() override {
        // The key has an & in it, which would end the field early in a form-encoded request unless
        // it is escaped.
        start({.pushKey = "a&b", .drawing = false});
        giveDragon(3);
        open(PlaceAtSeeStatus::Worldmap);
    }
    void open(PlaceAtSeeStatus place) {
        // An empty scene takes the old window away, so a repeated open() never leaves two windows
        // to tap.
        Director::get().replace(Scene::of(Layer::create()));
        advance(0.1);
        Screens::openWindow({"SettingPopup", place});
        settle();
    }
};

TEST_F(Settings, SoundComesBackWithTheMusicOfThePlace) {
    using enum PlaceAtSeeStatus;
    for (auto [place, music] : {std::pair{Worldmap, "worldmap.mp3"},
                                {Dungeonmap, "Crystal.mp3"},
                                {UnderCastle, "worldmap.mp3"},
                                {Sea, "the_deep_ending.mp3"},
                                {SkyCastle, "Sky_World_map.mp3"}}) {
        open(place);
        tap("language/bt_sound_on");
        (void)sound::played();
        // The default is the opposite of what is expected, so a setting that was never written
        // fails here.
        EXPECT_FALSE(settings::get("Sound", true));
        tap("language/bt_sound_off");
        EXPECT_THAT(sound::played(), Contains(EndsWith(music)));
        EXPECT_TRUE(settings::get("Sound", false));
    }
}

TEST_F(Settings, TheServerHearsWhetherNoticesAreWanted) {
    bool& pushOn = GameManager::getInstance()->pushOn;
    ASSERT_TRUE(pushOn) << "as the server has said at the start";
    tap("language/bt_push_on");
    see("language/bt_push_off");
    EXPECT_FALSE(pushOn);
    EXPECT_EQ(server::requests("pushSetting.php").back()["turnOn"], "0");
    tap("language/bt_push_off");
    see("language/bt_push_on");
    auto asked = server::requests("pushSetting.php").back();
    EXPECT_EQ(asked["turnOn"], "1");
    EXPECT_EQ(asked["pushKey"], settings::get("PUSH", "none"));

    // A cut reply makes the request fail: after the message is confirmed, both the button and
    // pushOn are back at on.
    server::reply("pushSetting.php", {.cut = true});
    tap("language/bt_push_on");
    tap("OK");
    see("language/bt_push_on");
    EXPECT_TRUE(pushOn);

    // The window closes before the request has failed.
    server::reply("pushSetting.php", {.delay = 1, .cut = true});
    // Windows are children of the running scene's first child, and the newest is the last one.
    auto window = dynamic_cast<Popup*>(Director::get().running()->firstChild()->children().back().get());
    tap("language/bt_push_on");
    // The flag changes at the tap, before the delayed reply, and must be restored although the
    // window is gone by then.
    EXPECT_FALSE(pushOn);
    window->hide();
    see(text("networkError"));
    EXPECT_TRUE(pushOn);
}

TEST_F(Settings, FullScreenStretchesAtOnce) {
    tap("language/bt_screen_on");
    EXPECT_FALSE(Director::get().isStretched());
    EXPECT_FALSE(settings::get("fullScreen", true));
    tap("language/bt_screen_off");
    EXPECT_TRUE(Director::get().isStretched());
}

TEST_F(Settings, LoggingOutIsAskedAndSavesFirst) {
    // Counted against the number at the start, because only the new uploads matter: one for Save,
    // none for the cancelled question, one for logging out.
    auto uploads = [] { return server::requests("upload_data_v4.php").size(); };
    size_t before = uploads();
    tap("Save");
    see("Your game is saved.");
    tap("OK");
    tap("Log out");
    tap("Cancel");
    EXPECT_EQ(uploads(), before + 1);
    tap("Log out");
    tap("OK");
    settle();
    EXPECT_EQ(uploads(), before + 2);
    EXPECT_EQ(GameManager::getInstance()->getUserNo(), 0);
}

}  // namespace
