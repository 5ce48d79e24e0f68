#pragma once

#include "Classes/Manager/Reply.h"
#include "engine/scene/node.h"

#include <functional>
#include <string>

// Small requests that several windows share. A window that was closed meanwhile hears of no answer; what the
// answer grants, the player has all the same.
class DataManager {
public:
    using OnReply = std::function<void(const Reply&)>;
    using OnFail = std::function<void()>;  // no answer, or none that can be read

    // The choice in the third anniversary's game; `diamonds` is what it costs.
    static void event3th(Node* window, const std::string& check, int diamonds, OnReply onReply,
                         OnFail onFail = {});
    static void requestItemCodeList(Node* window, OnReply onReply, OnFail onFail);
    static void requestSaveCountPlus(Node* window, OnReply onReply, OnFail onFail = {});
    static void requestSMSAgree(Node* window, bool agrees, const std::string& phoneNumber, OnReply onReply,
                                OnFail onFail = {});
    static void requestResearch(Node* window, int schoolChild, const std::string& schoolName,
                                const std::string& age, OnReply onReply, OnFail onFail = {});

    // Turns an item into a code that another player can enter. The state goes along, so it is an upload like
    // any other (see LoginManager::save); `onDone` gets the answers "r" 1, and -3: the item can't be traded.
    static void requestItemToCode(const std::string& scrambledItemNo, OnReply onDone, OnFail onFail = {});
};
