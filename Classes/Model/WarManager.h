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

    void initVars(const Reply& war);  // from "war_data": takes over what is in it

    // The server's clock, in seconds; it goes on by itself.
    void setServerTime(double seconds);
    double getServerTime() const;
    int64_t secondsToStart() const;  // 0 or less: it is time

    static bool getMyWarStatus(int warNo);  // the player has joined it on this device

private:
    double startTime = 0, ahead = 0;  // of the device's clock
};
