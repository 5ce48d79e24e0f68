#pragma once

#include <string>
#include <string_view>
#include <vector>

// Music and sound effects, by their files ("Sounds/click.mp3"). Nothing here makes a frame wait: what is not
// decoded yet is heard as soon as it is. Where there is no sound, all of it does nothing.
namespace sound {

// --- music: one piece at a time, the one that was asked for last
void playMusic(std::string_view file, bool loop);  // goes on if it is playing already
void stopMusic();
void pauseMusic();  // also a piece that is still being decoded
void resumeMusic();
void setMusicVolume(float part);  // 0 to 1

// --- effects: kept once decoded, a few at a time
void preload(std::string_view file);
void play(std::string_view file);
void stopEffects();
void setEffectVolume(float part);

// --- everything, while the app is not on the screen
void pause();
void resume();

// --- for tests
std::vector<std::string> played();  // music and effects asked for since the last look, sound or no sound
std::string music();                // the piece that is under way, paused or not

}  // namespace sound
