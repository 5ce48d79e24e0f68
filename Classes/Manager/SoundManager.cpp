#include "Classes/Manager/SoundManager.h"

#include "engine/files/settings.h"
#include "engine/java/device.h"
#include "engine/sound/sound.h"

SoundManager* SoundManager::getInstance() {
    static SoundManager* instance = nullptr;
    if (!instance) {
        instance = new SoundManager;
        instance->initialize();
    }
    return instance;
}

void SoundManager::initialize() {
    soundOn = settings::get("Sound", true);
    vibrationOn = settings::get("Vibration", true);
}

void SoundManager::setIsSoundOn(bool on) {
    settings::set("Sound", on);
    settings::flush();
    soundOn = on;
}

void SoundManager::setIsVibrationOn(bool on) {
    settings::set("Vibration", on);
    settings::flush();
    vibrationOn = on;
}

static std::string path(std::string_view file) { return "Sounds/" + std::string(file); }

void SoundManager::playBackgroundMusic(std::string_view file, bool loop) {
    if (soundOn) sound::playMusic(path(file), loop);
}
void SoundManager::stopBackgroundMusic() { sound::stopMusic(); }
void SoundManager::pauseBackgroundMusic() { sound::pauseMusic(); }
void SoundManager::resumeBackgroundMusic() { sound::resumeMusic(); }

void SoundManager::preloadEffect(std::string_view file) {
    if (soundOn) sound::preload(path(file));
}
void SoundManager::playEffect(std::string_view file) {
    if (soundOn) sound::play(path(file));
}
void SoundManager::playVibrate(int milliseconds) {
    if (vibrationOn) device::vibrate(milliseconds);
}
