#include "Classes/Manager/AnaliticsManager.h"

#include "engine/java/java.h"

static constexpr const char* service = "com/parvolen/lib/manager/AnaliticsManager";

AnaliticsManager* AnaliticsManager::getInstance() {
    static AnaliticsManager manager;
    return &manager;
}

void AnaliticsManager::logEvent(const std::string& name) { java::call(service, "logEvent", name); }
void AnaliticsManager::logEvent(const std::string& name, const std::string& value) {
    java::call(service, "logEvent", name, value);
}
void AnaliticsManager::logError(const std::string& tag, const std::string&, const std::string& detail) {
    java::call(service, "logError", tag, detail);  // the service has no place for the function
}
