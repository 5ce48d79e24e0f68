#pragma once

class Node;

// All that moves on the world map just to be looked at: clouds, water, flags, the castle in the sky.
void addScenery(Node* map);
// Its right half alone, which begins so far to the right.
void addFieldScenery(Node* map, float left);
