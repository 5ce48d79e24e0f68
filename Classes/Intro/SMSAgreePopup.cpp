#include "Classes/Intro/SMSAgreePopup.h"

#include "Classes/Common/Screens.h"
#include "Classes/Intro/MerovanLoginManager.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/JNIManager.h"
#include "Classes/Session/DataManager.h"

static const Window windows[] = {
    {"SMSAgreePopup", [] { return SMSAgreePopup::create(text("smsAgreeTitle"), text("smsAgreeMsg")); }},
    {"SMSPhoneRegisterPopup", [] { return SMSPhoneRegisterPopup::create(nullptr); }}};

enum Field { Number = 1 };

bool ParvolenAlertPopup::init(std::string_view title, std::string_view message) {
    if (!setUp(title, message, PopupType::Main)) return false;
    setMakerTitle();
    setMenuItems(button(
        "ok", [this] { hide(); }, ButtonColor::Red));
    return true;
}

// Title and message stand together in the middle.
void ParvolenAlertPopup::setContentSize(Size to) {
    Alert::setContentSize(to);
    if (!textLabel || textLabel->getParent() != this) return;  // a long one scrolls
    float titleBand = titleLabel->getText().empty() ? 0 : titleLabel->height() + 10;
    titleLabel->setY((to.height + titleBand + textLabel->height()) / 2);
    placeBelowTitle();
}

void ParvolenAlertPopup::placeBelowTitle() {
    textLabel->setY(titleLabel->getBoundingBox().y - 15 - textLabel->height() / 2);
}

// --- the question -----------------------------------------------------------------------------------------

static bool isStored(const Reply& reply) { return reply.integer("rs") == 1; }

static void thank(const Reply& reply) {
    if (isStored(reply) && reply.has("msg"))
        ParvolenAlertPopup::create(text("smsAgreeConfirmTitle"), reply.text("msg"))->show(windowHost());
}

bool SMSAgreePopup::init(std::string_view title, std::string_view message) {
    if (!ParvolenAlertPopup::init(title, message)) return false;
    setContentSize({681, 386});
    TextStyle large = titleLabel->getStyle();
    large.size = 30;
    titleLabel->setStyle(large);
    titleLabel->setY(titleLabel->getPosition().y + 25);
    placeBelowTitle();
    auto agree = MenuItemRounded::create(text("agree2"), ButtonColor::Blue, [this] { onClickAgreeBtn(); });
    auto decline = MenuItemRounded::create(text("notAgree"), ButtonColor::Red, [this] { answer(false, ""); });
    for (auto item : {agree, decline}) item->setContentSize({238, item->height()});
    setMenuItems(agree, decline);
    buttonMenu->alignRow(30);
    buttonMenu->setY(65);
    return true;
}

void SMSAgreePopup::onClickAgreeBtn() {
    std::string number = JNIManager::getPhoneNumber();
    if (number.empty()) return SMSPhoneRegisterPopup::create(this)->show(getParent());
    MerovanLoginManager::sendPhoneNumber(number, whileAlive(this, [=, this](const Reply& reply) {
                                             if (reply.integer("rs", -1) != 0) return notice("networkError4");
                                             answer(true, number);
                                         }));
}

void SMSAgreePopup::answer(bool agrees, const std::string& number) {
    auto close = [this] { hide(); };
    DataManager::requestSMSAgree(
        this, agrees, number, [=](const Reply& reply) { close(), thank(reply); }, close);
}

// --- the number -------------------------------------------------------------------------------------------

bool SMSPhoneRegisterPopup::init(Popup* asked) {
    if (!setUpForm(PopupType::Main, {559, 230})) return false;
    question = asked;
    setMakerTitle();
    addText(text("smsRegisterComment"), 145, {.color = black});
    addField(Number, {width() / 2, 100}, {.keyboard = KeyboardType::Phone, .sensitive = true}, {400, 42});
    auto ok = button(
        "ok", [this] { onClickOkBtn(); }, ButtonColor::Red);
    ok->setContentSize({142, ok->height()});
    addButtons(ok);
    setCloser(nullptr);  // the back key sends nothing
    return true;
}

void SMSPhoneRegisterPopup::close() {
    if (question) question->hide();
    hide();
}

void SMSPhoneRegisterPopup::onClickOkBtn() {
    std::string number = typed(Number);
    if (number.empty()) return hide();
    auto closeBoth = whileAlive(this, [this] { close(); });
    auto answered = [=, this](const Reply& reply) mutable {
        if (!reply.isReadable()) return close();
        if (reply.integer("rs", -1) != 0) return notice("networkError4");
        DataManager::requestSMSAgree(
            this, true, number,
            [this](const Reply& consent) {
                if (!isStored(consent)) return hide();
                close();
                thank(consent);
            },
            [this] { hide(); });
    };
    MerovanLoginManager::sendPhoneNumber(number, whileAlive(this, answered), closeBoth);
}
