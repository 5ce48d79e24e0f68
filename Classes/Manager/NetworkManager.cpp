#include "Classes/Manager/NetworkManager.h"

#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/Market.h"
#include "Classes/Manager/ScreenHooks.h"
#include "Classes/Manager/Services.h"
#include "Classes/Manager/SystemApp.h"
#include "Classes/Manager/WebClient.h"
#include "engine/base/text.h"
#include "engine/files/settings.h"
#include "engine/java/device.h"

#include <algorithm>

ScreenHooks screenHooks;

NetworkManager* NetworkManager::getInstance() {
    static NetworkManager* instance = new NetworkManager;
    return instance;
}

bool NetworkManager::knowsKeys() { return settings::get("keys", 0) == 1; }

std::string NetworkManager::language() {
    return Market::current().requestLanguage.empty() ? device::languageCode()
                                                     : Market::current().requestLanguage;
}

static void append(std::string& body, const Param& field) {
    if (!body.empty()) body += '&';
    body += field.name + "=";
    if (field.isRaw) {
        body += field.value;
        return;
    }
    auto endsField = [](char c) { return c == '&' || c == '%' || c == '+'; };
    for (auto at = field.value.begin(), end = field.value.end(); at != end;) {  // states are long
        auto plain = std::find_if(at, end, endsField);
        body.append(at, plain);
        if ((at = plain) != end) body += format("%%%02X", static_cast<unsigned>(*at++));
    }
}

// The fields that every request carries take the place of the caller's own, at the end.
static std::string form(Params params) {
    Params common{{"user_no", std::to_string(GameManager::getInstance()->getUserNo())},
                  {"version", std::to_string(SystemApp::getVersionCode())},
                  {"lang", NetworkManager::language()},
                  {"device", "android"},
                  {"TYPE", SystemApp::getMarketName()}};
    for (auto& field : common) {
        std::erase_if(params, [&](auto& own) { return own.name == field.name; });
        params.push_back(std::move(field));
    }
    size_t length = 0;
    for (const Param& field : params) length += field.name.size() + field.value.size() + 2;
    std::string body;
    body.reserve(length + length / 50);
    for (const Param& field : params) append(body, field);
    return body;
}

// What another service is asked for has transfers of its own.
static WebClient* clientFor(const RequestOptions& options) {
    static auto* apart = new WebClient;
    return options.isApart ? apart : WebClient::getInstance();
}

void NetworkManager::loadJson(const std::string& path, Params params, std::function<void(const Reply&)> onOk,
                              RequestOptions options) {
    logLine("url: " + path);
    WeakRef<Node> loading = options.loading ? screenHooks.showLoading() : nullptr;
    WebRequest request;
    request.type = WebRequest::Post;
    request.url = path.find("http") == std::string::npos ? services::address("game") + path : path;
    request.body = form(std::move(params));
    request.headers = {"Content-Type: application/x-www-form-urlencoded", "Accept-Charset: UTF-8"};
    request.onResponse = [=](const WebResponse& response) {
        if (loading) loading->remove();
        // Only the size is logged: replies carry logins and the player's state.
        logLine(format("%s: status %d, %zu bytes %s", path.c_str(), response.code, response.body.size(),
                       response.error.c_str()));
        if (response.succeeded || (response.isUnanswered && options.wanted == Wanted::Nothing)) {
            Reply reply = Reply::parse(response.body);
            if (!reply.isReadable() && options.wanted != Wanted::Json) reply = Reply::parse("{}");
            if (onOk) onOk(reply);
            return;
        }
        if (options.failed) options.failed();
        if (options.says) screenHooks.notice("networkError");
    };
    clientFor(options)->send(std::move(request));
}

void NetworkManager::downloadPicture(const std::string& url, std::function<void()> onDone) {
    if (!url.ends_with(".png") && !url.ends_with(".jpg")) return;
    WebRequest request;
    request.type = WebRequest::Download;
    request.url = url;
    request.folder = dataRoot() + "Images/";
    request.onResponse = [=](const WebResponse& response) {
        if (response.succeeded) onDone();
    };
    WebClient::getInstance()->send(std::move(request));
}

void NetworkManager::downloadResource(const std::string& url, std::function<void(const std::string&)> onDone,
                                      std::function<void()> onFail, std::function<void(float)> onProgress) {
    std::string root = dataRoot();
    WebRequest request;
    request.type = WebRequest::Download;
    request.url = url;
    request.folder = root;
    request.onProgress = std::move(onProgress);
    request.onResponse = [=](const WebResponse& response) {
        if (response.succeeded) return onDone(root);
        logLine("The download failed: " + response.error);
        onFail();
    };
    WebClient::getInstance()->send(std::move(request));
}
