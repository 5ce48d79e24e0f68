#pragma once

#include <optional>
#include <string>

// The main dragon goes up to the sky for good and leaves diamonds behind. The next free dragon takes its
// place; with it goes the spirit that it carries.
struct Ascension {
    std::string name;  // of the dragon
    int diamonds = 0;

    // Costs the elixir. Nothing, and nothing has changed, when there is no dragon or elixir.
    static std::optional<Ascension> carryOut();
    static int diamondsFor(int level);
};
