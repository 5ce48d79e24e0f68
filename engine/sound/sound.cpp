#include "engine/sound/sound.h"

#include "engine/base/post.h"
#include "engine/base/text.h"
#include "engine/files/files.h"

#include <SDL.h>
#include <SDL_mixer.h>
#include <algorithm>
#include <chrono>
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
            jobs.push_back({std::string(name), std::move(*content), std::move(done), {}});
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
        Errand errand;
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

// The device, for as long as anything uses it. Without one, the calls of the library do nothing. Android's
// opens only when the activity has set up SDL's Java classes, which its threads call: jni/README.md.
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

// What is loaded and heard. The music has two channels, so that one piece fades out while the next begins;
// effects share the others.
class Player {
public:
    static Player& get() {
        static Player player;
        return player;
    }

    void playMusic(std::string_view file, bool loop) {
        if (!device.isOpen) return;
        musicPaused = false;
        if (musicName == file && musicLoops == loop && (isComing || Mix_Playing(musicChannel)))
            return pauseWhatMust();  // it goes on
        stopMusic();
        musicName = file;
        musicLoops = loop;
        auto piece = std::ranges::find(pieces, file, &Piece::name);
        if (piece != pieces.end()) {
            std::rotate(pieces.begin(), piece, piece + 1);
            return startMusic();
        }
        auto start = [this, request = lastRequest](Samples samples) {
            if (request != lastRequest) return;
            isComing = false;
            pieces.insert(pieces.begin(), {musicName, std::move(samples)});
            dropOldPieces();
            startMusic();
        };
        isComing = musicDecoder.decode(file, std::move(start));
    }
    void stopMusic() {
        ++lastRequest;
        musicDecoder.dropWaiting();
        musicName.clear();
        isComing = false;
        if (Mix_Paused(musicChannel)) Mix_HaltChannel(musicChannel);
        else Mix_FadeOutChannel(musicChannel, fadeTime);
    }
    void pauseMusic(bool on) {
        musicPaused = on;
        pauseWhatMust();
    }
    void setMusicVolume(float part) {
        musicVolume = volume(part);
        for (Piece& piece : pieces) Mix_VolumeChunk(piece.samples.get(), musicVolume);
    }
    std::string music() const { return !isComing && Mix_Playing(musicChannel) ? musicName : std::string(); }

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
        for (int channel = musicChannels; channel < channels; ++channel) Mix_HaltChannel(channel);
    }
    void setEffectVolume(float part) { effectVolume = volume(part); }

    void pauseAll(bool on) {
        allPaused = on;
        if (on) Mix_Pause(-1);
        else Mix_Resume(-1);
        pauseWhatMust();
    }

private:
    // More effects at once would only be noise.
    static constexpr int musicChannels = 2, channels = musicChannels + 5, fadeTime = 100;
    using Time = std::chrono::steady_clock;

    struct Piece {
        std::string name;
        Samples samples;
    };
    struct Effect {
        Samples samples;        // null until decoded
        bool isWanted = false;  // heard as soon as it can be
        Time::time_point began;
    };

    Player() {
        Mix_AllocateChannels(channels);
        Mix_ReserveChannels(musicChannels);
    }

    // The way back to a screen, or out of a fight, begins without a silence.
    void dropOldPieces() {
        constexpr size_t enough = 30 << 20;  // bytes: two or three pieces
        size_t all = pieces.front().samples->alen;
        auto isTooMuch = [&](const Piece& piece) { return (all += piece.samples->alen) > enough; };
        pieces.erase(std::find_if(pieces.begin() + 1, pieces.end(), isTooMuch), pieces.end());
    }
    void startMusic() {
        musicChannel = (musicChannel + 1) % musicChannels;
        Mix_HaltChannel(musicChannel);
        Mix_Chunk* piece = pieces.front().samples.get();
        Mix_VolumeChunk(piece, musicVolume);
        Mix_FadeInChannel(musicChannel, piece, musicLoops ? -1 : 0, fadeTime);
        pauseWhatMust();
    }
    void startEffect(Effect& effect) {
        if (!std::exchange(effect.isWanted, false) || allPaused) return;
        // The same twice in a moment would only be twice as loud.
        if (Time::now() - effect.began < std::chrono::milliseconds(80)) return;
        effect.began = Time::now();
        Mix_VolumeChunk(effect.samples.get(), effectVolume);
        Mix_PlayChannel(-1, effect.samples.get(), 0);
    }
    void pauseWhatMust() {
        if (musicPaused || allPaused) Mix_Pause(musicChannel);
        else Mix_Resume(musicChannel);
    }

    Device device;
    std::vector<Piece> pieces;  // decoded; the one heard last is the first
    std::string musicName;      // what was asked for last, or empty
    bool musicLoops = false, isComing = false;
    int musicChannel = 0;
    std::unordered_map<std::string, Effect> effects;
    unsigned lastRequest = 0;
    int musicVolume = MIX_MAX_VOLUME, effectVolume = MIX_MAX_VOLUME;
    bool musicPaused = false, allPaused = false;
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
