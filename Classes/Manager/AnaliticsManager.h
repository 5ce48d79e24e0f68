#pragma once

#include <string>

// Tells the analytics service what players do and what goes wrong, through the app's Java side.
class AnaliticsManager {
public:
    static AnaliticsManager* getInstance();
    virtual ~AnaliticsManager() = default;

    static void logEvent(const std::string& name);
    static void logEvent(const std::string& name, const std::string& value);
    static void logError(const std::string& tag, const std::string& function, const std::string& detail);
};
