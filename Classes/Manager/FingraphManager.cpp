/*
 * Forwards an event text to the static Java side and keeps no state of its own.
 */
#include "Classes/Manager/FingraphManager.h"

#include "engine/java/java.h"

FingraphManager* FingraphManager::getInstance() {
    static FingraphManager manager;
    return &manager;
}

void FingraphManager::logEvent(const std::string& text) {
    java::call("com/parvolen/lib/manager/FingraphManager", "fingraphEvent", text);
}
