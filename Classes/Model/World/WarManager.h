#pragma once

#include "Classes/Manager/Reply.h"

// How the war of the realms stands, as the server tells of it.
class WarManager {
public:
    static WarManager* getInstance();
    static void removeInstance();

    int warNo = 0;
    bool warCreated = false;  // it is announced
    bool warStarted = false, warEnded = false;
    bool warStatus = false;      // the player takes part
    bool resultPending = false;  // the server counts the player in, who never joined on this device
    bool prologueSeen = false;
    int lightUsers = 0, darkUsers = 0;
    int warSide = 0;                         // the player's: 1 light, 2 dark
    int ranking = 0, kills = 0, source = 0;  // the player's; 0 is the first place
    bool resultSeen = false;
    int warCost = 0;           // of joining
    int pendingWarItemNo = 0;  // chosen in the bag, to be placed on the war's map; 0: none
    bool joinError = false;    // the player has joined a war that doesn't go on: the title lets nobody in

    void read(const Reply& reply);  // all that a reply to signing in or starting tells of the war
    // After that, or when the server wasn't reached: lets go of a war that is over, or sets the join error.
    // Without any war there is none to have joined.
    void checkJoined();
    void initVars(const Reply& war);  // from "war_data": takes over what is in it

    // The server's clock, in seconds; it goes on by itself.
    void setServerTime(double seconds);
    double getServerTime() const;
    int64_t secondsToStart() const;  // 0 or less: it is time

    static int getWarMoney();
    static bool getMyWarStatus(int warNo);  // the player has joined it on this device
    static bool getMyWarStatus2();          // the newest one
    [[nodiscard]] static bool resetWarData();
    [[nodiscard]] static bool deleteWarTable();

private:
    bool isKnown = false;             // the server has told whether there is one
    double startTime = 0, ahead = 0;  // of the device's clock
};
