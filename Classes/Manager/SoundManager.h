#pragma once

#include <string_view>

// The one switchboard for music, effects and vibration: asks the engine only while the player wants to hear
// or feel it. Files lie in "Sounds/".
class SoundManager {
public:
    static SoundManager* getInstance();
    void initialize();  // reads the switches anew

    bool getIsSoundOn() const { return soundOn; }
    void setIsSoundOn(bool on);  // music that plays goes on: who wants silence stops it
    bool getIsVibrationOn() const { return vibrationOn; }
    void setIsVibrationOn(bool on);

    void playBackgroundMusic(std::string_view file, bool loop);
    void stopBackgroundMusic();
    void pauseBackgroundMusic();
    void resumeBackgroundMusic();
    void preloadEffect(std::string_view file);
    void playEffect(std::string_view file);
    void playVibrate(int milliseconds);

private:
    bool soundOn = true;
    bool vibrationOn = true;
};
