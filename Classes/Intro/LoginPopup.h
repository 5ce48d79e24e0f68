#pragma once

#include "Classes/Common/FormPopup.h"

// Signs in with an account of the game itself, as the first players have one.
class LoginPopup : public FormPopup {
public:
    static LoginPopup* create() { return make<LoginPopup>(); }
    bool init();

private:
    void onClickLoginBtn();
};

// Makes such an account.
class SignupPopup : public FormPopup {
public:
    static SignupPopup* create() { return make<SignupPopup>(); }
    bool init();

private:
    void onClickOkBtn();
};
