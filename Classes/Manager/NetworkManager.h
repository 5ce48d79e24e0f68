#pragma once

#include "Classes/Manager/Reply.h"

#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// A value that is escaped already.
struct Raw {
    std::string text;
};

// A field of a form. Its value is escaped on the way, so that no character of it ends the field.
struct Param {
    Param(std::string_view its, std::string plain) : name(its), value(std::move(plain)) {}
    Param(std::string_view its, Raw escaped) : name(its), value(std::move(escaped.text)), isRaw(true) {}

    std::string name, value;
    bool isRaw = false;
};
using Params = std::vector<Param>;  // in their order

// What the server has to say to a request. Nothing: it is enough that it has the whole of it.
enum class Wanted { Json, AnyReply, Nothing };

struct RequestOptions {
    std::function<void()> failed = {};  // the transfer failed, or the reply isn't what is wanted
    bool loading = true;                // blocks the screen until then
    bool says = true;                   // a failure in a message box
    Wanted wanted = Wanted::Json;       // where less is enough, an empty reply stands for it
    bool isApart = false;               // of a service that may take its time: nothing else waits behind it
};
// The player goes on and hears nothing of it.
inline const RequestOptions inBackground{.loading = false, .says = false};

// How every screen talks to the game's server.
class NetworkManager {
public:
    static NetworkManager* getInstance();

    // Posts a form to a path of the game's server, or to a full address. `onOk` gets what the server said
    // with status 200, and sees itself whether that is JSON. Nothing is tried again.
    void loadJson(const std::string& path, Params params, std::function<void(const Reply&)> onOk,
                  RequestOptions options = {});

    // Brings a file into the data root, whose path `onDone` gets.
    void downloadResource(const std::string& url, std::function<void(const std::string&)> onDone,
                          std::function<void()> onFail, std::function<void(float)> onProgress);

    // A picture for the game, under its own name among those that were downloaded. Anything else is refused.
    void downloadPicture(const std::string& url, std::function<void()> onDone);

    static std::string language();  // the "lang" of all requests

    // The server gives the same answer to the same "key", and keeps the state's sections that are for that.
    // It says so when the game starts: "keys" is 1.
    static bool knowsKeys();
};
