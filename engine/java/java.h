#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <type_traits>

#include <jni.h>

// Calls to the app's Java side. The signature follows from the C++ types:
//     java::call<int>(java::activity, "checkPackage", name).value_or(0)
namespace java {

inline constexpr const char* activity = "com/parvolen/lib/ActWyrmhollow";  // the app's main class

void setMachine(JavaVM* machine);  // told when the library is loaded
JNIEnv* environment();             // of this thread, attached when needed; null without a machine

std::string toText(JNIEnv* env, jstring text);         // through UTF-16: Java's own UTF-8 differs
jstring toJava(JNIEnv* env, const std::string& text);  // a local reference

template<class R> using Result = std::conditional_t<std::is_void_v<R>, bool, std::optional<R>>;

// Calls a static method. Nothing (or false) when there is no such method or it failed; the log says why.
template<class R = void, class... A> Result<R> call(const char* type, const char* method, const A&... args);

}  // namespace java

#include "engine/java/java.inl"
