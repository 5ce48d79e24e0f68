#pragma once

class Layer;

// Tells over two seconds that a fight of many begins: the screen darkens, then the text of that key shows.
void showStartMsg(Layer* on, const char* key);
