#pragma once

#include "Classes/Common/Alert.h"
#include "Classes/Common/FormPopup.h"

// A message box with the maker's name on its frame.
class ParvolenAlertPopup : public Alert {
public:
    static ParvolenAlertPopup* create(std::string_view title, std::string_view message) {
        return make<ParvolenAlertPopup>(title, message);
    }
    bool init(std::string_view title, std::string_view message);
    void setContentSize(Size to) override;

protected:
    void placeBelowTitle();  // the message
};

// Asks whether the player wants to hear news by SMS. Both servers are told; where the device doesn't know its
// number, the player is asked for it.
class SMSAgreePopup : public ParvolenAlertPopup {
public:
    static SMSAgreePopup* create(std::string_view title, std::string_view message) {
        return make<SMSAgreePopup>(title, message);
    }
    bool init(std::string_view title, std::string_view message);

private:
    void onClickAgreeBtn();
    void answer(bool agrees, const std::string& number);
};

class SMSPhoneRegisterPopup : public FormPopup {
public:
    static SMSPhoneRegisterPopup* create(Popup* question) { return make<SMSPhoneRegisterPopup>(question); }
    bool init(Popup* question);  // which closes with it

private:
    void onClickOkBtn();
    void close();

    WeakRef<Popup> question;
};
