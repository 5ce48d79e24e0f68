#pragma once

class GameManager;

// What a new game state begins with: the missions, honors and titles there are, repairs of the player's file,
// and who plays.
void startGame(GameManager& game);
