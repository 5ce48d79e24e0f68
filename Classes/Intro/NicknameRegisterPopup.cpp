#include "Classes/Intro/NicknameRegisterPopup.h"

#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"

static const Window window{"NicknameRegisterPopup", NicknameRegisterPopup::create};

enum Field { Nickname = 1 };

bool NicknameRegisterPopup::init() {
    if (!setUpForm(PopupType::Plain, {440, 220})) return false;
    add(Sprite::frame("intro/login_deco"), {.at = {width() / 2, height() + 42}});
    addText(text("registerNickname"), 190, {.size = 22, .bold = true, .color = black});
    addField(Nickname, {220, 140}, {.placeholder = "NICKNAME", .sensitive = true});
    addText(text("signup_info"), 90, {.size = 15, .color = red});
    addButtons(button("ok", [this] { onClickOkBtn(); }), cancelButton(this));
    return true;
}

void NicknameRegisterPopup::onClickOkBtn() {
    std::string nickname = typed(Nickname);
    if (passes({{!nickname.empty(), "enterNickname"}}) && nickFits(nickname) && callback) callback(nickname);
}
