#pragma once

#include "Classes/Common/Popup.h"

class EditBox;

// Asks for the code of a friend's room.
class ColosseumFriendCode : public Popup {
public:
    using Entered = std::function<void(std::string code)>;
    static ColosseumFriendCode* create(Entered entered) {
        return make<ColosseumFriendCode>(std::move(entered));
    }
    bool init(Entered entered);

private:
    void onClickEnterBtn();

    Entered entered;
    EditBox* field = nullptr;
};
