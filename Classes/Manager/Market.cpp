#include "Classes/Manager/Market.h"

#include "Classes/Manager/SystemApp.h"

#include <algorithm>
#include <vector>

const Market& Market::current() {
    static const auto& markets = *new std::vector<Market>{
        {"TSTORE", "ko", "ko", "KR", "KR"},      {"INDONESIA", "ind", "ind", "", "IND"},
        {"POLAND", "pol", "pol", "", "PLD"},     {"TAIWAN", "cn", "tw", "", "TW"},
        {"TAIWAN_GOOGLE", "cn", "tw", "", "TW"}, {"HONGKONG", "cn", "tw", "", "TW"},
    };
    static const auto& other = *new Market;
    std::string name = SystemApp::getMarketName();
    auto found =
        std::find_if(markets.begin(), markets.end(), [&](auto& market) { return market.name == name; });
    return found == markets.end() ? other : *found;
}
