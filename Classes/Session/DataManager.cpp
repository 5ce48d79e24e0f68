#include "Classes/Session/DataManager.h"

#include "Classes/Session/Request.h"

void DataManager::requestItemCodeList(Node* window, OnReply onReply, OnFail onFail) {
    request(window, "trade/item_code_list.php", {}, std::move(onReply),
            {.failed = std::move(onFail), .says = false});
}

void DataManager::requestSMSAgree(Node* window, bool agrees, const std::string& phoneNumber, OnReply onReply,
                                  OnFail onFail) {
    request(window, "account/users_phone.php", {{"check", agrees ? "1" : "0"}, {"phoneNum", phoneNumber}},
            std::move(onReply), {.failed = std::move(onFail)});
}
