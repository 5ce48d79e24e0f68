#pragma once

#include <cstdint>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

// A picture file that other threads decode while the game goes on: pictures are asked for when a screen is
// made, and first drawn once the screen before has faded. On a stepped clock they begin when the first one is
// taken, so that rules can be tested without that work.
class Decoding {
public:
    static std::shared_ptr<Decoding> begin(std::string file);  // its content; given up when nobody keeps it

    bool isReady() const;
    // RGBA with the alpha multiplied in, from the upper left corner; waits for it. Only once. False when the
    // file is damaged: what could be read is there.
    bool take(std::vector<uint8_t>& to);

private:
    static void startWorkers();  // once
    void decode(std::unique_lock<std::mutex>& guard);
    [[noreturn]] static void work();

    std::string file;
    std::vector<uint8_t> pixels;
    bool isWhole = false;
    enum { Waiting, Begun, Ready } state = Waiting;
};
