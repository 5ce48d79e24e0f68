#pragma once

#include "Classes/Common/FormPopup.h"

// Signs in with the maker's account service, a platform's account or an old one of the game. When a player is
// signed in already, it ties their game to an account.
class MerovanLoginPopup : public FormPopup {
public:
    static MerovanLoginPopup* create() { return make<MerovanLoginPopup>(); }
    bool init();

private:
    void onClickLoginBtn();
    void onClickSignupBtn();
    void onClickOldLoginBtn();
    void onClickExitBtn();
};

// Makes an account of the service.
class MerovanSignupPopup : public FormPopup {
public:
    static MerovanSignupPopup* create() { return make<MerovanSignupPopup>(); }
    bool init();

    static bool checkAlphaNum(std::string_view text);  // begins with four letters or digits

private:
    void onClickOkBtn();
};

// Korean players agree to the terms before they make an account.
class MerovanUserAgreementPopup : public FormPopup {
public:
    static MerovanUserAgreementPopup* create() { return make<MerovanUserAgreementPopup>(); }
    bool init();

private:
    MenuToggle* addTerms(float x, const char* key, const std::string& page);
    void onClickCheckBox();

    MenuToggle* terms = nullptr;
    MenuToggle* personal = nullptr;
};
