#pragma once

#include <cstdint>

// The one source of chance. A test seeds it and gets the same game again.
uint32_t random32();
void seedRandom(uint32_t seed);

int randomInt(int low, int high);          // both included
float randomFloat(float low, float high);  // high not included
