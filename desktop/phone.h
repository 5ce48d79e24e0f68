#pragma once

#include <cstdint>
#include <string>
#include <vector>

// The device that the PC pretends to be.
struct Device {
    std::string folder;  // where the app may write: the player's folder
    std::string market = "MARKET";
    int versionCode = 512;
    std::string versionName = "2.0.0";
    std::string language = "en";
    std::string phoneNumber;
    std::string pushKey;     // for messages from the servers; empty: it has none yet
    bool hasStorage = true;  // an SD card
    std::string server;      // address of the game's services; empty: those of the settings
    int width = 800, height = 480;
    bool window = false;  // otherwise it draws without a screen
    bool sound = false;
    bool drawing = true;                 // without it the rules run alone: no pictures, much faster
    std::string library = GAME_LIBRARY;  // of another than this program's, only what Java sees can be told
};

// Takes the phone's place: starts a Java machine in this process, whose activity loads the game's library,
// and drives the library through the activity as a phone would. One for each process.
namespace phone {

bool start(const Device& device);     // both of these:
bool switchOn(const Device& device);  // all that a phone has before it starts the game
void launch();
const Device& device();

void frame();                 // one frame: 1/60 s on a stepped clock, else the time that has passed
void frames(double seconds);  // many on a stepped clock; the last is drawn if there was time to look
void down(float x, float y);  // pixels from the upper left corner
void move(float x, float y);
void up(float x, float y);
void back();
void type(const std::string& text);  // '\n' is the return key, '\b' erases
void resize();                       // the surface has another size
void leave();                        // the app goes to the background
void comeBack(bool newSurface = true);

std::vector<uint8_t> picture(int& width, int& height);  // RGBA of the last frame from the upper left corner

// What the activity was asked for since the start ("requestReview http://..."), for tests and scripts.
std::vector<std::string> asked();
std::string openPurchase();            // what the store is asked to sell, or empty
void answerPurchase(const char* how);  // "paid", "cancelled" or "failed"
std::string messageBox();              // text of the platform's message box that is open, or empty
void closeMessageBox();
std::string webPage();  // address of the full-screen web page that is open, or empty
void closeWebPage(bool notAgainToday = false);

int runWindow();                  // the main loop of `./play`, until the window is closed
[[noreturn]] void end(int code);  // leaves the process without waiting for the Java machine

}  // namespace phone
