#pragma once

#include "desktop/phone.h"
#include "engine/base/geometry.h"

#include <functional>
#include <string>
#include <string_view>

// Where in a test a step stands.
struct Where {
    const char* file;
    int line;
    Where(const char* file = __builtin_FILE(), int line = __builtin_LINE()) : file(file), line(line) {}
};

// Plays the game as a person does, on the real phone of this process: looks for what is written on the
// screen, waits for it as long as a person would, and taps it. A step that can't be done fails with all that
// is on the screen.
//
// The clock is stepped unless the game has a window, and no time passes while the server works: a test takes
// as long as the machine needs, and always sees the same.
class Driver {
public:
    static constexpr double patience = 5;  // seconds for something to appear

    Driver();  // in peace: who needs a war of the realms sets that event
    virtual ~Driver() = default;

    // Starts the game on this device, and the local server unless the device names another one. The clock
    // begins with the time that was set, if any.
    void start(Device device, Where where = {});

    // Goes on as a new player who knows the sample world, unless somebody plays already; has one more dragon;
    // or has played for long. More of the kind: desktop/player.h.
    void signIn(Where where = {});
    void giveDragon(int species, int level = 1, int capsule = 0, Where where = {});
    void becomeExperienced(Where where = {});

    void advance(double seconds);
    void settle(double limit = 10);  // until only endless motion goes on

    // What is named is a text on the screen, or a part of it, or a picture ("cave/bag").
    void tap(std::string_view what, Where where = {});
    void tap(Point at);
    void tapTag(int tag, Where where = {});
    void fingerDown(Point at);  // and stays there until
    void fingerUp(Point at);
    void drag(Point from, Point to, double seconds = 0.3);
    void type(std::string_view text, Where where = {});  // "\n" is the return key, "\b" erases
    void back();
    // Taps through all that is said until this is, or nothing: until the story leaves the player alone.
    void listen(std::string_view what, Where where = {});

    bool isSeen(std::string_view what) const;
    void see(std::string_view what, Where where = {});
    void gone(std::string_view what, Where where = {});

    void picture(const std::string& file, Where where = {});  // writes the screen as PNG

protected:
    [[noreturn]] virtual void fail(const std::string& problem, Where where) = 0;

    bool waitFor(const std::function<bool()>& test);  // false when it doesn't come true in time

private:
    void awaitScreen();
    void tapAbout(Point place);
};
