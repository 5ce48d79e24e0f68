#include "Classes/Common/Items/NickChangePopup.h"
#include "Classes/Common/Screens.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Request.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Model/Item/Deals.h"
#include "Classes/Session/LoginManager.h"

static const Window window{"NickChangePopup", [] { return NickChangePopup::create(windowHost(), [] {}); }};

enum Field { Nickname = 1 };

bool NickChangePopup::init(Node* over, std::function<void()> afterwards) {
    if (!setUpForm(PopupType::Plain, {440, 190})) return false;
    then = whileAlive(over, std::move(afterwards));
    addText(text("cashName17"), 160, {.size = 24, .bold = true, .color = black});
    addField(Nickname, {220, 108}, {.placeholder = "NICKNAME", .sensitive = true});
    auto change = [this] { changeNickname(typed(Nickname)); };
    addButtons(button("change", change, ButtonColor::Style5), cancelButton(this));
    return true;
}

void NickChangePopup::changeNickname(const std::string& nickname) {
    if (!passes({{!nickname.empty(), "enterNickname"}}) || !nickFits(nickname)) return;
    request(this, "account/change_nick.php", {{"nick", nickname}}, [=, this](const Reply& reply) {
        if (reply.integer("r") == 1) onChanged(nickname);
        else if (std::string message = reply.text("msg"); !message.empty()) noticeText(message);
    });
}

void NickChangePopup::onChanged(const std::string& nickname) {
    bool isStored = deals::rename(nickname);
    hide();
    notice(isStored ? "changeNicknameOk" : "systemError", then);
    LoginManager::save();
}
