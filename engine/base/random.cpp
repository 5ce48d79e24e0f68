/*
 * Draws all chance from one generator, seeded by the device until seedRandom() is called.
 */
#include "engine/base/random.h"

#include <random>

static std::mt19937& generator() {
    static std::mt19937 numbers{std::random_device{}()};
    return numbers;
}

uint32_t random32() { return static_cast<uint32_t>(generator()()); }
void seedRandom(uint32_t seed) { generator().seed(seed); }

int randomInt(int low, int high) {
    if (high <= low) return low;
    uint64_t span = static_cast<uint64_t>(int64_t{high} - low) + 1;
    // Scales 32 random bits to the span: for 1 to 6, 0x80000000 * 6 >> 32 is 3, giving 4.
    return static_cast<int>(low + static_cast<int64_t>((random32() * span) >> 32));
}

float randomFloat(float low, float high) {
    return low + (high - low) * (static_cast<float>(random32() >> 8) / 16777216.0f);
}
