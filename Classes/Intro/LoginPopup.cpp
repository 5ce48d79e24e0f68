#include "Classes/Intro/LoginPopup.h"

#include "Classes/Common/Screens.h"
#include "Classes/Intro/SnsLoginManager.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Session/LoginManager.h"

static const Window windows[] = {{"LoginPopup", LoginPopup::create}, {"SignupPopup", SignupPopup::create}};

enum Field { Id = 1, Password = 2, Nickname = 2, NewPassword = 3, Again = 4 };
static constexpr float headroom = 70;  // for the picture

bool LoginPopup::init() {
    if (!setUpForm(PopupType::Plain, {460, 320}, headroom)) return false;
    add(Sprite::frame("intro/login_deco"), {.at = {230, height() - 25}});
    addText(text("insertIdAndPw"), height() - 105, {.size = 18, .color = black});
    EditBox* id = addField(Id, {230, 180},
                           {.placeholder = "ID(E-MAIL)", .keyboard = KeyboardType::Email, .sensitive = true});
    id->setText(UserStatus::selectPrevID());
    addField(Password, {230, 130}, {.placeholder = "PASSWORD", .hidden = true});
    add(Menu::of(button(
            "login", [this] { onClickLoginBtn(); }, ButtonColor::Style5)),
        {.at = {230, 80}});
    auto facebook = [this] {
        hide();
        SnsLoginManager::login(Partner::Facebook);
    };
    add(Menu::of(MenuItemCustom::create("intro/bt_facebook", facebook)), {.at = {230, 35}});
    addExit("common/exit_5", {width() - 20, height() - 70});
    return true;
}

void LoginPopup::onClickLoginBtn() {
    std::string id = typed(Id), password = typed(Password);
    if (passes({{!id.empty(), "enterID"}, {!password.empty(), "enterPassword"}}))
        LoginManager::login(id, password);
}

bool SignupPopup::init() {
    if (!setUpForm(PopupType::Plain, {460, 430}, headroom)) return false;
    add(Sprite::frame("intro/login_deco"), {.at = {230, height() - 25}});
    addText(text("loginMessage"), height() - 105, {.size = 18, .color = black});
    float y = height() - 145;
    addField(Id, {230, y}, {.placeholder = "ID(E-mail)", .keyboard = KeyboardType::Email, .sensitive = true});
    addField(Nickname, {230, y - 50}, {.placeholder = "NICKNAME", .longest = 200, .sensitive = true});
    addField(NewPassword, {230, y - 100}, {.placeholder = "PASSWORD", .hidden = true});
    addField(Again, {230, y - 150}, {.placeholder = "RE-TYPE PASSWORD", .hidden = true});
    addText(text("signup_info"), y - 180, {.size = 15, .color = red})->setAnchor({0.5f, 1});
    addButtons(button("ok", [this] { onClickOkBtn(); }));
    addExit("common/exit_5", {width() - 20, height() - 70});
    return true;
}

void SignupPopup::onClickOkBtn() {
    std::string id = typed(Id), nickname = typed(Nickname), password = typed(NewPassword);
    if (passes({{!id.empty(), "enterID"},
                {!nickname.empty(), "enterNickname"},
                {!password.empty(), "enterPassword"},
                {typed(Again) == password, "passNotMatch"}}) &&
        nickFits(nickname))
        LoginManager::signup(id, nickname, password);
}
