#pragma once

#include <string>

struct Device;

// What the game draws on: a window with mouse and keyboard, or a surface that nobody sees.
namespace screen {

bool open(const Device& device);
bool renew();                              // a new surface: what lay in the old one is gone
void size(int& width, int& height);        // in pixels
bool isMinimised();                        // nobody sees what is drawn
void show();                               // the finished frame; waits until the next one is due
bool handOverInput();                      // to the phone; false once the window was closed
bool asks(const std::string& question);    // true: "Buy"
void messageBox(const std::string& text);  // returns when it was closed

}  // namespace screen
