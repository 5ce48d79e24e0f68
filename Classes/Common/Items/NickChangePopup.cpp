#include "Classes/Common/Items/NickChangePopup.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Model/Item/Deals.h"
#include "Classes/Session/Exchange.h"

static const Window window{"NickChangePopup", [] { return NickChangePopup::create(windowHost(), [] {}); }};

enum Field { Nickname = 1 };

static const Exchange renaming{
    "nickname",
    {.path = "account/change_nick.php",
     .judge = [](const Reply& reply) { return Exchange::yesOrNo(reply, "r"); },
     .receive = [](Exchange::End& end) { return deals::rename(end.asked.text("nick")); },
     .words = [](const Exchange::End&) { return text("changeNicknameOk"); }}};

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
    constexpr int ticket = 176;
    if (!passes({{!nickname.empty(), "enterNickname"}}) || !nickFits(nickname)) return;
    Reason reason("동굴");
    renaming.begin(this, {.price = {{Reward::Item, ticket}}, .form = {{"nick", nickname}}},
                   [this](const Exchange::End& end) {
                       if (end.answer == Exchange::Refused)
                           noticeText(end.reply.text("msg", text("networkError4")));
                       if (end.answer == Exchange::Refused || end.answer == Exchange::Off) return;
                       hide();
                       if (end.answer == Exchange::Done) notice("changeNicknameOk", then);
                       else then();
                   });
}
