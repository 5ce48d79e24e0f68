#include "Classes/Intro/LoginChoice.h"

#include "Classes/Intro/LoginPopup.h"
#include "Classes/Intro/MerovanLoginPopup.h"
#include "Classes/Intro/SnsLoginManager.h"
#include "Classes/Manager/Market.h"

void showLoginPopup(std::string_view type, Node* over) {
    const std::string& market = Market::current().name;
    if (market == "INDONESIA") SnsLoginManager::login(Partner::Pellwick);
    else if (market == "POLAND") SnsLoginManager::login(Partner::Tovrastel);
    else if (market == "AMAZON") SnsLoginManager::login(Partner::Amazon);
    else if (market == "TAIWAN" || type == "parvolen") MerovanLoginPopup::create()->show(over);
    else if (type == "old") LoginPopup::create()->show(over);
}
