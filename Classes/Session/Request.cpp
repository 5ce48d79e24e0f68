#include "Classes/Session/Request.h"

#include "Classes/Manager/ScreenHooks.h"

void request(Node* owner, const std::string& path, Params params, std::function<void(const Reply&)> onReply,
             RequestOptions options) {
    auto failed = whileAlive(owner, [failed = options.failed] {
        if (failed) failed();
    });
    auto answered = [=, says = options.says](const Reply& reply) mutable {
        if (!reply.isReadable()) {
            failed();
            if (says) screenHooks.notice("networkError2");
        } else if (onReply) onReply(reply);
    };
    options.failed = failed;
    NetworkManager::getInstance()->loadJson(path, std::move(params), whileAlive(owner, answered),
                                            std::move(options));
}

Params repeatable(Params params, const std::string& key) {
    if (NetworkManager::knowsKeys()) params.emplace_back("key", key);
    return params;
}
