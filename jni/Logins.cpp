// What the app's Java side calls when a platform or partner has said who the player is. On any thread.
#include "Classes/Intro/SnsLoginManager.h"
#include "engine/base/post.h"
#include "engine/java/java.h"

static void done(JNIEnv* env, Partner partner, jstring id, std::string second = "") {
    if (!id) return;
    post([=, id = java::toText(env, id)] { SnsLoginManager::onLoginDone(partner, id, second); });
}

extern "C" {

JNIEXPORT void JNICALL Java_com_parvolen_lib_ActWyrmhollow_LoginFacebookDone(JNIEnv* env, jclass,
                                                                             jstring id) {
    done(env, Partner::Facebook, id);
}
JNIEXPORT void JNICALL Java_com_parvolen_lib_ActWyrmhollow_LoginGooglePlusDone(JNIEnv* env, jclass,
                                                                               jstring id, jstring oldId) {
    if (oldId) done(env, Partner::GooglePlus, id, java::toText(env, oldId));
}
JNIEXPORT void JNICALL Java_com_parvolen_lib_ActWyrmhollow_LoginAmazonDone(JNIEnv* env, jclass, jstring id) {
    done(env, Partner::Amazon, id);
}
JNIEXPORT void JNICALL Java_com_parvolen_lib_ActPellwickLogin_LoginPellwickDone(JNIEnv* env, jclass,
                                                                                jstring id, jstring loginId) {
    if (loginId) done(env, Partner::Pellwick, id, java::toText(env, loginId));
}
JNIEXPORT void JNICALL Java_com_parvolen_lib_ActWyrmhollow_LoginTovrastelDone(JNIEnv* env, jclass,
                                                                              jstring id) {
    done(env, Partner::Tovrastel, id);
}

}  // extern "C"
