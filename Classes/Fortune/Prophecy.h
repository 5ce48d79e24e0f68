#pragma once

#include <string>

// What the crystal ball says: mostly nothing, or how to get an egg. It thinks of something new each half
// hour.
std::string prophecy();
