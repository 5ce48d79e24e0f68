/*
 * Stands between the program and the Java activity: nearly every call here becomes a call of one
 * of the activity's methods. switchOn() has to come first, as it prepares the folder, the list of
 * services, the Java machine and the screen; launch() then gives the game its surface, and after
 * that frames and touches make sense. The device is kept once for the whole process, with its
 * paths completed and its size brought up to date. Whether a person plays decides how a closed
 * window and a purchase are dealt with.
 */
#include "desktop/phone.h"

#include "desktop/machine.h"
#include "desktop/screen.h"
#include "engine/base/text.h"
#include "engine/draw/renderer.h"
#include "engine/java/java.h"
#include "engine/scene/scene.h"

#include <SDL.h>

#include <cmath>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <unistd.h>
#include <utility>

namespace phone {

// A copy of what the caller gave. Its folder and server end with a slash after switchOn(), which
// the code that appends names to them relies on.
static Device self;
static bool isPlayed = false;  // by a person, who ends it by closing the window
static bool isDrawn = false;   // the last frame

template<class R = void, class... A> static java::Result<R> activity(const char* method, const A&... args) {
    return java::call<R>(java::activity, method, args...);
}

static void tellSize(const char* method) {
    // Without drawing no screen was opened that could be asked, so the size stays the one given.
    if (self.drawing) screen::size(self.width, self.height);
    activity(method, self.width, self.height);
}

// Tells the game where to find its services: all behind the one address of the local server.
static void nameServices() {
    std::string path = self.folder + "services.txt";
    // Removed even if no server is named: a list left from an earlier run would send the game to a
    // server that may be gone.
    std::remove(path.c_str());
    if (self.server.empty()) return;
    std::ofstream file(path);
    file << "game " << self.server << '\n';
    for (const char* service : {"member", "web", "sequel1", "sequel2", "chat"})
        file << service << ' ' << self.server << service << "/\n";
    // Closed first, so that the whole list is on the disk before its permissions change.
    file.close();
    std::error_code ignored;  // the local server is open to whoever knows its address
    std::filesystem::permissions(
        path, std::filesystem::perms::owner_read | std::filesystem::perms::owner_write, ignored);
}

bool switchOn(const Device& device) {
    self = device;
    std::error_code problem;
    // A file that the game names without a "/" at the beginning is one of the packaged ones.
    if (!self.folder.empty()) self.folder = std::filesystem::absolute(self.folder, problem);
    for (std::string* place : {&self.folder, &self.server})
        if (!place->empty() && !place->ends_with('/')) *place += '/';
    // Its error isn't looked at, because the test for writing below catches a folder that couldn't
    // be made as well as one that is there but closed.
    std::filesystem::create_directories(self.folder, problem);
    if (access(self.folder.c_str(), W_OK) != 0) {
        logLine("Can't write to " + self.folder);
        return false;
    }
    // Has to be written before launch(), so that the game finds it when it starts.
    nameServices();
    if (!self.sound) SDL_SetHint(SDL_HINT_AUDIODRIVER, "none");
    if (!startMachine(self) || (self.drawing && !screen::open(self))) return false;
    activity("setFolders", PAINTED, self.folder);
    return true;
}

void launch() { tellSize("surfaceCreated"); }

bool start(const Device& device) {
    if (!switchOn(device)) return false;
    launch();
    return true;
}

const Device& device() { return self; }

// --- frames -----------------------------------------------------------------------------------------------

static void frame(bool drawn) {
    // The window was closed. The game is told that it goes to the background before the process
    // ends, since end() doesn't come back.
    if (self.window && !screen::handOverInput()) {
        leave();
        end(isPlayed ? 0 : 1);  // a script was broken off
    }
    // A minimised window still gets its frames, so the game goes on, only without drawing.
    drawn = drawn && !screen::isMinimised();
    activity("frame", drawn);
    isDrawn = drawn;
    // Without a window, boxes and purchases stay open for the script to read and answer.
    if (!self.window) return;
    screen::show();
    if (std::string text = messageBox(); !text.empty()) {
        screen::messageBox(text);
        closeMessageBox();
    }
    // In a script's window the purchase stays open too; only a person is asked.
    if (std::string product = openPurchase(); isPlayed && !product.empty())
        answerPurchase(
            screen::asks("Nothing is paid for here. Pretend to buy " + product + "?") ? "paid" : "cancelled");
}

void frame() { frame(self.drawing); }

void frames(double seconds) {
    constexpr double glance = 0.1;
    // Half a second makes 30 frames. In a window each is drawn; otherwise only the last, and only
    // beyond a tenth of a second: of 6 frames none, of 12 the twelfth.
    for (long left = std::lround(seconds * 60); left > 0; --left)
        frame(self.drawing && (self.window || (left == 1 && seconds > glance)));
}

std::vector<uint8_t> picture(int& width, int& height) {
    // Draws the scene now if the last frame was not drawn. The flag is set along with it, so a
    // second picture of the same frame costs no second drawing.
    if (self.drawing && !std::exchange(isDrawn, true)) Director::get().draw(Renderer::get());
    return Renderer::get().readPixels(width, height);
}

int runWindow() {
    // Set before the first frame, which reads it. Closing the window ends the process within
    // frame(), so the lines after the loop are reached only when the activity has ended, or no
    // longer answers.
    isPlayed = true;
    while (!activity<bool>("hasEnded").value_or(true)) frame();
    leave();
    return 0;
}

void end(int code) {
    // _exit leaves the buffers of open files unwritten, so they are flushed here.
    std::fflush(nullptr);
    _exit(code);
}

// --- what a person does -----------------------------------------------------------------------------------

void down(float x, float y) { activity("touchBegan", x, y); }
void move(float x, float y) { activity("touchMoved", x, y); }
void up(float x, float y) { activity("touchEnded", x, y); }
void back() { activity("onBackPressed"); }

void type(const std::string& text) {
    for (size_t at = 0; at < text.size();) {
        // Splits at the two keys: "ab\n" is typed as "ab" and then returned. Without a further key
        // the rest of the text goes in one piece.
        size_t key = std::min(text.find_first_of("\n\b", at), text.size());
        if (key > at) activity("typed", text.substr(at, key - at));
        if (key < text.size()) activity(text[key] == '\n' ? "returned" : "erased");
        at = key + 1;
    }
}

void resize() { tellSize("surfaceChanged"); }
void leave() { activity("onPause"); }
void comeBack(bool newSurface) {
    // The surface has to be there, with its size, before the game resumes and draws on it.
    if (newSurface) {
        if (self.drawing) screen::renew();
        tellSize("surfaceCreated");
    }
    activity("onResume");
}

// --- what the activity was asked --------------------------------------------------------------------------

std::vector<std::string> asked() {
    // The length so far is the number of the next entry; the first one without an answer ends the
    // list.
    std::vector<std::string> all;
    while (auto next = activity<std::string>("asked", static_cast<int>(all.size()))) all.push_back(*next);
    return all;
}
std::string openPurchase() { return activity<std::string>("openPurchase").value_or(""); }
void answerPurchase(const char* how) { activity("answerPurchase", std::string(how)); }
std::string messageBox() { return activity<std::string>("messageBox").value_or(""); }
void closeMessageBox() { activity("closeMessageBox"); }
std::string webPage() { return activity<std::string>("webPage").value_or(""); }
void closeWebPage(bool notAgainToday) { activity("closeWebPage", notAgainToday); }

}  // namespace phone
