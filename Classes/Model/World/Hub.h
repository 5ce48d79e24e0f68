#pragma once

class Layer;

// The main layer of a scene where stories and the tutorial go on has one of these as its tag.
namespace Hub {
enum Tag { Fortune = 5001, Fight, Dungeons, Worldmap, Cave, Shop, Sea, SkyCastle, Colosseum, War };
// The places to tap on the world map, each with its own tag, lie in a menu with this one.
constexpr int hotSpotsTag = 16;
}  // namespace Hub
