#include "engine/sound/sound.h"

#include "engine/base/post.h"
#include "engine/base/text.h"
#include "engine/files/files.h"

#include <SDL.h>
#include <SDL_mixer.h>
#include <algorithm>
#include <condition_variable>
#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <thread>
#include <unordered_map>
#include <utility>

namespace {

using Samples = std::shared_ptr<Mix_Chunk>;

// Null when the file is damaged. Takes only MP3 and WAV, which two threads may decode side by side: for any
// other form the library would first load something, and that they may not.
Samples decoded(const std::string& file) {
    bool isMp3 =
        file.starts_with("ID3") || (file.size() > 1 && file[0] == '\xFF' && (file[1] & 0xF0) == 0xF0);
    if (!isMp3 && !file.starts_with("RIFF")) return nullptr;
    SDL_RWops* reader = SDL_RWFromConstMem(file.data(), static_cast<int>(file.size()));
    return {Mix_LoadWAV_RW(reader, 1), Mix_FreeChunk};
}

// Decodes one file after the other on a thread of its own, and hands each over to the engine thread.
class Decoder {
public:
    ~Decoder() {
        {
            std::lock_guard guard(lock);
            ending = true;
        }
        news.notify_one();
        if (thread.joinable()) thread.join();
    }

    // False, and a line in the log, when there is no such file.
    bool decode(std::string_view name, std::function<void(Samples)> done) {
        auto content = files::read(name);
        if (!content) {
            logLine(std::string("Sound: ").append(name).append(" is missing"));
            return false;
        }
        {
            std::lock_guard guard(lock);
            jobs.push_back({std::string(name), std::move(*content), std::move(done)});
        }
        if (!thread.joinable()) thread = std::thread([this] { run(); });
        news.notify_one();
        return true;
    }

    void dropWaiting() {
        std::lock_guard guard(lock);
        jobs.clear();
    }

private:
    struct Job {
        std::string name, content;
        std::function<void(Samples)> done;
    };

    void run() {
        for (std::unique_lock guard(lock);;) {
            news.wait(guard, [this] { return ending || !jobs.empty(); });
            if (ending) return SDL_TLSCleanup();
            Job job = std::move(jobs.front());
            jobs.pop_front();
            guard.unlock();
            Samples samples = decoded(job.content);
            if (!samples) logLine("Sound: " + job.name + " is damaged");
            else post([samples, done = std::move(job.done)] { done(samples); });
            guard.lock();
        }
    }

    std::mutex lock;
    std::condition_variable news;
    std::deque<Job> jobs;
    std::thread thread;
    bool ending = false;
};

// The device, for as long as anything uses it. Without one, the calls of the library do nothing.
struct Device {
    Device() {
        SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
        isOpen = SDL_InitSubSystem(SDL_INIT_AUDIO) == 0 && Mix_OpenAudio(44100, AUDIO_S16SYS, 2, 1024) == 0;
        if (isOpen) Mix_Init(MIX_INIT_MP3);  // now, for the decoders couldn't do it at the same time
        else logLine(std::string("No sound: ") + SDL_GetError());
    }
    ~Device() {
        if (isOpen) Mix_CloseAudio();
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
    }

    bool isOpen = false;
};

int volume(float part) { return static_cast<int>(std::clamp(part, 0.0f, 1.0f) * MIX_MAX_VOLUME); }

// What is loaded and heard. The music has the first channel, effects share the others.
class Player {
public:
    static Player& get() {
        static Player player;
        return player;
    }

    void playMusic(std::string_view file, bool loop) {
        stopMusic();
        musicPaused = false;
        if (!device.isOpen) return;
        if (piece && pieceName == file) return startMusic(loop);
        auto start = [this, request = lastRequest, name = std::string(file), loop](Samples samples) {
            if (request != lastRequest) return;
            piece = std::move(samples);
            pieceName = name;
            startMusic(loop);
        };
        musicDecoder.decode(file, std::move(start));
    }
    void stopMusic() {
        ++lastRequest;
        musicDecoder.dropWaiting();
        Mix_FadeOutChannel(musicChannel, fadeTime);
        isMusicOn = false;
    }
    void pauseMusic(bool on) {
        musicPaused = on;
        pauseWhatMust();
    }
    void setMusicVolume(float part) {
        musicVolume = volume(part);
        if (piece) Mix_VolumeChunk(piece.get(), musicVolume);
    }
    std::string music() const { return isMusicOn && Mix_Playing(musicChannel) ? pieceName : std::string(); }

    void load(std::string_view file, bool play) {
        if (!device.isOpen) return;
        auto [found, isNew] = effects.try_emplace(std::string(file));
        Effect& effect = found->second;
        effect.isWanted |= play;
        if (effect.samples) return startEffect(effect);
        if (!isNew) return;  // is being decoded, or can't be
        auto start = [this, &effect](Samples samples) {
            effect.samples = std::move(samples);
            startEffect(effect);
        };
        if (!effectDecoder.decode(file, std::move(start))) effects.erase(found);
    }
    void stopEffects() {
        for (auto& [name, effect] : effects) effect.isWanted = false;
        for (int channel = musicChannel + 1; channel < channels; ++channel) Mix_HaltChannel(channel);
    }
    void setEffectVolume(float part) { effectVolume = volume(part); }

    void pauseAll(bool on) {
        allPaused = on;
        if (on) Mix_Pause(-1);
        else Mix_Resume(-1);
        pauseWhatMust();
    }

private:
    static constexpr int musicChannel = 0, channels = 32, fadeTime = 100;

    struct Effect {
        Samples samples;        // null until decoded
        bool isWanted = false;  // heard as soon as it can be
    };

    Player() {
        Mix_AllocateChannels(channels);
        Mix_ReserveChannels(musicChannel + 1);
    }

    void startMusic(bool loop) {
        Mix_HaltChannel(musicChannel);
        Mix_VolumeChunk(piece.get(), musicVolume);
        Mix_FadeInChannel(musicChannel, piece.get(), loop ? -1 : 0, fadeTime);
        isMusicOn = true;
        pauseWhatMust();
    }
    void startEffect(Effect& effect) {
        if (!std::exchange(effect.isWanted, false) || allPaused) return;
        Mix_VolumeChunk(effect.samples.get(), effectVolume);
        Mix_PlayChannel(-1, effect.samples.get(), 0);
    }
    void pauseWhatMust() {
        if (musicPaused || allPaused) Mix_Pause(musicChannel);
        else Mix_Resume(musicChannel);
    }

    Device device;
    Samples piece;  // kept when it is stopped
    std::string pieceName;
    std::unordered_map<std::string, Effect> effects;
    unsigned lastRequest = 0;
    int musicVolume = MIX_MAX_VOLUME, effectVolume = MIX_MAX_VOLUME;
    bool isMusicOn = false, musicPaused = false, allPaused = false;
    Decoder musicDecoder, effectDecoder;  // a long piece doesn't hold up a click
};

std::vector<std::string> asked;

void note(std::string_view file) {
    constexpr size_t enough = 200;  // nobody looks in the real game
    if (asked.size() == enough) asked.erase(asked.begin());
    asked.emplace_back(file);
}

}  // namespace

namespace sound {

void playMusic(std::string_view file, bool loop) {
    note(file);
    Player::get().playMusic(file, loop);
}
void stopMusic() { Player::get().stopMusic(); }
void pauseMusic() { Player::get().pauseMusic(true); }
void resumeMusic() { Player::get().pauseMusic(false); }
void setMusicVolume(float part) { Player::get().setMusicVolume(part); }

void preload(std::string_view file) { Player::get().load(file, false); }
void play(std::string_view file) {
    note(file);
    Player::get().load(file, true);
}
void stopEffects() { Player::get().stopEffects(); }
void setEffectVolume(float part) { Player::get().setEffectVolume(part); }

void pause() { Player::get().pauseAll(true); }
void resume() { Player::get().pauseAll(false); }

std::vector<std::string> played() { return std::exchange(asked, {}); }
std::string music() { return Player::get().music(); }

}  // namespace sound
