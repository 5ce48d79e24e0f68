#pragma once

#include "Classes/Common/FormPopup.h"

// Asks a new player for a nickname. Stays open until the scene changes: the server may refuse the name.
class NicknameRegisterPopup : public FormPopup {
public:
    static NicknameRegisterPopup* create() { return make<NicknameRegisterPopup>(); }
    bool init();

    void setCallback(std::function<void(const std::string& nickname)> to) { callback = std::move(to); }

private:
    void onClickOkBtn();

    std::function<void(const std::string&)> callback;
};
