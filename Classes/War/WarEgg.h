#pragma once

// The egg of who has won a realm war.
namespace warEgg {

// Its dragon; 0 when it couldn't be stored. Each war brings one, however often its end is seen.
[[nodiscard]] int give();

}  // namespace warEgg
