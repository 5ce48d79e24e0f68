#pragma once

#include "Classes/Common/Fight/DuelLayer.h"
#include "Classes/Common/Popup.h"
#include "Classes/Manager/NetworkManager.h"

// The matches that the arena offers. Friends meet in a room, which has a code.
struct Match {
    enum Kind { Solo, Tag, NewRoom, NewTagRoom, JoinRoom, JoinTagRoom };
    Kind kind = Solo;
    std::string code = {};

    bool isTag() const { return kind == Tag || kind == NewTagRoom || kind == JoinTagRoom; }
    bool isFriendly() const { return kind >= NewRoom; }
};

// A match, from the search for an opponent to its result, and among friends as often as both like. Every way
// out leads to the hall.
class ColosseumPopup : public Popup {
public:
    static ColosseumPopup* create(Match match, Duel::Team team) {
        return make<ColosseumPopup>(std::move(match), std::move(team));
    }
    bool init(Match match, Duel::Team team);
    void hide() override;

protected:
    // What a match of another kind does its own way.
    struct Look {
        const char *ground, *title;
        std::string words;  // before the search
    };
    struct Paths {
        const char *ask, *wait;
    };
    virtual Look getLook() const;
    virtual Paths getPaths() const;
    virtual void addParams(Params& params) const {}
    virtual void onMatch(const Reply& reply, Duel& duel, char side) {}  // before the fight
    virtual void showResult(bool won, Dragon* rival);
    virtual void goBack();
    virtual void onLost();  // no answer

    Match match;
    Duel::Team team;
    int room = 0;

private:
    void addTeam();
    void keepRoom(const std::string& code);
    void showCode();
    void onRequestData();
    void poll(const char* path);
    bool onReceiveData(const Reply& reply, char side);  // true: the opponent is still to come
    void fight(const Reply& reply, char side);

    void offerRematch();
    void askForRematch();
    Params roomParams() const;

    Ref<Node> gate;       // what is shown while the player waits
    Ref<Popup> waiting;   // for the other's answer
    bool isOver = false;  // friends may fight again
};
