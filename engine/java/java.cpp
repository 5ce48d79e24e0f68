/*
 * Carries calls from C++ to static Java methods and text both ways. The machine must be set first:
 * that also fetches the activity's class loader, which later calls use to find classes from any
 * thread. A call then gets its thread's environment, finds class and method, converts the
 * arguments, and turns the result into a C++ value before the local references go. A Java
 * exception is cleared and logged on the way and leaves the caller without a result.
 */
#include "engine/java/java.h"

#include "engine/base/text.h"

#include <vector>

namespace java {

static JavaVM* machine = nullptr;

// Threads of our own see only the platform's classes; the activity's loader sees the app's too.
static jobject loader = nullptr;

JNIEnv* environment() {
    if (!machine) return nullptr;
    void* env = nullptr;
    // Java's own threads and those attached earlier end here, so they never reach the detaching
    // below.
    if (machine->GetEnv(&env, JNI_VERSION_1_4) == JNI_OK) return static_cast<JNIEnv*>(env);

    struct Attached {
        ~Attached() { machine->DetachCurrentThread(); }
    };
#ifdef __ANDROID__
    // Android's jni.h declares this parameter as JNIEnv**, the desktop's as void**.
    auto place = reinterpret_cast<JNIEnv**>(&env);
#else
    auto place = &env;
#endif
    if (machine->AttachCurrentThread(place, nullptr) != JNI_OK) return nullptr;
    // Made only on threads that were attached here; its destructor detaches them at their end, as
    // the machine demands of a native thread.
    thread_local Attached untilThreadEnds;
    return static_cast<JNIEnv*>(env);
}

// --- text -------------------------------------------------------------------------------------------------

std::string toText(JNIEnv* env, jstring text) {
    if (!text) return "";
    std::u16string units(static_cast<size_t>(env->GetStringLength(text)), u'\0');
    // Copies the units out, so there is nothing to release afterwards.
    env->GetStringRegion(text, 0, static_cast<jsize>(units.size()), reinterpret_cast<jchar*>(units.data()));
    return fromUtf16(units);
}

jstring toJava(JNIEnv* env, const std::string& text) {
    std::u16string units = toUtf16(text);
    return env->NewString(reinterpret_cast<const jchar*>(units.data()), static_cast<jsize>(units.size()));
}

// --- calls ------------------------------------------------------------------------------------------------

// Takes the exception away and tells what it was; empty when there was none.
static std::string takeException(JNIEnv* env) {
    jthrowable exception = env->ExceptionOccurred();
    if (!exception) return "";
    // Has to come before the calls below: JNI allows hardly any while an exception is pending. As
    // toString may throw as well, there is a second check after it.
    env->ExceptionClear();
    jmethodID toString =
        env->GetMethodID(env->FindClass("java/lang/Object"), "toString", "()Ljava/lang/String;");
    auto text = static_cast<jstring>(env->CallObjectMethod(exception, toString));
    if (!env->ExceptionCheck()) return toText(env, text);
    env->ExceptionClear();
    return "an exception";
}

void setMachine(JavaVM* to) {
    machine = to;
    JNIEnv* env = environment();
    if (!env) return;
    env->PushLocalFrame(8);
    jclass type = env->FindClass(activity);
    if (type) {
        jmethodID getLoader =
            env->GetMethodID(env->GetObjectClass(type), "getClassLoader", "()Ljava/lang/ClassLoader;");
        // A local reference would end with the frame and hold on this thread only, so the loader
        // is kept as a global one. If the class isn't found it stays null, and findClass() uses
        // the plain search.
        loader = env->NewGlobalRef(env->CallObjectMethod(type, getLoader));
    }
    if (std::string problem = takeException(env); !problem.empty()) logLine("Java: no activity: " + problem);
    env->PopLocalFrame(nullptr);
}

static jclass findClass(JNIEnv* env, std::string name) {
    if (!loader) return env->FindClass(name.c_str());
    // loadClass wants dots where JNI has slashes: "java/lang/String" becomes "java.lang.String".
    // An unknown class leaves an exception pending, which inner::call() takes and logs.
    for (char& letter : name)
        if (letter == '/') letter = '.';
    jmethodID load =
        env->GetMethodID(env->GetObjectClass(loader), "loadClass", "(Ljava/lang/String;)Ljava/lang/Class;");
    return static_cast<jclass>(env->CallObjectMethod(loader, load, toJava(env, name)));
}

static jvalue toJava(JNIEnv* env, const inner::Value& value) {
    jvalue result{};
    if (auto it = std::get_if<bool>(&value)) result.z = *it;
    else if (auto it = std::get_if<int32_t>(&value)) result.i = *it;
    else if (auto it = std::get_if<int64_t>(&value)) result.j = *it;
    else if (auto it = std::get_if<float>(&value)) result.f = *it;
    else if (auto it = std::get_if<double>(&value)) result.d = *it;
    else if (auto it = std::get_if<std::string>(&value)) result.l = toJava(env, *it);
    return result;
}

static inner::Value callMethod(JNIEnv* env, jclass type, jmethodID method, char result, const jvalue* args) {
    switch (result) {
    // Compared so that the result holds a bool, as jboolean is an unsigned byte.
    case 'Z': return env->CallStaticBooleanMethodA(type, method, args) != JNI_FALSE;
    case 'I': return static_cast<int32_t>(env->CallStaticIntMethodA(type, method, args));
    case 'J': return static_cast<int64_t>(env->CallStaticLongMethodA(type, method, args));
    case 'F': return env->CallStaticFloatMethodA(type, method, args);
    case 'D': return env->CallStaticDoubleMethodA(type, method, args);
    case 'V': env->CallStaticVoidMethodA(type, method, args); return {};
    default: break;
    }
    // Whatever isn't listed above is taken for a String, so a method called this way may return no
    // other kind of object.
    auto text = static_cast<jstring>(env->CallStaticObjectMethodA(type, method, args));
    if (!text || env->ExceptionCheck()) return {};
    return toText(env, text);
}

std::optional<inner::Value> inner::call(const char* type, const char* method, const char* signature,
                                        std::initializer_list<Value> args) {
    JNIEnv* env = environment();
    if (!env) return {};
    // Room for one string per argument and for the class, names and exception texts around them.
    env->PushLocalFrame(static_cast<jint>(args.size()) + 16);  // every reference made below goes with it
    std::optional<Value> result;
    jclass in = findClass(env, type);
    if (jmethodID found = in ? env->GetStaticMethodID(in, method, signature) : nullptr) {
        std::vector<jvalue> sent;
        for (const Value& arg : args) sent.push_back(toJava(env, arg));
        // The letter after the closing bracket is the return type: "(I)V" gives 'V'.
        result = callMethod(env, in, found,
                            std::string_view(signature).substr(std::string_view(signature).find(')'))[1],
                            sent.data());
    }
    // Must come before the frame is popped, as it makes local references itself. A number returned
    // along with an exception means nothing, so the result is dropped.
    if (std::string problem = takeException(env); !problem.empty()) {
        logLine(std::string("Java: ") + type + "." + method + signature + ": " + problem);
        result.reset();
    }
    env->PopLocalFrame(nullptr);
    return result;
}

}  // namespace java
