#pragma once

// The egg of who has won a realm war.
namespace warEgg {

// Its dragon; 0 when it couldn't be stored. Each war brings one, however often its end is seen. The mark is
// set when it has raised the honor of who has many eggs.
[[nodiscard]] int give(bool& raisedHonor);

}  // namespace warEgg
