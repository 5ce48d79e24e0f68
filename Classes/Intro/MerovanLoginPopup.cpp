#include "Classes/Intro/MerovanLoginPopup.h"

#include "Classes/Common/Screens.h"
#include "Classes/Intro/GameAccount.h"
#include "Classes/Intro/LoginChoice.h"
#include "Classes/Intro/MerovanLoginManager.h"
#include "Classes/Intro/PublishingLoginManager.h"
#include "Classes/Intro/SnsLoginManager.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/EventManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/Market.h"
#include "Classes/Manager/Services.h"
#include "Classes/Model/Player/UserStatus.h"
#include "engine/java/device.h"

#include <algorithm>

static const Window windows[] = {{"MerovanLoginPopup", MerovanLoginPopup::create},
                                 {"MerovanSignupPopup", MerovanSignupPopup::create},
                                 {"MerovanUserAgreementPopup", MerovanUserAgreementPopup::create}};

enum Field { Id = 1, Password = 2, Email = 2, NewPassword = 3, Again = 4 };
static constexpr int tapPrompt = 1000;  // of the title
static constexpr float headroom = 70;

static bool isSignedIn() { return GameManager::getInstance()->getUserNo() > 0; }
static bool hasAt(const std::string& text) { return text.find('@') != std::string::npos; }

// --- signing in -------------------------------------------------------------------------------------------

bool MerovanLoginPopup::init() {
    bool linking = isSignedIn();
    if (!setUpForm(PopupType::Main, {460, linking ? 400.0f : 370.0f}, headroom)) return false;
    setMakerTitle();
    addText(text(linking ? "loginMent11" : "insertIdAndPw"), height() - (linking ? 128 : 105),
            {.size = 18, .color = black});
    EditBox* id =
        addField(Id, {230, 220},
                 {.placeholder = text("loginMent1"), .keyboard = KeyboardType::Email, .sensitive = true});
    std::string previous = UserStatus::selectPrevID();
    if (!linking && !hasAt(previous)) id->setText(previous);
    addField(Password, {230, 170}, {.placeholder = text("loginMent10"), .hidden = true});
    addText(text("loginMent2"), 130, {.size = 18, .bold = true, .color = black});

    std::vector<MenuItem*> ways{button(
                                    "login", [this] { onClickLoginBtn(); }, ButtonColor::Red),
                                button(
                                    "signUp", [this] { onClickSignupBtn(); }, ButtonColor::Blue)};
    if (!linking && !Market::current().isSmall)
        ways.push_back(button(
            "loginMent3", [this] { onClickOldLoginBtn(); }, ButtonColor::Blue));
    float step = ways.size() == 3 ? 140 : 180, x = 230 - step * static_cast<float>(ways.size() - 1) / 2;
    Menu* buttons = add(Menu::of(), {.at = {0, 0}});
    for (MenuItem* way : ways) {
        buttons->add(way, {.at = {x, 90}});
        x += step;
    }
    add(Menu::of(
            MenuItemCustom::create("intro/bt_facebook2", [] { SnsLoginManager::login(Partner::Facebook); }),
            MenuItemCustom::create("intro/bt_google", [] { SnsLoginManager::login(Partner::GooglePlus); })),
        {.at = {230, 40}});
    addExit("intro/bt_exit", {width() - 30, height() - 70}, [this] { onClickExitBtn(); });
    return true;
}

void MerovanLoginPopup::onClickLoginBtn() {
    std::string id = typed(Id), password = typed(Password);
    if (!passes(
            {{!id.empty(), "enterID"}, {!hasAt(id), "enterIdWarning"}, {!password.empty(), "enterPassword"}}))
        return;
    if (Market::current().isSmall) PublishingLoginManager::login(id, password);
    else MerovanLoginManager::login(id, password);
}

void MerovanLoginPopup::onClickSignupBtn() {
    if (GameAccount::isSignupBlocked()) return;
    if (device::language() == device::Korean && Market::current().isKorean)
        MerovanUserAgreementPopup::create()->show(getParent());
    else MerovanSignupPopup::create()->show(getParent());
}

void MerovanLoginPopup::onClickOldLoginBtn() {
    showLoginPopup("old", getParent());
    hide();
}

void MerovanLoginPopup::onClickExitBtn() {
    if (Node* prompt = getParent()->child(tapPrompt)) prompt->run(forever(blink(2, 2)));
    hide();
}

// --- making an account ------------------------------------------------------------------------------------

bool MerovanSignupPopup::init() {
    bool linking = isSignedIn();
    if (!setUpForm(PopupType::Main, {460, linking ? 450.0f : 430.0f}, headroom)) return false;
    setIsBlockBg(false);  // the login window behind it does that
    setMakerTitle();
    addText(text(linking ? "loginMent12" : "loginMessage"), height() - (linking ? 120 : 105),
            {.size = 18, .color = black});
    float y = height() - (linking ? 165 : 145);
    addField(Id, {230, y},
             {.placeholder = text("parvolenID"), .keyboard = KeyboardType::Email, .sensitive = true});
    addField(Email, {230, y - 50},
             {.placeholder = text("parvolenEmail"),
              .longest = 200,
              .keyboard = KeyboardType::Email,
              .sensitive = true});
    addField(NewPassword, {230, y - 100}, {.placeholder = "PASSWORD", .hidden = true});
    addField(Again, {230, y - 150}, {.placeholder = "RE-TYPE PASSWORD", .hidden = true});
    addText(text("loginMent4"), y - (linking ? 190 : 180), {.size = 13, .color = red})->setAnchor({0.5f, 1});
    addButtons(button(
        "ok", [this] { onClickOkBtn(); }, ButtonColor::Red));
    addExit("intro/bt_exit", {width() - 20, height() - 70});
    return true;
}

bool MerovanSignupPopup::checkAlphaNum(std::string_view text) {
    auto fits = [](char c) {
        return (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z');
    };
    return text.size() >= 4 && std::all_of(text.begin(), text.begin() + 4, fits);
}

void MerovanSignupPopup::onClickOkBtn() {
    std::string id = typed(Id), email = typed(Email), password = typed(NewPassword);
    if (!passes({{!id.empty(), "enterID"},
                 {password.size() >= 6 && password.size() <= 20, "signupError1"},
                 {!hasAt(id), "enterIdWarning"},
                 {hasAt(email), "enterEmail"},
                 {typed(Again) == password, "passNotMatch"},
                 {checkAlphaNum(id) && checkAlphaNum(password), "signupError8"}}))
        return;
    if (Market::current().isSmall) PublishingLoginManager::signup(id, email, password);
    else MerovanLoginManager::signup(id, email, password, whileAlive(this, [this] { hide(); }));
}

// --- the terms --------------------------------------------------------------------------------------------

bool MerovanUserAgreementPopup::init() {
    if (!setUpForm(PopupType::Main, {660, 370})) return false;
    setMakerTitle();
    titleBar->setZ(1);
    terms = addTerms(165, "userAgreement", "policy.php");
    personal = addTerms(495, "personalAgreement", "privacy.php");
    addExit("intro/bt_exit", {630, 350});
    return true;
}

// The terms in short, the whole page for who wants it, and a box to tick.
MenuToggle* MerovanUserAgreementPopup::addTerms(float x, const char* key, const std::string& page) {
    add(NineSlice::frame("scale9/pop", {16, 16, 12, 12}, {330, 337}), {.at = {x, 170}});
    Node* panel = add(NineSlice::frame("common/bt_2", {12, 17, 2, 2}, {300, 260}), {.at = {x, 180}});
    panel->add(Label::create(text(key), {.size = 15, .color = black, .box = {285, 0}}),
               {.at = {150, 245}, .anchor = {0.5f, 1}});
    auto showPage = [page] {
        EventManager::showFullscreenWebviewNotic(services::address("web") + page, true);
    };
    panel->add(Menu::of(button("inDetail", showPage, ButtonColor::Style5)), {.at = {150, 35}});

    auto box = MenuToggle::of(Sprite::frame("mission/tab3"), Sprite::frame("mission/tab2"),
                              [this] { onClickCheckBox(); });
    Label* label = Label::create(text("agreeToTerms"), {.size = 15, .color = black});
    add(Menu::of(box), {.at = {x - (label->width() + 5) / 2, 30}});
    add(label, {.at = {x + (box->width() + 5) / 2, 30}});
    return box;
}

void MerovanUserAgreementPopup::onClickCheckBox() {
    if (!terms->isOn() || !personal->isOn()) return;
    MerovanSignupPopup::create()->show(getParent());
    hide();
}
