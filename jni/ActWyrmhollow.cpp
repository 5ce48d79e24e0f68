// What the app's activity calls: there is a surface to draw on, a frame is due, somebody touches or types.
#include "Classes/Common/AppDelegate.h"
#include "engine/base/clock.h"
#include "engine/base/events.h"
#include "engine/base/post.h"
#include "engine/base/watch.h"
#include "engine/draw/renderer.h"
#include "engine/files/files.h"
#include "engine/java/java.h"
#include "engine/scene/scene.h"
#include "engine/ui/keyboard.h"

#include <chrono>
#include <utility>

#define ACTIVITY(method) JNICALL Java_com_parvolen_lib_ActWyrmhollow_##method

using Time = std::chrono::steady_clock;

static AppDelegate* application = nullptr;  // from the first surface to the end of the process
static Time::time_point lastFrame;

extern "C" {

JNIEXPORT jint JNICALL JNI_OnLoad(JavaVM* machine, void*) {
    java::setMachine(machine);
    return JNI_VERSION_1_4;
}

// --- on the thread that draws: the engine thread ----------------------------------------------------------

JNIEXPORT void ACTIVITY(setFolders)(JNIEnv* env, jclass, jstring packaged, jstring writable) {
    files::setPackage(java::toText(env, packaged));
    files::setWritable(java::toText(env, writable));
}

// The first surface starts the game; a later one has lost all that was drawn on those before it.
JNIEXPORT void ACTIVITY(surfaceCreated)(JNIEnv*, jclass, jint width, jint height) {
    Director::get().setFrameSize({static_cast<float>(width), static_cast<float>(height)});
    lastFrame = Time::now();
    if (!application) {
        keyboard::onOpen = [](KeyboardType type, bool suggestWords) {
            java::call(java::activity, "showKeyboard", static_cast<int32_t>(type), suggestWords);
        };
        keyboard::onClose = [] { java::call(java::activity, "hideKeyboard"); };
        application = new AppDelegate;
        application->launch();
        return;
    }
    Renderer::get().surfaceLost();
    events::tell("event_come_to_foreground");
}

JNIEXPORT void ACTIVITY(surfaceChanged)(JNIEnv*, jclass, jint width, jint height) {
    Director::get().setFrameSize({static_cast<float>(width), static_cast<float>(height)});
}

JNIEXPORT void ACTIVITY(frame)(JNIEnv*, jclass, jboolean drawn) {
    Watch watch("a frame");
    std::chrono::duration<double> passed = Time::now() - std::exchange(lastFrame, Time::now());
    Director::get().frame(Clock::isStepped() ? AppDelegate::frameSeconds : passed.count());
    if (drawn) Director::get().draw(Renderer::get());
}

// The activity also comes and goes before there is a surface.
JNIEXPORT void ACTIVITY(onPause)(JNIEnv*, jclass) {
    if (application) application->enterBackground();
}

JNIEXPORT void ACTIVITY(onResume)(JNIEnv*, jclass) {
    lastFrame = Time::now();
    if (application) application->enterForeground();
}

// --- on any thread ----------------------------------------------------------------------------------------

JNIEXPORT void ACTIVITY(touchBegan)(JNIEnv*, jclass, jfloat x, jfloat y) {
    post([=] { Director::get().touchBegan({x, y}); });
}
JNIEXPORT void ACTIVITY(touchMoved)(JNIEnv*, jclass, jfloat x, jfloat y) {
    post([=] { Director::get().touchMoved({x, y}); });
}
JNIEXPORT void ACTIVITY(touchEnded)(JNIEnv*, jclass, jfloat x, jfloat y) {
    post([=] { Director::get().touchEnded({x, y}); });
}
JNIEXPORT void ACTIVITY(touchCancelled)(JNIEnv*, jclass) {
    post([] { Director::get().touchCancelled(); });
}
JNIEXPORT void ACTIVITY(backKey)(JNIEnv*, jclass) {
    post([] { Director::get().backKey(); });
}

JNIEXPORT void ACTIVITY(typed)(JNIEnv* env, jclass, jstring text) {
    post([text = java::toText(env, text)] { keyboard::typed(text); });
}
JNIEXPORT void ACTIVITY(erased)(JNIEnv*, jclass) { post(keyboard::erased); }
JNIEXPORT void ACTIVITY(returned)(JNIEnv*, jclass) { post(keyboard::returned); }
JNIEXPORT void ACTIVITY(keyboardHidden)(JNIEnv*, jclass) {
    post([] { keyboard::close(keyboard::target()); });
}

// An alarm went off while the game runs: nothing to do.
JNIEXPORT void ACTIVITY(responseAlarm)(JNIEnv*, jclass, jstring, jstring) {}

}  // extern "C"
