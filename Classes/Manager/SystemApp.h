#pragma once

#include <cstdint>
#include <string>

// What the game asks of the device and of the store it came from, through the app's Java side. Nothing is
// kept here; what the Java side can't answer is empty, 0 or false.
class SystemApp {
public:
    static SystemApp* sharedSystem();

    // --- the device and the app
    static bool checkSDCard();  // true when there is external storage
    static int64_t getMemorySize();
    static std::string getExternalPath();  // ends in "/"
    static int getVersionCode();
    // App version 401 brought the spirits, the castle in the sky and the chat.
    static bool hasSkyUpdate() { return getVersionCode() > 400; }
    static std::string getVersionName();
    static std::string getMarketName();  // "MARKET", "TSTORE", "TAIWAN" ...: the store edition
    static bool checkrequestPackage(const std::string& name);  // true when that app is installed

    // --- other apps and pages
    static void requestMarket(const std::string& first, const std::string& second);
    static void requestKakao(const std::string& invitation);
    static void requestFacebook(const std::string& invitation);
    static void requestNewVersion(const std::string& url);
    static void requestReview(const std::string& url);
    static void showSnsFriendList();

    // --- alarms and advertisements
    static void requestAlarm(const std::string& first, const std::string& second, const std::string& third,
                             int fourth, int fifth);
    static void requestAlarmCancel(const std::string& text);
    static void loadClosePopup(const std::string& image, const std::string& link);
    static void showClosePopup(const std::string& first, const std::string& second);
    static void showAdmob();
    static void closeAdmob();

    // Marks for an advertiser that is no longer told of them.
    static void requestMobilAppTrackingMeasure(const std::string&) {}
    static void requestMobilAppTracking(int) {}
};

// The folder for all that the game downloads and unpacks, with "/" at its end. Storage can come and go: ask
// again each time.
std::string dataRoot();
