// What the app's Java side reports while the game runs: a web page was closed, a video has earned diamonds.
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/DBManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/ScreenHooks.h"
#include "Classes/Manager/SoundManager.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Session/InAppPurchase.h"
#include "engine/base/post.h"
#include "engine/java/java.h"

#include <jni.h>

#define ACTIVITY(method) JNICALL Java_com_parvolen_lib_ActWyrmhollow_##method

extern "C" {

// 2: not again today.
JNIEXPORT void ACTIVITY(BannerNoticCloseValue)(JNIEnv*, jclass, jint value) {
    post([=] { GameManager::getInstance()->closeFullscreenWebviewNotic(value); });
}
JNIEXPORT void ACTIVITY(BannerPromoCloseValue)(JNIEnv*, jclass, jint value) {
    post([=] { GameManager::getInstance()->closeFullscreenWebviewPromo(value); });
}

JNIEXPORT void ACTIVITY(CashUpdate)(JNIEnv*, jclass, jint diamonds) {
    auto credit = [=] { return UserStatus::updateCash(diamonds, "chart boost"); };
    InAppPurchase::write([=] { return InAppPurchase::receive({Reward::Diamonds, 0, diamonds}, credit); });
}
// Follows when they were credited.
JNIEXPORT void ACTIVITY(ChartBoostRewardPopup)(JNIEnv*, jclass, jint diamonds) {
    DBManager::whenOpen([=] {
        int64_t balance = UserStatus::getCash();
        screenHooks.tell({text("diamondRewardMessage", diamonds, balance - diamonds, balance)});
    });
}

// What came of a purchase: the diamonds, or the number of the package; 0 when it was cancelled.
JNIEXPORT void ACTIVITY(InAppPurchaseUpdateGem)(JNIEnv*, jclass, jint result) {
    InAppPurchase::completed(result);
}
JNIEXPORT void ACTIVITY(InAppPurchaseTaiwanUpdateGem)(JNIEnv* env, jclass, jstring transaction) {
    InAppPurchase::completed(java::toText(env, transaction));
}

JNIEXPORT void ACTIVITY(PauseBackgroudMusic)(JNIEnv*, jclass) {
    post([] { SoundManager::getInstance()->pauseBackgroundMusic(); });
}
JNIEXPORT void ACTIVITY(ResumeBackgroudMusic)(JNIEnv*, jclass) {
    post([] { SoundManager::getInstance()->resumeBackgroundMusic(); });
}

}  // extern "C"
