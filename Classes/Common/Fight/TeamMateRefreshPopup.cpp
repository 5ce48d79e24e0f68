#include "Classes/Common/Fight/TeamMateRefreshPopup.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Model/Dragon/Strength.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Session/Request.h"

#include <algorithm>

static const Window window{
    "TeamMateRefreshPopup",
    [] { return TeamMateRefreshPopup::create("zureziz/friend_list_party_random.php", 1, {}); }};

std::vector<Ref<Dragon>> readBots(const Reply& reply) {
    std::vector<Ref<Dragon>> bots;
    int tag = 0;
    for (Reply member : reply["randDragon"])
        if (Dragon* bot = readLent(member, Dragon::Owner::Bot, ++tag)) bots.push_back(bot);
    return bots;
}

bool TeamMateRefreshPopup::init(const std::string& path, int rerolls, std::function<void(Bots)> toTell) {
    if (!setUp(PopupType::Plain, {570, 230})) return false;
    constexpr int first = 10000, most = 17;  // the price stays a number
    price = first << std::clamp(rerolls, 0, most);
    then = std::move(toTell);
    add(goldBox(), {.at = {450, 200}});
    add(Label::create(text("refreshBotComment", price), {.size = 20, .color = black, .box = {520, 0}}),
        {.at = {width() / 2, height() - 105}});
    addButtons(button("ok", [this, path] { askForBots(path); }), cancelButton(this));
    return true;
}

// The gold goes with the answer: without one there is nothing to pay for.
void TeamMateRefreshPopup::askForBots(const std::string& path) {
    if (UserStatus::getMoney() < price) {
        hide();
        return notice("notEnoughGold");
    }
    request(this, path, {{"refresh", "1"}}, [this](const Reply& reply) {
        Bots bots = readBots(reply);
        if (bots.empty()) return notice("networkError2");
        Reason reason("3:1 전투 봇 리셋");
        hide();
        if (!UserStatus::updateMoney(-price)) return notice("notEnoughGold");
        if (then) then(std::move(bots));
    });
}
