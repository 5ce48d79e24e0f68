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
    static void requestSMSAgree(Node* window, bool agrees, const std::string& phoneNumber, OnReply onReply,
                                OnFail onFail = {});
    static void requestResearch(Node* window, int schoolChild, const std::string& schoolName,
                                const std::string& age, OnReply onReply, OnFail onFail = {});

    // Turns an egg into a code that another player can enter, and tells the player how it went; `then` runs
    // when there is one. The state goes along, so it is an upload like any other (see LoginManager::save).
    static constexpr int codePrice = 10;  // diamonds
    static void requestItemToCode(const std::string& scrambledItemNo, std::function<void()> then = {});
    // When no answer came to that, the server is asked before the next state goes up.
    static void settleItemCode();
};
