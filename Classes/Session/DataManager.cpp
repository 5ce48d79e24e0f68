#include "Classes/Session/DataManager.h"

#include "Classes/Manager/NetworkManager.h"
#include "Classes/Manager/ScreenHooks.h"

static void callAPIFunc(Node* window, const char* path, Params params, DataManager::OnReply onReply,
                        DataManager::OnFail onFail, bool says = true) {
    auto failed = whileAlive(window, std::move(onFail));
    auto answered = [=](const Reply& reply) mutable {
        if (reply.isReadable()) return onReply(reply);
        failed();
        if (says) screenHooks.notice("networkError2");
    };
    NetworkManager::getInstance()->loadJson(path, std::move(params), whileAlive(window, answered), failed,
                                            true, says);
}

void DataManager::requestItemCodeList(Node* window, OnReply onReply, OnFail onFail) {
    callAPIFunc(window, "trade/item_code_list.php", {}, std::move(onReply), std::move(onFail), false);
}

void DataManager::requestSMSAgree(Node* window, bool agrees, const std::string& phoneNumber, OnReply onReply,
                                  OnFail onFail) {
    callAPIFunc(window, "account/users_phone.php", {{"check", agrees ? "1" : "0"}, {"phoneNum", phoneNumber}},
                std::move(onReply), std::move(onFail));
}
