/*
 * Forwards each request to show or close a web page or banner to the method of the same name on
 * the Java activity, keeping no state.
 */
#include "Classes/Manager/EventManager.h"

#include "Classes/Manager/Util.h"
#include "engine/java/java.h"

EventManager* EventManager::getInstance() {
    static EventManager manager;
    return &manager;
}

void EventManager::showFullscreenWebviewNotic(const std::string& url, bool fixed) {
    // Only notices also pass on the result of getUserNoMD5.
    java::call(java::activity, "showFullscreenWebviewNotic", url, fixed, Util::getUserNoMD5());
}
void EventManager::showFullscreenWebviewPromo(const std::string& url) {
    java::call(java::activity, "showFullscreenWebviewPromo", url);
}
void EventManager::showEventBanner(const std::string& text) {
    java::call(java::activity, "showEventBanner", text);
}
void EventManager::closeEventBanner() { java::call(java::activity, "closeEventBanner"); }
