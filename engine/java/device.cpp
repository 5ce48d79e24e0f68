/*
 * Passes the engine's few wishes to static methods of the app's main class and picks the game's
 * language from the locale that Java names. The language isn't kept: each question asks Java
 * again.
 */
#include "engine/java/device.h"

#include "engine/java/java.h"

#include <string_view>

namespace device {

struct Known {
    std::string_view locale;  // the first that the device's locale begins with
    Language language;
    const char* code;
};
static constexpr Known languages[] = {
    {"zh-Hant", TraditionalChinese, "tw"},
    {"zh-TW", TraditionalChinese, "tw"},
    {"zh-HK", TraditionalChinese, "tw"},
    {"zh-MO", TraditionalChinese, "tw"},
    {"zh", Chinese, "cn"},
    {"fr", French, "fr"},
    {"it", Italian, "it"},
    {"de", German, "de"},
    {"es", Spanish, "es"},
    {"ru", Russian, "ru"},
    {"ko", Korean, "ko"},
    {"ja", Japanese, "jp"},
    {"hu", Hungarian, "hu"},
    {"pt", Portuguese, "pt"},
    {"ar", Arabic, "ar"},
    {"pl", Polish, "pol"},
};

// The first match wins, so the longer Chinese prefixes must stay above "zh": "zh-TW" stops at its
// own row, "zh-CN" falls through to "zh". A failed call gives an empty locale, which matches no
// row and ends as English.
static Known find() {
    std::string locale = java::call<std::string>(java::activity, "getLanguage").value_or("");
    for (const Known& known : languages)
        if (locale.starts_with(known.locale)) return known;
    return {"en", English, "en"};
}

Language language() { return find().language; }
std::string languageCode() { return find().code; }

void messageBox(const std::string& text, const std::string& title) {
    // Java takes the title first.
    java::call(java::activity, "showMessageBox", title, text);
}
void vibrate(int milliseconds) { java::call(java::activity, "vibrate", milliseconds); }
void exit() { java::call(java::activity, "exit"); }

}  // namespace device
