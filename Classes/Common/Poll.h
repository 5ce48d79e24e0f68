#pragma once

#include "Classes/Session/Request.h"

// Asks the server the same again and again, as long as its owner is on the running screen: one request at a
// time, without a busy layer, and after each failure a longer pause. Ends when an answer says so.
//     add(Poll::create("room/state.php", [this] { return Params{{"room", code}}; }, 3,
//                      [this](const Reply& reply) { return !begin(reply); }));
class Poll : public Node {
public:
    using Ask = std::function<Params()>;
    using OnReply = std::function<bool(const Reply& reply)>;  // false: enough

    static Poll* create(std::string path, Ask params, double seconds, OnReply onReply) {
        return make<Poll>(std::move(path), std::move(params), seconds, std::move(onReply));
    }
    bool init(std::string path, Ask params, double seconds, OnReply onReply);

    void askNow();
    void setSilent() { says = false; }  // when the connection is gone

private:
    void wait();

    std::string path;
    Ask params;
    OnReply onReply;
    double pause = 0, longer = 1;
    bool isAsking = false, says = true, hasTold = false;
};
