#pragma once

#include "Classes/Manager/Reply.h"
#include "engine/scene/node.h"

#include <functional>
#include <string>

// Small requests of single windows. One that was closed meanwhile hears of no answer.
class DataManager {
public:
    using OnReply = std::function<void(const Reply&)>;
    using OnFail = std::function<void()>;  // no answer, or none that can be read

    static void requestItemCodeList(Node* window, OnReply onReply, OnFail onFail = {});
    static void requestSMSAgree(Node* window, bool agrees, const std::string& phoneNumber, OnReply onReply,
                                OnFail onFail = {});
};
