#include "Classes/Manager/WebClient.h"

#include "engine/base/post.h"
#include "engine/files/files.h"
#include "engine/net/certificates.h"
#include "engine/scene/scene.h"

#include <curl/curl.h>
#include <openssl/ssl.h>

#include <atomic>
#include <condition_variable>
#include <cstdio>
#include <deque>
#include <memory>
#include <mutex>
#include <optional>
#include <thread>

#include <linux/sockios.h>
#include <sys/ioctl.h>
#include <unistd.h>

namespace {

// What is taken into memory is limited: a longer reply is no reply.
size_t appendTo(char* bytes, size_t size, size_t count, void* text) {
    auto* body = static_cast<std::string*>(text);
    if (body->size() + size * count > WebClient::longestReply) return 0;
    body->append(bytes, size * count);
    return size * count;
}

size_t writeTo(char* bytes, size_t size, size_t count, void* file) {
    return std::fwrite(bytes, size, count, static_cast<std::FILE*>(file)) * size;
}

// Hands the percentage to the engine thread; a frame that comes late gets the latest only.
class Progress {
public:
    explicit Progress(std::function<void(float)> callback) : onProgress(std::move(callback)) {}

    static int changed(void* context, curl_off_t total, curl_off_t now, curl_off_t, curl_off_t) {
        auto& self = **static_cast<std::shared_ptr<Progress>*>(context);
        self.percent = total > 0 ? 100.0f * static_cast<float>(now) / static_cast<float>(total) : 0.0f;
        if (self.onProgress && !self.posted.exchange(true))
            post([kept = *static_cast<std::shared_ptr<Progress>*>(context)] {
                kept->posted = false;
                kept->onProgress(kept->percent);
            });
        return 0;
    }

private:
    std::function<void(float)> onProgress;
    std::atomic<float> percent = 0;
    std::atomic<bool> posted = false;
};

// One transfer with libcurl.
class Transfer {
public:
    explicit Transfer(const WebRequest& what) : request(what), handle(curl_easy_init()) {
        for (auto& line : request.headers) headers = curl_slist_append(headers, line.c_str());
        set(CURLOPT_URL, request.url.c_str());
        set(CURLOPT_ERRORBUFFER, error);
        set(CURLOPT_NOSIGNAL, 1L);
        set(CURLOPT_PROTOCOLS, static_cast<long>(CURLPROTO_HTTP | CURLPROTO_HTTPS));
        set(CURLOPT_FORBID_REUSE, 1L);
        set(CURLOPT_CLOSESOCKETFUNCTION, closeSocket);
        set(CURLOPT_CLOSESOCKETDATA, this);
        set(CURLOPT_SSL_CTX_FUNCTION, leaveQuietly);
        set(CURLOPT_CONNECTTIMEOUT, WebClient::timeout);
        if (headers) set(CURLOPT_HTTPHEADER, headers);
        if (const std::string& trusted = trustedCertificates(); !trusted.empty()) {
            curl_blob certificates{const_cast<char*>(trusted.data()), trusted.size(), CURL_BLOB_NOCOPY};
            set(CURLOPT_CAINFO_BLOB, &certificates);
        }
    }
    ~Transfer() {
        curl_slist_free_all(headers);
        curl_easy_cleanup(handle);
    }

    WebResponse run() {
        WebResponse response;
        set(CURLOPT_TIMEOUT, WebClient::timeout);
        set(CURLOPT_WRITEFUNCTION, appendTo);
        set(CURLOPT_WRITEDATA, &response.body);
        if (request.type == WebRequest::Get || request.type == WebRequest::Delete)
            set(CURLOPT_FOLLOWLOCATION, 1L);
        if (request.type == WebRequest::Post || request.type == WebRequest::Put) {
            set(CURLOPT_POST, 1L);
            set(CURLOPT_POSTFIELDS, request.body.data());
            set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.body.size()));
        }
        if (request.type == WebRequest::Put) set(CURLOPT_CUSTOMREQUEST, "PUT");
        if (request.type == WebRequest::Delete) set(CURLOPT_CUSTOMREQUEST, "DELETE");
        finish(response, curl_easy_perform(handle));
        return response;
    }

    // The file takes its name only once it is whole.
    WebResponse download() {
        WebResponse response;
        std::string name = request.url.substr(request.url.find_last_of("/\\") + 1);
        std::string path = request.folder + name, part = path + ".part";
        bool named = !name.empty() && name != "." && name != "..";
        std::FILE* file =
            named && files::makeFolder(request.folder) ? std::fopen(part.c_str(), "wb") : nullptr;
        if (!file) {
            response.error = "can't write " + part;
            return response;
        }
        auto progress = std::make_shared<Progress>(request.onProgress);
        set(CURLOPT_WRITEFUNCTION, writeTo);
        set(CURLOPT_WRITEDATA, file);
        set(CURLOPT_NOPROGRESS, 0L);
        set(CURLOPT_XFERINFOFUNCTION, Progress::changed);
        set(CURLOPT_XFERINFODATA, &progress);
        set(CURLOPT_LOW_SPEED_LIMIT, 1L);
        set(CURLOPT_LOW_SPEED_TIME, WebClient::timeout);
        set(CURLOPT_FAILONERROR, 1L);
        finish(response, curl_easy_perform(handle));
        bool written = std::fclose(file) == 0;
        if (response.succeeded && !(written && std::rename(part.c_str(), path.c_str()) == 0)) {
            response.succeeded = false;
            response.error = "can't write " + path;
        }
        if (!response.succeeded) files::remove(part);
        return response;
    }

private:
    template<class T> void set(CURLoption option, T value) { curl_easy_setopt(handle, option, value); }

    void finish(WebResponse& response, CURLcode result) {
        long code = 0;
        curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &code);
        if (code > 0) response.code = static_cast<int>(code);
        curl_off_t sent = 0;
        curl_easy_getinfo(handle, CURLINFO_SIZE_UPLOAD_T, &sent);
        bool hasLeft = static_cast<size_t>(sent) == request.body.size() && unconfirmed == 0;
        response.succeeded = result == CURLE_OK && code == 200;
        response.isUnanswered = code == 200 ? !response.succeeded : code <= 0 && hasLeft;
        if (result != CURLE_OK) response.error = *error ? error : curl_easy_strerror(result);
    }

    // What has left this device isn't with the other yet: a connection can die unnoticed.
    static int closeSocket(void* transfer, curl_socket_t socket) {
        int& left = static_cast<Transfer*>(transfer)->unconfirmed;
        if (ioctl(socket, SIOCOUTQ, &left) != 0) left = 1;
        return close(socket);
    }

    // A goodbye at the end of an encrypted connection would be what isn't confirmed.
    static CURLcode leaveQuietly(CURL*, void* tls, void*) {
        SSL_CTX_set_quiet_shutdown(static_cast<SSL_CTX*>(tls), 1);
        return CURLE_OK;
    }

    const WebRequest& request;
    CURL* handle;
    int unconfirmed = 1;  // how many bytes, when the last connection ended
    curl_slist* headers = nullptr;
    char error[CURL_ERROR_SIZE] = "";
};

WebResponse carryOut(const WebRequest& request) {
    Transfer transfer(request);
    return request.type == WebRequest::Download ? transfer.download() : transfer.run();
}

}  // namespace

struct WebClient::Worker {
    Worker() {
        std::thread([this] { work(); }).detach();
    }

    void add(WebRequest request) {
        {
            std::lock_guard guard(lock);
            requests.push_back(std::move(request));
            if (!errand) errand.emplace();
        }
        wake.notify_one();
    }

    void work() {
        for (;;) {
            auto request = std::make_shared<WebRequest>();
            {
                std::unique_lock guard(lock);
                wake.wait(guard, [this] { return !requests.empty(); });
                *request = std::move(requests.front());
                requests.pop_front();
            }
            auto response = std::make_shared<WebResponse>(carryOut(*request));
            // Given away whole: what the closures hold belongs to the engine thread.
            post([this, answer = Answer{std::move(request), std::move(response)}]() mutable {
                answers.push_back(std::move(answer));
                if (answers.size() == 1) tellNext();
            });
            std::lock_guard guard(lock);
            if (requests.empty()) errand.reset();
        }
    }

    // On the engine thread: one a frame, so that a burst of answers doesn't make a long one.
    void tellNext() {
        if (lastFrame == Director::get().frameNumber()) return post([this] { tellNext(); });
        lastFrame = Director::get().frameNumber();
        Answer answer = std::move(answers.front());
        answers.pop_front();
        if (!answers.empty()) post([this] { tellNext(); });
        if (answer.request->onResponse) answer.request->onResponse(*answer.response);
    }

    struct Answer {
        std::shared_ptr<WebRequest> request;
        std::shared_ptr<WebResponse> response;
    };
    std::mutex lock;
    std::condition_variable wake;
    std::deque<WebRequest> requests;
    std::optional<Errand> errand;  // until all of them are answered
    std::deque<Answer> answers;    // the engine thread's
    unsigned lastFrame = 0;
};

WebClient* WebClient::getInstance() {
    static WebClient* instance = new WebClient;
    return instance;
}

void WebClient::send(WebRequest request) {
    if (!worker) {
        curl_global_init(CURL_GLOBAL_DEFAULT);
        worker = new Worker;
    }
    worker->add(std::move(request));
}
