#include "Classes/Manager/JNIManager.h"

#include "engine/java/java.h"

JNIManager* JNIManager::getInstance() {
    static JNIManager manager;
    return &manager;
}

std::string JNIManager::getPhoneNumber() {
    return java::call<std::string>(java::activity, "getPhoneNumber").value_or("");
}
void JNIManager::onLoadVideo() { java::call(java::activity, "onLoadVideo"); }
