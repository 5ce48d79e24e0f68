#pragma once

#include "assets/painter/drawing.h"
#include "assets/painter/work.h"

// Figures that move. A line of assets/skeletons.txt is that of a picture with these words added:
//   moves=creature   its animations, those of assets/moves.txt whose names begin with "creature/"
//   as=nuri_         put before the animations' names
//   stands           its place is where it stands; otherwise it is its middle
// A line of moves.txt is an animation: PART.PROPERTY and then the keys, TIME:VALUE. The properties are turn
// (degrees, against the clock), move (pixels of a picture 256 high, to the right and up), scale and show (0
// to 1). "0.5:1!" stays so until the next key. The part "all" is the whole figure.
void addSkeletons(std::vector<Job>& jobs, const std::string& version, const std::filesystem::path& assets,
                  const Look& look, const Texts& texts);
