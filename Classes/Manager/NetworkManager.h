#pragma once

#include "Classes/Manager/Reply.h"

#include <functional>
#include <string>
#include <utility>
#include <vector>

// The fields of a form, in their order.
using Params = std::vector<std::pair<std::string, std::string>>;

// How every screen talks to the game's server.
class NetworkManager {
public:
    static NetworkManager* getInstance();

    // Posts a form to a path of the game's server, or to a full address. `onOk` gets what the server said
    // with status 200, also when that is no JSON; `onFail` is called otherwise. `showLoading` blocks the
    // screen until then, `showError` says "networkError" on a failure. Nothing is tried again.
    void loadJson(const std::string& path, Params params, std::function<void(const Reply&)> onOk,
                  std::function<void()> onFail = {}, bool showLoading = true, bool showError = true);

    // Brings a file into the data root, whose path `onDone` gets.
    void downloadResource(const std::string& url, std::function<void(const std::string&)> onDone,
                          std::function<void()> onFail, std::function<void(float)> onProgress);

    // Values go into the form as they are: what a player typed, passwords and whole documents are escaped by
    // the caller, so that no character of theirs ends the field.
    static std::string escape(std::string_view value);

    static std::string language();  // the "lang" of all requests
};
