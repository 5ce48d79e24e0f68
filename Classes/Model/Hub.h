#pragma once

class Layer;

// The main layer of a scene where stories and the tutorial go on has one of these as its tag.
namespace Hub {
enum Tag { Fortune = 5001, Fight, Dungeons, Worldmap, Cave, Shop, Sea, SkyCastle, Colosseum };
}
