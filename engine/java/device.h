#pragma once

#include <string>

// What the engine itself asks of the device, through the app's Java side.
namespace device {

enum Language {
    English = 0,
    Chinese = 1,
    French = 2,
    Italian = 3,
    German = 4,
    Spanish = 5,
    Russian = 6,
    Korean = 7,
    Japanese = 8,
    Hungarian = 9,
    Portuguese = 10,
    Arabic = 11,
    TraditionalChinese = 12,
    Polish = 14
};
Language language();         // English for any not listed
std::string languageCode();  // two letters

void messageBox(const std::string& text, const std::string& title);  // the platform's own
void vibrate(int milliseconds);
void exit();  // ends the app

}  // namespace device
