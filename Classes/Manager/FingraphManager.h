#pragma once

#include <string>

// Tells the Fingraph analytics service of an event, through the app's Java side.
class FingraphManager {
public:
    static FingraphManager* getInstance();
    virtual ~FingraphManager() = default;

    static void logEvent(const std::string& text);
};
