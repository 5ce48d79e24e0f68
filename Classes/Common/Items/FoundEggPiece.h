#pragma once

// A piece of a temple egg that the player has found: books it, and shows it. Egg 1 to 6, piece 1 to 5.
void foundEggPiece(int egg, int piece);

// Fights leave one now and then. The piece that Zezad's story looks for comes more often, and is of its egg.
void findEggPiece(int piece, int percent, int morePercent);
