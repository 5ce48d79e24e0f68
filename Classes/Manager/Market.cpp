#include "Classes/Manager/Market.h"

#include "Classes/Manager/SystemApp.h"

#include <algorithm>

static Market& now() {
    static Market& market = *new Market;
    return market;
}

const Market& Market::current() {
    if (now().name.empty()) set(SystemApp::getMarketName());
    return now();
}

static Market taiwanese(const char* name) {
    return {.name = name,
            .folder = "cn",
            .requestLanguage = "tw",
            .textColumn = "TW",
            .xmlTexts = "TW",
            .isSmall = true};
}

void Market::set(std::string_view name) {
    static const Market markets[] = {
        {.name = "MARKET", .isKorean = true},
        {.name = "TSTORE",
         .folder = "ko",
         .requestLanguage = "ko",
         .textColumn = "KR",
         .xmlTexts = "KR",
         .isKorean = true},
        {.name = "NHN", .isKorean = true},
        {.name = "UPLUS", .isKorean = true},
        {.name = "APPLE", .isKorean = true},
        {.name = "INDONESIA", .folder = "ind", .requestLanguage = "ind", .xmlTexts = "IND"},
        {.name = "POLAND", .folder = "pol", .requestLanguage = "pol", .textColumn = "PLD", .xmlTexts = "PLD"},
        taiwanese("TAIWAN"),
        taiwanese("TAIWAN_GOOGLE"),
        taiwanese("HONGKONG"),
    };
    auto known = std::ranges::find(markets, name, &Market::name);
    now() = known == std::end(markets) ? Market{std::string(name)} : *known;
}
