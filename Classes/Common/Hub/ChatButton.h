#pragma once

class Layer;

// The way into the chat, at the upper left corner of every hub, and beside it the newest line.
void addChatButton(Layer* hub);
