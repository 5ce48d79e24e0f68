#pragma once

#include <string>

// The device's phone number and its rewarded videos, through the app's Java side.
class JNIManager {
public:
    static JNIManager* getInstance();
    virtual ~JNIManager() = default;

    static std::string getPhoneNumber();
    static void onLoadVideo();
};
