// Plays the game in a window with a server of its own, or a play script without either to be seen.
#include "desktop/script.h"
#include "server/server.h"

#include <SDL.h>

#include <cstdio>
#include <cstdlib>
#include <map>
#include <string>
#include <string_view>
#include <sys/stat.h>

// A format for printf: the %s takes the player's folder, and a percent sign meant as such would
// have to be doubled.
static const char usage[] = R"(play [OPTIONS]
  --script FILE     plays the steps of this file without a window, for a new player
  --show            ... in a window
  --market NAME     the store edition: MARKET, TSTORE, POLAND, TAIWAN ...; otherwise the language's
  --version CODE    the app's version code
  --language CODE   the device's language: en, ko, ja, zh-TW, pl ...; otherwise this machine's
  --folder PATH     where the player's files are, in place of %s
  --server URL      the game's services, in place of a server of its own
  --plain           the server of its own knows no repeats
  --size 800x480    the screen in pixels
  --help            tells this
)";

// SDL makes the folder if need be and gives null if it can't. That comes out as an empty string,
// which main() refuses unless --folder names a place.
static std::string ownFolder() {
    char* path = SDL_GetPrefPath("", "wyrmhollow");
    std::string folder = path ? path : "";
    SDL_free(path);
    return folder;
}

static std::string ownLanguage() {
    // The list begins with the language liked best and is a single block, so one SDL_free is
    // enough. "zh" with the country "TW" becomes "zh-TW".
    SDL_Locale* wished = SDL_GetPreferredLocales();
    std::string language = wished && wished->language ? wished->language : "en";
    if (wished && wished->country) language += std::string("-") + wished->country;
    SDL_free(wished);
    return language;
}

// Hands the code back so that callers can return it at once: 0 after --help, 2 after a mistake.
static int explain(std::FILE* to, int code) {
    std::fprintf(to, usage, ownFolder().c_str());
    return code;
}

static int fail(const std::string& problem) {
    std::fprintf(stderr, "%s\n", problem.c_str());
    return explain(stderr, 2);
}

int main(int count, char** arguments) {
    umask(077);  // the player's files are nobody else's, wherever they lie
    // Empties the defaults of these two, so that further down an empty one means that no option
    // named it.
    Device device{.market = "", .language = ""};
    std::string script, version, size;
    // The options that take a value, each with the place where it goes. If one is repeated, the
    // last value stays.
    const std::map<std::string_view, std::string*> texts{
        {"--script", &script},
        {"--market", &device.market},
        {"--version", &version},
        {"--language", &device.language},
        {"--folder", &device.folder},
        {"--server", &device.server},
        {"--size", &size},
    };
    for (int i = 1; i < count; ++i) {
        std::string_view option = arguments[i];
        if (option == "--help") return explain(stdout, 0);
        if (option == "--show") {
            device.window = device.sound = true;
            continue;
        }
        if (option == "--plain") {
            server::setPlain(true);
            continue;
        }
        auto text = texts.find(option);
        // The step to the value happens in this condition, so an option at the very end without
        // its value is refused like an unknown one.
        if (text == texts.end() || ++i == count) return fail("Not understood: " + std::string(option));
        *text->second = arguments[i];
    }
    // atoi gives 0 for what is no number, so the test for positive codes refuses that as well.
    if (!version.empty() && (device.versionCode = std::atoi(version.c_str())) <= 0)
        return fail("No version code: " + version);
    if (!size.empty() && (std::sscanf(size.c_str(), "%dx%d", &device.width, &device.height) != 2 ||
                          device.width <= 0 || device.height <= 0))
        return fail("No size: " + size);

    // A script gets the same language on every machine, so its steps find the same texts.
    if (device.language.empty()) device.language = script.empty() ? ownLanguage() : "en";
    // In the other editions nobody can sign up in Chinese.
    if (device.market.empty()) device.market = device.language.starts_with("zh") ? "TAIWAN" : "MARKET";

    // This call doesn't return: what follows is for play by a person only.
    if (!script.empty()) phone::end(runScript(script, device));

    device.window = device.sound = true;
    device.pushKey = "pc";
    if (device.folder.empty()) device.folder = ownFolder();
    if (device.folder.empty()) return fail("No place for the player's files: name one with --folder");
    // If the server doesn't start, the address stays empty and the game uses the services of its
    // settings.
    if (device.server.empty() && server::start(device.folder + "/server")) device.server = server::address();
    if (!phone::start(device)) return 1;
    phone::end(phone::runWindow());
}
