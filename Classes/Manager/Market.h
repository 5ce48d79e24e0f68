#pragma once

#include <string>
#include <string_view>

// What depends on the store edition that the app was built for. One line a market, in Market.cpp.
struct Market {
    static const Market& current();  // as the Java side reports it
    static void set(std::string_view name);

    std::string name;
    std::string folder = {};           // of pictures in its language; empty: the device's language decides
    std::string requestLanguage = {};  // the "lang" of requests; empty: likewise
    std::string textColumn = {};       // of the text table; empty: likewise
    std::string xmlTexts = {};         // the code in the name of the second text table; empty: likewise
    bool isKorean = false;
    bool isSmall = false;  // has fewer dragons, less of what goes with them, and names within its pictures
};
