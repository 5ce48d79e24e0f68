#pragma once

#include "Classes/Manager/Reply.h"

#include <array>
#include <string>
#include <vector>

class Dragon;

// The war of the realms: how it stands, as the server tells, and what the player has in it. Who asks the
// server does so through Classes/Common/WarRequest.h.
//
// Its fields go by the numbers 1 to 6. A flag's place is a field of the enemy's realm, or 7 to 12 for one of
// its own side's; 0: there is none.
class WarManager {
public:
    static WarManager* getInstance();
    static void removeInstance();  // empties it: an old map may still look at it while it fades

    static constexpr int fields = 6;
    static const char* nameOf(int field);  // the key of its text
    enum Side { Light = 1, Dark };

    int warNo = 0;
    bool warCreated = false;  // it is announced
    bool warStarted = false, warEnded = false;
    bool warStatus = false;      // the player takes part
    bool resultPending = false;  // the server counts the player in, who never joined on this device
    bool prologueSeen = false;
    bool resultSeen = false;
    bool joinError = false;  // the player has joined a war that doesn't go on: the title lets nobody in
    int warCost = 10;        // diamonds, of joining

    struct Realm {
        int users = 0, mostUsers = 0, source = 0, kills = 0, traps = 0;
        int flag = 0, bufFlag = 0;
    };
    Realm light, dark;
    Realm& realm(int side) { return side == Dark ? dark : light; }
    const Realm& realm(int side) const { return side == Dark ? dark : light; }
    int winner() const;  // a side, or 0: neither
    bool isWon() const { return warSide && winner() == warSide; }

    // The player.
    int warSide = 0;                           // 1 light, 2 dark
    int ranking = 0, kills = 0, source = 0;    // 0 is the first place
    std::array<int, fields> bombs{}, traps{};  // the items that lie in the player's own fields
    struct KilledUser {
        int position, point;  // the rank
        std::string nick;
        int fieldNo;
        int userNo;  // below 0: no player, but the enemy's item of that number
        int itemNo;  // the player's
    };
    std::vector<KilledUser> killedUsers;  // what the bombs and traps have done since the last report

    std::array<bool, 2> isPanelHidden{};  // of light's and dark's figures on the map, as the player likes it

    // What the flag of the player's side adds on a field.
    struct Buf {
        bool source, money;
    };
    Buf determineBuf(int field) const;
    int luckyField() const;  // the one that a mission names

    // --- what the server tells
    void read(const Reply& reply);  // all that a reply to signing in or starting tells of the war
    // After that: lets go of a war that is over, or sets the join error. Without any war there is none to
    // have joined; when the server wasn't reached, nobody knows.
    void checkJoined();
    void initVars(const Reply& war);  // from "war_data": takes over what is in it
    void readFigures(const Reply& war);
    // On a device that the player signs in on: brings back what the player's state doesn't have of the war.
    [[nodiscard]] static bool restore(const Reply& reply);

    // The server's clock, in seconds; it goes on by itself.
    void setServerTime(double seconds);
    double getServerTime() const;
    int64_t secondsToStart() const;  // 0 or less: it is time
    bool hasBegun() const { return warStarted || (startTime > 0 && secondsToStart() <= 0); }
    bool isFought() const { return warStarted && warStatus; }  // with the player in it
    bool hasEndTime() const { return endTime > 0; }
    int64_t secondsToEnd() const;  // likewise; only with an end time
    bool isOver() const { return warEnded || (hasEndTime() && secondsToEnd() <= 0); }

    // --- what the player has in it
    static int getWarPoint();
    [[nodiscard]] static bool setMyWarPoint(int points);
    static bool updateWarPoint(int change);  // more than 300 at once count as none
    static int getWarMoney();
    [[nodiscard]] static bool updateWarMoney(int change);
    static bool getMyWarStatus(int warNo);  // the player has joined it on this device
    static bool getMyWarStatus2();          // the newest one
    [[nodiscard]] static bool updateMyWarStatus(int warNo, bool joined);
    [[nodiscard]] bool join(int side);  // pays for it; the server has let the player in
    [[nodiscard]] static bool resetWarData();
    [[nodiscard]] static bool deleteWarTable();
    [[nodiscard]] static bool leave();  // both of these
    // A bomb or a trap holds a dragon for so many seconds. healDragons() lets those go whose time has come,
    // and who has fainted elsewhere at once.
    static void hurtDragon(int tag, bool isTrap, int seconds);
    static void healDragons();
    // Or at once, for diamonds: one, and one more for every ten minutes that it would take.
    int priceOfCure(const Dragon& dragon) const;
    int64_t secondsToCure(const Dragon& dragon) const;
    [[nodiscard]] static bool cureDragon(int tag, int price);

private:
    int64_t secondsTo(double time) const;

    bool isKnown = false;                          // the server has told whether there is one
    double startTime = 0, endTime = 0, ahead = 0;  // of the device's clock
};
