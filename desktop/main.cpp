#include "desktop/script.h"
#include "server/server.h"

#include <cstdio>
#include <cstdlib>
#include <string_view>

// The game in a window, with its player in the user's home; or a script: --script FILE, in a window with
// --show.
int main(int count, char** arguments) {
    Device device;
    std::string script;
    for (int i = 1; i < count; ++i) {
        std::string_view argument = arguments[i];
        if (argument == "--script" && i + 1 < count) script = arguments[++i];
        else if (argument == "--show") device.window = device.sound = true;
        else {
            std::fprintf(stderr, "usage: play [--script FILE [--show]]\n");
            return 2;
        }
    }
    if (!script.empty()) phone::end(runScript(script, device));

    device.folder = std::string(std::getenv("HOME")) + "/.local/share/wyrmhollow";
    device.window = device.sound = true;
    server::start(device.folder + "/server");
    device.server = server::address();
    if (!phone::start(device)) return 1;
    phone::end(phone::runWindow());
}
