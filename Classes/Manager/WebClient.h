#pragma once

#include <functional>
#include <string>
#include <vector>

// What became of a transfer.
struct WebResponse {
    bool succeeded = false;     // the transfer went through, and the server said 200
    int code = -1;              // the server's status; -1 when it said none
    bool isUnanswered = false;  // the server has the whole request, but no whole answer came
    std::string body;
    std::string error;  // why it failed
};

// One transfer, with all that belongs to it.
struct WebRequest {
    enum Type { Get, Download, Post, Put, Delete } type = Get;
    std::string url;
    std::string body;
    std::vector<std::string> headers;
    std::string folder;                                  // of a download, ending in "/"
    std::function<void(const WebResponse&)> onResponse;  // on the engine thread
    std::function<void(float)> onProgress;               // of a download: percent, at most once a frame
};

// Carries out transfers one after the other on a thread of its own. The answers come on the engine thread in
// the order of sending, one a frame.
class WebClient {
public:
    static constexpr long timeout = 30;  // seconds, for connecting and for the whole of it; a download may
                                         // last, but not stand still for so long
    static constexpr size_t longestReply = 64 << 20;

    static WebClient* getInstance();
    void send(WebRequest request);

private:
    struct Worker;
    Worker* worker = nullptr;
};
