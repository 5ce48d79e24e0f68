#include "engine/sound/sound.h"

#include "engine/base/post.h"
#include "engine/files/files.h"
#include "tests/support/folder.h"

#include <chrono>
#include <cstdlib>
#include <fstream>
#include <gmock/gmock.h>
#include <thread>

namespace {

using testing::ElementsAre;

// Sounds of one level each, and a device that writes down what is heard: so the levels tell what it was.
class Sound : public testing::Test {
protected:
    static constexpr int rate = 44100;

    void SetUp() override {
        files::setPackage(folder.path);
        useDevice("disk");
    }
    void useDevice(const char* driver) {
        setenv("SDL_AUDIODRIVER", driver, 1);
        setenv("SDL_DISKAUDIOFILE", record().c_str(), 1);
    }
    std::string record() const { return folder.path + "heard"; }

    // A sound file of a steady level.
    void put(const std::string& name, double seconds, int16_t level) {
        std::string samples;
        for (int i = 0; i < static_cast<int>(seconds * rate) * 2; ++i) append(samples, level, 2);
        std::string header = "WAVEfmt ";
        for (auto [value, size] :
             {std::pair{16, 4}, {1, 2}, {2, 2}, {rate, 4}, {rate * 4, 4}, {4, 2}, {16, 2}})
            append(header, value, size);
        header += "data";
        append(header, static_cast<int>(samples.size()), 4);
        std::string file = "RIFF";
        append(file, static_cast<int>(header.size() + samples.size()), 4);
        ASSERT_TRUE(files::write(folder.path + name, file + header + samples));
    }
    static void append(std::string& to, int value, int bytes) {
        for (int i = 0; i < bytes; ++i) to += static_cast<char>(value >> (8 * i) & 0xFF);
    }

    void frames(double seconds) {
        for (double passed = 0; passed < seconds; passed += 0.01) {
            runPosted();
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        }
    }
    // The levels that lasted, each longer than a step of a fade, without the silence before the first.
    std::vector<int> heard() const {
        std::ifstream file(record(), std::ios::binary);
        std::vector<int> levels;
        int last = 0, length = 0;
        for (int16_t stereo[2]; file.read(reinterpret_cast<char*>(stereo), sizeof stereo);) {
            length = stereo[0] == last ? length + 1 : 1;
            last = stereo[0];
            if (length == 2000 && (last != 0 || !levels.empty())) levels.push_back(last);
        }
        return levels;
    }
    static void decodeAll() {
        while (Errand::count() > 0) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    std::vector<int> hears(std::vector<int> expected) {
        for (int tries = 0; heard() != expected && tries < 100; ++tries) frames(0.05);
        return heard();
    }

    TestFolder folder;
};

TEST_F(Sound, MusicLoopsWithoutAGapAndStops) {
    put("music.wav", 0.02, 8000);
    sound::playMusic("music.wav", true);
    EXPECT_THAT(hears({8000}), ElementsAre(8000));
    frames(0.5);
    EXPECT_THAT(heard(), ElementsAre(8000));
    EXPECT_EQ(sound::music(), "music.wav");
    sound::setMusicVolume(0.25f);
    EXPECT_THAT(hears({8000, 2000}), ElementsAre(8000, 2000));
    sound::stopMusic();
    EXPECT_EQ(sound::music(), "");
    EXPECT_THAT(hears({8000, 2000, 0}), ElementsAre(8000, 2000, 0));
}

TEST_F(Sound, OnlyTheLastRequestedMusicIsHeardHoweverLateTheOthersCome) {
    put("first.wav", 1, 8000);
    put("second.wav", 1, 4000);
    sound::playMusic("first.wav", true);
    decodeAll();  // but it isn't handed over yet
    sound::playMusic("second.wav", true);
    EXPECT_THAT(hears({4000}), ElementsAre(4000));

    sound::playMusic("first.wav", true);
    decodeAll();
    sound::stopMusic();
    frames(0.3);
    EXPECT_EQ(sound::music(), "");
    EXPECT_THAT(hears({4000, 0}), ElementsAre(4000, 0));
}

TEST_F(Sound, MusicThatIsPlayingGoesOnAndComesBackAtOnce) {
    put("map.wav", 1.5, 8000);
    put("fight.wav", 1.5, 4000);
    for (int i = 0; i < 2; ++i) sound::playMusic("map.wav", false);  // also while it is on its way
    EXPECT_THAT(hears({8000}), ElementsAre(8000));
    sound::playMusic("map.wav", false);
    EXPECT_THAT(hears({8000, 0}), ElementsAre(8000, 0)) << "it began anew";
    sound::playMusic("fight.wav", true);
    EXPECT_THAT(hears({8000, 0, 4000}), ElementsAre(8000, 0, 4000));
    sound::playMusic("map.wav", true);
    EXPECT_EQ(sound::music(), "map.wav") << "it is still decoded";
    EXPECT_THAT(hears({8000, 0, 4000, 8000}), ElementsAre(8000, 0, 4000, 8000));
}

TEST_F(Sound, PausedMusicWaitsEvenWhenItComesLater) {
    put("music.wav", 0.3, 8000);
    sound::playMusic("music.wav", false);
    sound::pauseMusic();
    frames(0.8);
    EXPECT_EQ(sound::music(), "music.wav");
    sound::pause();
    sound::resumeMusic();
    frames(0.3);
    EXPECT_THAT(heard(), ElementsAre());
    sound::resume();
    EXPECT_THAT(hears({8000, 0}), ElementsAre(8000, 0));
    EXPECT_EQ(sound::music(), "");
}

TEST_F(Sound, EffectsAreHeardOverEachOtherButNotWhilePaused) {
    put("long.wav", 30, 1000);
    put("low.wav", 0.2, 300);
    put("paused.wav", 0.2, 50);
    sound::preload("long.wav");
    frames(0.1);
    sound::play("long.wav");
    EXPECT_THAT(hears({1000}), ElementsAre(1000));
    sound::play("low.wav");  // not decoded yet
    EXPECT_THAT(hears({1000, 1300, 1000}), ElementsAre(1000, 1300, 1000));
    sound::pause();
    sound::play("paused.wav");
    frames(0.3);
    sound::resume();
    EXPECT_THAT(hears({1000, 1300, 1000, 0, 1000}), ElementsAre(1000, 1300, 1000, 0, 1000));
    sound::stopEffects();
    EXPECT_THAT(hears({1000, 1300, 1000, 0, 1000, 0}), ElementsAre(1000, 1300, 1000, 0, 1000, 0));
}

TEST_F(Sound, EffectsDontPileUp) {
    for (int i = 1; i <= 8; ++i) {
        std::string name = std::to_string(i) + ".wav";
        put(name, 30, 1000);
        sound::preload(name);
    }
    decodeAll();
    frames(0.01);
    for (int i = 0; i < 3; ++i) sound::play("1.wav");
    EXPECT_THAT(hears({1000}), ElementsAre(1000));
    for (int i = 2; i <= 8; ++i) sound::play(std::to_string(i) + ".wav");
    EXPECT_THAT(hears({1000, 5000}), ElementsAre(1000, 5000));
}

TEST_F(Sound, BadFilesAreSilent) {
    ASSERT_TRUE(files::write(folder.path + "bad.mp3", "no sound at all"));
    for (auto name : {"bad.mp3", "none.mp3", ""}) {
        sound::playMusic(name, true);
        sound::play(name);
        sound::play(name);
        frames(0.1);
    }
    EXPECT_EQ(sound::music(), "");
    put("none.mp3", 0.5, 700);  // came with a download
    sound::play("none.mp3");
    EXPECT_THAT(hears({700, 0}), ElementsAre(700, 0));
}

TEST_F(Sound, WithoutADeviceEverythingElseGoesOn) {
    useDevice("no such device");
    put("music.wav", 1, 8000);
    sound::preload("music.wav");
    sound::playMusic("music.wav", true);
    sound::play("click.mp3");
    sound::pauseMusic();
    sound::resumeMusic();
    sound::pause();
    sound::resume();
    frames(0.05);
    EXPECT_EQ(sound::music(), "");
    sound::stopMusic();
    sound::stopEffects();
    EXPECT_THAT(sound::played(), ElementsAre("music.wav", "click.mp3"));
    EXPECT_THAT(sound::played(), ElementsAre());
}

}  // namespace
