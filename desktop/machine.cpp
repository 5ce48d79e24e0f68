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

static bool createMachine(const std::string& library) {
    [[maybe_unused]] StartOfJava start;
    // Small and quick to start: the activity does little. -Xrs leaves the signals to the program.
    std::string options[] = {"-Djava.class.path=" JAVA_CLASSES,
                             "-Dgame.library=" + library,
                             "-Xrs",
                             "-Xint",
                             "-Xshare:auto",
                             "-Xmx64m",
                             "-XX:+UseSerialGC",
                             "-XX:-UsePerfData"};
    JavaVMOption list[std::size(options)]{};
    for (size_t i = 0; i < std::size(options); ++i) list[i].optionString = options[i].data();
    JavaVMInitArgs args{JNI_VERSION_1_8, std::size(list), list, JNI_FALSE};
    JavaVM* machine = nullptr;
    JNIEnv* env = nullptr;
    if (JNI_CreateJavaVM(&machine, reinterpret_cast<void**>(&env), &args) != JNI_OK) return false;
    std::setlocale(LC_ALL, "C");  // Java sets the user's, where numbers may have a comma

    java::setMachine(machine);  // this program's; finds the activity, which loads the game
    return true;
}

bool startMachine(const Device& device) {
    static const bool running = createMachine(device.library);
    return running && java::call(java::activity, "setDevice", device.folder, device.market,
                                 device.versionCode, device.versionName, device.language, device.phoneNumber,
                                 device.pushKey, device.hasStorage);
}
