#include "desktop/machine.h"

#include "desktop/phone.h"
#include "engine/java/java.h"

#include <clocale>
#include <iterator>

#if __has_feature(address_sanitizer)
#include <sanitizer/lsan_interface.h>

// What Java takes while it starts is kept for good and found by no pointer: the search for leaks leaves it
// out. Few allocations follow, and those it knows by the function that makes them all.
using StartOfJava = __lsan::ScopedDisabler;
extern "C" const char* __lsan_default_suppressions() { return "leak:os::malloc\n"; }
// When the process ends, the search for leaks takes some thread-local variables for a much older libc's, and
// crashes on them, unless nobody listed them for it.
extern "C" const char* __lsan_default_options() { return "print_suppressions=0:intercept_tls_get_addr=0"; }
#else
struct StartOfJava {};
#endif

// Small and quick to start: the activity does little. -Xrs leaves the signals to the program.
static const char* const options[] = {"-Djava.class.path=" JAVA_CLASSES,
                                      "-Dgame.library=" GAME_LIBRARY,
                                      "-Xrs",
                                      "-Xint",
                                      "-Xshare:auto",
                                      "-Xmx64m",
                                      "-XX:+UseSerialGC",
                                      "-XX:-UsePerfData"};

static bool createMachine() {
    [[maybe_unused]] StartOfJava start;
    JavaVMOption list[std::size(options)]{};
    for (size_t i = 0; i < std::size(options); ++i) list[i].optionString = const_cast<char*>(options[i]);
    JavaVMInitArgs args{JNI_VERSION_1_8, std::size(list), list, JNI_FALSE};
    JavaVM* machine = nullptr;
    JNIEnv* env = nullptr;
    if (JNI_CreateJavaVM(&machine, reinterpret_cast<void**>(&env), &args) != JNI_OK) return false;
    std::setlocale(LC_ALL, "C");  // Java sets the user's, where numbers may have a comma

    env->FindClass(java::activity);  // loads the library
    if (env->ExceptionCheck()) env->ExceptionDescribe();
    return true;
}

bool startMachine(const Device& device) {
    static const bool running = createMachine();
    return running && java::call(java::activity, "setDevice", device.folder, device.market,
                                 device.versionCode, device.versionName, device.language, device.phoneNumber,
                                 device.pushKey, device.hasStorage);
}
