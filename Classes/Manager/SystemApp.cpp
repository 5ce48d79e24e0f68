#include "Classes/Manager/SystemApp.h"

#include "engine/files/files.h"
#include "engine/java/java.h"

using std::string;

template<class R, class... A> static R ask(const char* method, const A&... args) {
    return java::call<R>(java::activity, method, args...).value_or(R());
}
template<class... A> static void request(const char* method, const A&... args) {
    java::call(java::activity, method, args...);
}

SystemApp* SystemApp::sharedSystem() {
    static SystemApp system;
    return &system;
}

bool SystemApp::checkSDCard() { return ask<bool>("checkSDCard"); }
int64_t SystemApp::getMemorySize() { return ask<int64_t>("getMemorySize"); }
string SystemApp::getExternalPath() { return ask<string>("getExternalPath"); }
int SystemApp::getVersionCode() { return ask<int>("getVersionCode"); }
string SystemApp::getVersionName() { return ask<string>("getVersionName"); }
string SystemApp::getMarketName() { return ask<string>("getMarketName"); }
bool SystemApp::checkrequestPackage(const string& name) { return ask<int>("checkPackage", name) != 0; }

void SystemApp::requestMarket(const string& first, const string& second) {
    request("requestMarket", first, second);
}
void SystemApp::requestKakao(const string& invitation) { request("requestKakao", invitation); }
void SystemApp::requestFacebook(const string& invitation) { request("requestFacebook", invitation); }
void SystemApp::requestNewVersion(const string& url) { request("requestNewVersion", url); }
void SystemApp::requestReview(const string& url) { request("requestReview", url); }
void SystemApp::showSnsFriendList() { request("showSnsFriendList"); }

void SystemApp::requestAlarm(const string& first, const string& second, const string& third, int fourth,
                             int fifth) {
    request("requestAlarm", first, second, third, fourth, fifth);
}
void SystemApp::requestAlarmCancel(const string& text) { request("requestAlarmCancel", text); }
void SystemApp::loadClosePopup(const string& image, const string& link) {
    request("loadClosePopup", image, link);
}
void SystemApp::showClosePopup(const string& first, const string& second) {
    request("showClosePopup", first, second);
}
void SystemApp::showAdmob() { request("showAdmob"); }
void SystemApp::closeAdmob() { request("closeAdmob"); }

string dataRoot() {
    string external = SystemApp::checkSDCard() ? SystemApp::getExternalPath() : "";
    return external.empty() ? files::writable() : external;
}
